#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Sounds, music and vibration: what the settings of home and those of a level have in common. A line strikes out what
/// is switched off.
class SettingsPopup : public BasePopup {
 public:
  Ref<Object> MusicRedLine;
  Ref<Object> SfxRedLine;
  Ref<Object> HapticsRedLine;
  using Members = Fields<BasePopup::Members, Field<&SettingsPopup::MusicRedLine>, Field<&SettingsPopup::SfxRedLine>,
                         Field<&SettingsPopup::HapticsRedLine>>;

  virtual void ClickActionToggleSfx();
  virtual void ClickActionToggleMusic();
  virtual void ClickActionToggleVibration();
  void ClickActionTermsOfServices();
  void ClickActionPrivacyPolicy();
  using Actions =
      Methods<BasePopup::Actions, Method<&SettingsPopup::ClickActionToggleSfx>,
              Method<&SettingsPopup::ClickActionToggleMusic>, Method<&SettingsPopup::ClickActionToggleVibration>,
              Method<&SettingsPopup::ClickActionTermsOfServices>, Method<&SettingsPopup::ClickActionPrivacyPolicy>>;

  void OnStarted() override;
};

}  // namespace quillon
