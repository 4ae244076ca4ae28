#include "app/start/SplashScenePopupManager.h"

#include "app/start/GdprPopup.h"
#include "app/start/MadeChangesPopup.h"
#include "app/start/UpdateRequiredPopup.h"
#include "config/models/VeskModelMainConfig.h"
#include "framework/core/InputBlock.h"

namespace quillon {

void SplashScenePopupManager::ShowGdprPopup(bool isIos) {
  ShowLayout<GdprPopup>(isIos ? "GdprPopupIos" : "GdprPopup", {.DisableBackground = true, .Alpha = 0.2f});
}

void SplashScenePopupManager::ShowUpdatePopup(const VeskModelMainConfig& config) {
  Show<UpdateRequiredPopup>({}, config.IsForceUpdatePresent(), config.update_desc);
}

void SplashScenePopupManager::ShowMadeChangesPopup() { Show<MadeChangesPopup>({}); }

/// Behind the start's picture nothing may be touched, except for a popup that lay under this one and still wants an
/// answer.
void SplashScenePopupManager::OnEvent(CommonEvents::DismissBasePopup e) {
  PopupManager::OnEvent(e);
  IsAnyPopupActive() ? GiveInputBack() : BlockInput();
}

}  // namespace quillon
