#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Tells the player that his old game is over, and begins the new one.
class MadeChangesPopup : public BasePopup {
 public:
  std::string GetName() const override { return "made_changes"; }
  void SetUpSample() override { Initialize(); }

  void Initialize();
  void ContinueClicked() { OpenFirstScene(); }
  void ClosePopupClick(bool /*checkMute*/) override { OpenFirstScene(); }
  using Actions = Methods<BasePopup::Actions, Method<&MadeChangesPopup::ContinueClicked>>;

 private:
  void OpenFirstScene();
};

}  // namespace quillon
