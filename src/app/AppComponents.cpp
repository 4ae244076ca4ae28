#include "app/AppComponents.h"

#include "app/CombinedSceneController.h"
#include "app/ContentDownloader.h"
#include "app/DelayedFunctionRunner.h"
#include "app/DownloadPopup.h"
#include "app/GameController.h"
#include "app/Localizer.h"
#include "app/MadeChangesPopup.h"
#include "app/MasterApiController.h"
#include "app/SoundController.h"
#include "app/UpdateRequiredPopup.h"
#include "app/start/StartComponents.h"
#include "engine/scene/ComponentType.h"

namespace quillon {

void RegisterAppComponents() {
  RegisterStartComponents();
  ComponentType::Register<CameraController, CombinedSceneController, ContentDownloader, DownloadPopup,
                          DelayedFunctionRunner, FontManager, GameController, Localizer, MasterApiController,
                          SoundController>();
  ComponentType::Register<MadeChangesPopup, UpdateRequiredPopup>();
}

}  // namespace quillon
