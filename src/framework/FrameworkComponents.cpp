/*
 * Makes the framework's component classes known to ComponentType in one call, from scenes and
 * widgets to tweens, lists and popups. Nothing here finds classes by itself: a new one has to be
 * added to a list below, and its header included above, since each name is a template argument
 * that must be declared.
 */
#include "framework/FrameworkComponents.h"

#include "framework/core/MorvelBase.h"
#include "framework/device/AppTrackingTransparency.h"
#include "framework/device/MorvelHaptic.h"
#include "framework/device/MorvelSound.h"
#include "framework/lists/FALoopList.h"
#include "framework/lists/FATabBar.h"
#include "framework/lists/RecyclingControllers.h"
#include "framework/popups/MorvelPopup.h"
#include "framework/popups/PopupPart.h"
#include "framework/scenes/FpsView.h"
#include "framework/scenes/InputController.h"
#include "framework/scenes/ObjectPooler.h"
#include "framework/scenes/SceneSetters.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/tweens/CharAnimator.h"
#include "framework/tweens/TweenAnimation.h"
#include "framework/tweens/TweenPath.h"
#include "framework/tweens/TweenSequenceController.h"
#include "framework/widgets/AutoHideDeselectHandler.h"
#include "framework/widgets/ClickableTransform.h"
#include "framework/widgets/CurvedText.h"
#include "framework/widgets/DrawableSprite.h"
#include "framework/widgets/GameView.h"
#include "framework/widgets/HsvButtonEffectController.h"
#include "framework/widgets/ImageScroller.h"
#include "framework/widgets/MorvelCircularProgressBar.h"
#include "framework/widgets/SaveButton.h"

namespace quillon {

void RegisterFrameworkComponents() {
  // Names stand in alphabetical order within each list, which makes a missing or doubled one easy
  // to spot.
  ComponentType::Register<AutoHideDeselectHandler, CharAnimator, CircleFillHandler, ClickableTransform, CurvedText,
                          DrawableSprite, FpsView, GameStateSetter, GameView, HsvButtonEffectController,
                          HsvButtonEffectControllerWithDrag, ImageScroller, InputController, MorvelAdvertising,
                          MorvelBase, MorvelButton, MorvelCircularProgressBar, MorvelHaptic, MorvelProgressBar,
                          MorvelScene, MorvelSound, ObjectPooler, QuitSceneController, SaveButton, SortingLayerSetter,
                          TweenAnimation, TweenPath, TweenSequenceController>();
  // The spelling of FALoopHorizantalList has to match its declaration, so a rename must change
  // both.
  ComponentType::Register<FALoopHorizantalList, FALoopVerticalList, FALoopVerticalListMulti, FAScrollRect,
                          FAScrollSnapBehaviour, FAScrollSnapItem, FATabBar, FATabBarItem, MultiRecyclingController,
                          SingleRecyclingController>();
  ComponentType::Register<MorvelPopup, PopupPart>();
  // The animation items have a registering function of their own, so a new one does not go into
  // the lists above.
  RegisterAnimationItems();
}

}  // namespace quillon
