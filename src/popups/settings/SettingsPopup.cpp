#include "popups/settings/SettingsPopup.h"

#include "app/Feedback.h"
#include "app/GameController.h"
#include "data/records/UserEntity.h"
#include "events/FirebaseEvents.h"
#include "events/SoundEvents.h"
#include "framework/core/MorvelBase.h"
#include "framework/device/MorvelHaptic.h"

namespace quillon {
namespace {

SettingsEntity* PlayerSettings() {
  const GameController& game = PlayedGame();
  return game.UserEntity ? &game.UserEntity->SettingsEntity : nullptr;
}

void Strike(const Ref<Object>& line, bool isOff) {
  if (line) line->SetActive(isOff);
}

void Announce(FirebaseEvents::ClickActionType type, bool isOn) {
  PlaySound(Sounds::SettingsToggle);
  EventBus<FirebaseEvents::ClickAction>::Raise({.Type = type, .Detail = isOn ? "on" : "off"});
}

}  // namespace

void SettingsPopup::OnStarted() {
  BasePopup::OnStarted();
  const SettingsEntity* settings = PlayerSettings();
  if (!settings) return;
  Strike(MusicRedLine, settings->IsMusicMuted);
  Strike(SfxRedLine, settings->IsSoundMuted);
  Strike(HapticsRedLine, settings->IsVibrationDisabled);
}

// Whoever plays sounds and music changes these two settings itself, and saves them.

void SettingsPopup::ClickActionToggleSfx() {
  const SettingsEntity* settings = PlayerSettings();
  if (!settings) return;
  const bool wasOn = !settings->IsSoundMuted;
  Strike(SfxRedLine, wasOn);
  EventBus<SoundEvents::SfxSettings>::Raise({});
  Announce(FirebaseEvents::ClickActionType::SettingsSound, !wasOn);
}

void SettingsPopup::ClickActionToggleMusic() {
  const SettingsEntity* settings = PlayerSettings();
  if (!settings) return;
  const bool wasOn = !settings->IsMusicMuted;
  Strike(MusicRedLine, wasOn);
  EventBus<SoundEvents::MusicSettings>::Raise({});
  Announce(FirebaseEvents::ClickActionType::SettingsMusic, !wasOn);
}

void SettingsPopup::ClickActionToggleVibration() {
  const MorvelBase* shell = MorvelBase::Instance();
  if (!shell || !shell->MorvelHaptic) return;
  MorvelHaptic& haptics = *shell->MorvelHaptic;
  haptics.SetEnabled(!haptics.IsEnabled());
  SettingsEntity* settings = PlayerSettings();
  if (!settings) return;
  settings->IsVibrationDisabled = !haptics.IsEnabled();
  SaveManager::SaveUserEntity();
  Strike(HapticsRedLine, settings->IsVibrationDisabled);
  Announce(FirebaseEvents::ClickActionType::SettingsHaptic, haptics.IsEnabled());
}

void SettingsPopup::ClickActionTermsOfServices() { EventBus<CommonEvents::OpenTermsOfServicesPopup>::Raise({}); }
void SettingsPopup::ClickActionPrivacyPolicy() { EventBus<CommonEvents::OpenPrivacyPolicyPopup>::Raise({}); }

}  // namespace quillon
