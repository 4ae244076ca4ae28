#pragma once
#include "app/CommonPopupManager.h"

namespace quillon {

struct VeskModelMainConfig;

/// Opens what may stand between the player and home.
class SplashScenePopupManager : public CommonPopupManager {
 public:
  /// None in other scenes.
  static SplashScenePopupManager* GetInstance() { return dynamic_cast<SplashScenePopupManager*>(Instance()); }

  void ShowGdprPopup(bool isIos);  ///< nothing in this game does
  void ShowUpdatePopup(const VeskModelMainConfig& config);
  void ShowMadeChangesPopup();

 private:
  void OnEvent(CommonEvents::DismissBasePopup e) override;
};

}  // namespace quillon
