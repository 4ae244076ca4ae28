/*
 * Hands the component classes of home to the type registry in three calls: the frame with its
 * pages and bars, then the icons, then the cosmetic settings. It keeps no state and names types
 * only, so the headers above are needed for the template arguments.
 */
#include "home/frame/FrameComponents.h"

#include "engine/scene/ComponentType.h"
#include "home/frame/HomeTabs.h"
#include "home/frame/LikeUI.h"
#include "home/frame/MainPage.h"
#include "home/frame/MetaGameView.h"
#include "home/frame/MetaTopView.h"
#include "home/frame/PageControllers.h"
#include "home/frame/PlayButton.h"
#include "home/frame/TaskButton.h"
#include "home/frame/WinCelebration.h"
#include "home/icons/AvatarUI.h"
#include "home/icons/DailyGiftIconOuter.h"
#include "home/icons/FeatureIcons.h"
#include "home/icons/LevelChestIcon.h"
#include "home/icons/NotificationBadge.h"
#include "home/tilesets/CosmeticSettingsButton.h"
#include "home/tilesets/CosmeticSettingsItem.h"
#include "home/tilesets/CosmeticSettingsPopup.h"

namespace quillon {

// A component class added to home's frame has to be entered in one of these lists too, as
// including its header doesn't register it.
void RegisterHomeFrameComponents() {
  ComponentType::Register<MetaGameView, PageUIController, BasePageController, BaseTabPageController, HomeTabs,
                          WinCelebration, MetaTopView, SettingsButton, StarUI, LikeUI, Page3MiddleView, Page3BottomView,
                          PlayButton, PlayButtonFeverParent, TaskButton, TaskBadge>();
  ComponentType::Register<Page3IconGridManager, NotificationBadge, AvatarUI, DailyGiftIconInner, DailyGiftIconOuter,
                          RewardedVideoIcon, RewardedVideoInner, ProfileIconOuter, LevelChestIconOuter,
                          LevelChestIconInner>();
  ComponentType::Register<CosmeticSettingsButton, CosmeticSettingsPopup, CosmeticSettingsView, CosmeticSettingsItem,
                          NotEnoughCosmeticCurrencyPopup>();
}

}  // namespace quillon
