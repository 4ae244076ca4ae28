/*
 * Switches sounds, music and vibration, and strikes out the buttons of those that are off. The
 * lines are drawn from the stored settings when the popup starts; after that each click turns its
 * own line and reports the new state. The two documents are only asked for by event.
 */
#include "popups/settings/SettingsPopup.h"

#include "app/Feedback.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "events/FirebaseEvents.h"
#include "events/SoundEvents.h"
#include "framework/core/MorvelBase.h"
#include "framework/device/MorvelHaptic.h"

namespace quillon {
namespace {

SettingsEntity& PlayerSettings() { return PlayedGame().UserEntity->SettingsEntity; }

// A line that isn't set is passed over, so the switch works without it.
void Strike(const Ref<Object>& line, bool isOff) {
  if (line) line->SetActive(isOff);
}

/// The line lies on its button, which means the opposite from now on. That goes and comes back, so that a double click
/// turns it once.
void Turn(const Ref<Object>& line, bool isOff) {
  Strike(line, isOff);
  if (Object* button = line ? line->Parent() : nullptr) button->SetActive(false), button->SetActive(true);
}

void Announce(FirebaseEvents::ClickActionType type, bool isOn) {
  PlaySound(Sounds::SettingsToggle);
  EventBus<FirebaseEvents::ClickAction>::Raise({.Type = type, .Detail = isOn ? "on" : "off"});
}

}  // namespace

void SettingsPopup::OnStarted() {
  BasePopup::OnStarted();
  const SettingsEntity& settings = PlayerSettings();
  Strike(MusicRedLine, settings.IsMusicMuted);
  Strike(SfxRedLine, settings.IsSoundMuted);
  Strike(HapticsRedLine, settings.IsVibrationDisabled);
}

// Whoever plays sounds and music changes these two settings itself, and saves them.

void SettingsPopup::ClickActionToggleSfx() {
  // Read before the event is raised, since its receiver changes the setting. If sound was on, the
  // line is drawn now and "off" is reported.
  const bool wasOn = !PlayerSettings().IsSoundMuted;
  Turn(SfxRedLine, wasOn);
  EventBus<SoundEvents::SfxSettings>::Raise({});
  Announce(FirebaseEvents::ClickActionType::SettingsSound, !wasOn);
}

void SettingsPopup::ClickActionToggleMusic() {
  // Taken first here too, so that the line and the report don't depend on when the receiver makes
  // the change.
  const bool wasOn = !PlayerSettings().IsMusicMuted;
  Turn(MusicRedLine, wasOn);
  EventBus<SoundEvents::MusicSettings>::Raise({});
  Announce(FirebaseEvents::ClickActionType::SettingsMusic, !wasOn);
}

void SettingsPopup::ClickActionToggleVibration() {
  const MorvelBase* shell = MorvelBase::Instance();
  // Without haptics there is nothing to switch, so the line and the saved setting stay as they
  // are.
  if (!shell || !shell->MorvelHaptic) return;
  MorvelHaptic& haptics = *shell->MorvelHaptic;
  haptics.SetEnabled(!haptics.IsEnabled());
  // Read back from the haptics after the switch, as are the line and the report, so that all three
  // agree. The record has the opposite sense: enabled is stored as false.
  PlayerSettings().IsVibrationDisabled = !haptics.IsEnabled();
  SaveManager::SaveUserEntity();
  Turn(HapticsRedLine, !haptics.IsEnabled());
  Announce(FirebaseEvents::ClickActionType::SettingsHaptic, haptics.IsEnabled());
}

void SettingsPopup::ClickActionTermsOfServices() { EventBus<CommonEvents::OpenTermsOfServicesPopup>::Raise({}); }
void SettingsPopup::ClickActionPrivacyPolicy() { EventBus<CommonEvents::OpenPrivacyPolicyPopup>::Raise({}); }

}  // namespace quillon
