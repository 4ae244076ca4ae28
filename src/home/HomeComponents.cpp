/*
 * Hands the component classes of the home screen to ComponentType::Register, in one function and
 * grouped by the part of home they belong to. It keeps no state of its own. Each class is a
 * template argument, so it has to be declared by one of the headers above, while including a
 * header alone registers nothing. A new component therefore needs both its include and an entry in
 * one of the groups.
 */
#include "home/HomeComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "home/BackgroundUI.h"
#include "home/MetaScene.h"
#include "home/character/EditCategoryButton.h"
#include "home/character/Portrait.h"
#include "home/character/SkeletonCharacterController.h"
#include "home/character/SkeletonCharacterItemController.h"
#include "home/edit/CharacterEdit.h"
#include "home/edit/EditPanel.h"
#include "home/edit/EditScreen.h"
#include "home/edit/MetaEditIcon.h"
#include "home/edit/OptionPanel.h"
#include "home/episodes/EpisodeProgressController.h"
#include "home/episodes/NewCharacterPopup.h"
#include "home/episodes/RevealPopup.h"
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
#include "home/icons/DailyGiftIcon.h"
#include "home/icons/FeatureIcons.h"
#include "home/icons/LevelChestIcon.h"
#include "home/icons/NotificationBadge.h"
#include "home/tasks/AnimatedTaskStar.h"
#include "home/tasks/MetaTaskPopup.h"
#include "home/tasks/MetaTaskPopupItem.h"
#include "home/tasks/StarPopup.h"
#include "home/tilesets/CosmeticSettingsButton.h"
#include "home/tilesets/CosmeticSettingsItem.h"
#include "home/tilesets/CosmeticSettingsPopup.h"
#include "home/visit/VisitCharItem.h"
#include "home/visit/VisitScreen.h"

namespace quillon {

void RegisterHomeComponents() {
  // The scene and its background have their headers directly under home; the groups below largely
  // follow its subfolders.
  ComponentType::Register<BackgroundUI, MetaScene>();
  ComponentType::Register<MetaGameView, PageUIController, BasePageController, BaseTabPageController, HomeTabs,
                          WinCelebration, MetaTopView, SettingsButton, StarUI, LikeUI, Page3MiddleView, Page3BottomView,
                          PlayButton, PlayButtonFeverParent, TaskButton, TaskBadge>();
  // Where an icon has an Inner and an Outer class, both are listed, since one doesn't stand for
  // the other.
  ComponentType::Register<Page3IconGridManager, NotificationBadge, AvatarUI, DailyGiftIconInner, DailyGiftIconOuter,
                          RewardedVideoIcon, RewardedVideoInner, ProfileIconOuter, LevelChestIconOuter,
                          LevelChestIconInner>();
  ComponentType::Register<CosmeticSettingsButton, CosmeticSettingsPopup, CosmeticSettingsView, CosmeticSettingsItem,
                          NotEnoughCosmeticCurrencyPopup>();
  // The three item controllers are types of their own. Register gets exactly the types named, so a
  // subclass has to be listed beside its base.
  ComponentType::Register<EditCategoryButton, Portrait, SkeletonCharacterController, SkeletonCharacterItemController,
                          SkeletonCharacterItemControllerBig, SkeletonCharacterItemControllerGigantic>();
  // Page4MiddleView is listed with the edit screen, apart from the Page3 views above.
  ComponentType::Register<CharacterEdit, EditPanel, EditScreen, MetaEditIconInner, MetaEditIconOuter, OptionPanel,
                          Page4MiddleView>();
  ComponentType::Register<EpisodeProgressController, NewCharacterPopup, RevealPopup>();
  ComponentType::Register<AnimatedTaskStar, MetaTaskPopup, MetaTaskPopupItem, StarPopup>();
  ComponentType::Register<VisitCharItem, VisitScreen>();
}

}  // namespace quillon
