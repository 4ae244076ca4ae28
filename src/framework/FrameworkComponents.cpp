#include "framework/FrameworkComponents.h"

#include "framework/core/AppTrackingTransparency.h"
#include "framework/core/FpsView.h"
#include "framework/core/InputController.h"
#include "framework/core/MorvelBase.h"
#include "framework/core/ObjectPooler.h"
#include "framework/core/SceneSetters.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/tweens/CharAnimator.h"
#include "framework/tweens/TweenSequenceController.h"
#include "framework/widgets/HsvButtonEffectController.h"

namespace quillon {

void RegisterFrameworkComponents() {
  ComponentType::Register<CharAnimator, FpsView, GameStateSetter, GameView, HsvButtonEffectController,
                          HsvButtonEffectControllerWithDrag, InputController, MorvelAdvertising, MorvelBase,
                          MorvelButton, MorvelHaptic, MorvelProgressBar, MorvelScene, MorvelSound, ObjectPooler,
                          QuitSceneController, SortingLayerSetter, TweenSequenceController>();
  RegisterAnimationItems();
}

}  // namespace quillon
