#pragma once
#include <vector>

#include "engine/core/Task.h"
#include "popups/settings/SettingsPopup.h"

namespace quillon {

/// The settings during a level. They unfold below their button, which stays in front.
class GameplaySettingsPopup : public SettingsPopup {
 public:
  Ref<Object> ButtonsParent;
  std::vector<Ref<Object>> ButtonTransformList;  ///< from top to bottom
  using Members = Fields<SettingsPopup::Members, Field<&GameplaySettingsPopup::ButtonsParent>,
                         Field<&GameplaySettingsPopup::ButtonTransformList>>;

  std::string GetName() const override { return "gameplay_settings"; }
  void SetUpSample() override { Initialize(ButtonsParent); }
  /// It unfolds from the button.
  void Initialize(Ref<Object> button);

  void ClickActionToggleSfx() override;
  void ClickActionToggleMusic() override;
  void ClickActionToggleVibration() override;
  void ClickActionLeave();
  void ClosePopupClick(bool checkMute) override;
  using Actions = Methods<SettingsPopup::Actions, Method<&GameplaySettingsPopup::ClickActionLeave>>;

  void OnStep() override;
  void OnDestroyed() override;

 private:
  Task<> Arrive();
  void KeepButtonInFront(bool isInFront) const;

  Ref<Object> gameplaySettingsButton_;
  bool animationFinished_ = false;  ///< the options have arrived, and take taps
  bool isActionLeaveClicked_ = false;
  bool isClosing_ = false;
};

}  // namespace quillon
