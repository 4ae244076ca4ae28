/*
 * Registers the component types of the app layer, those of the start first and then its own in one
 * call.
 */
#include "app/AppComponents.h"

#include "app/CombinedSceneController.h"
#include "app/Localizer.h"
#include "app/MasterApiController.h"
#include "app/SoundController.h"
#include "app/content/ContentDownloader.h"
#include "app/content/DownloadPopup.h"
#include "app/start/StartComponents.h"
#include "app/time/DelayedFunctionRunner.h"
#include "engine/scene/ComponentType.h"

namespace quillon {

void RegisterAppComponents() {
  RegisterStartComponents();
  // CameraController has no header of its own here: it comes with CombinedSceneController.h.
  ComponentType::Register<CameraController, CombinedSceneController, ContentDownloader, DownloadPopup,
                          DelayedFunctionRunner, FontManager, Localizer, MasterApiController, SoundController>();
}

}  // namespace quillon
