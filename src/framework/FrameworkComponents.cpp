#include "framework/FrameworkComponents.h"

#include "framework/core/AppTrackingTransparency.h"
#include "framework/core/FpsView.h"
#include "framework/core/InputController.h"
#include "framework/core/MorvelBase.h"
#include "framework/core/ObjectPooler.h"
#include "framework/core/SceneSetters.h"

namespace quillon {

void RegisterFrameworkComponents() {
  ComponentType::Register<FpsView, GameStateSetter, GameView, InputController, MorvelAdvertising, MorvelBase,
                          MorvelHaptic, MorvelProgressBar, MorvelScene, MorvelSound, ObjectPooler, QuitSceneController,
                          SortingLayerSetter>();
}

}  // namespace quillon
