/*
 * Runs a visit from the tap to the closing. `Open` checks whether the person must be downloaded
 * and, if not, shows the popup; `Initialize` then prepares the stage over two frames, and
 * `Welcome` finishes once the person has come. `VisitEditStatus` is raised at both ends and holds
 * home's controller still in between.
 */
#include "home/edit/CharacterEdit.h"

#include "app/CommonPopupManager.h"
#include "app/content/ContentDownloader.h"
#include "app/content/DownloadPopup.h"
#include "engine/Run.h"
#include "framework/core/InputBlock.h"
#include "home/episodes/EpisodeRules.h"

namespace quillon {

void CharacterEdit::Open(std::shared_ptr<MetaData> metaData, std::int32_t metaLevel) {
  BlockInput();
  const auto fetch = [metaLevel](const ContentLabels&) {
    if (auto* popups = CommonPopupManager::Instance())
      popups->OpenDownloadPopup({.Visit = true, .LoadedLevel = metaLevel});
  };
  // Captures by copy, so it can still run after `Open` has returned.
  const auto open = [metaData, metaLevel] {
    GiveInputBack();
    if (auto* popups = PopupManager::Instance())
      popups->Show<CharacterEdit>({.DisableBackground = true, .Alpha = 0}, metaData, metaLevel);
  };
  ContentDownloader::CheckIfLabelSizeNotZero({ContentDownloader::CharacterLabel(metaLevel)}, fetch, open);
}

void CharacterEdit::OnCreated() {
  BasePopup::OnCreated();
  // Stays hidden until `Welcome`.
  EditScreen->Owner().SetActive(false);
}

void CharacterEdit::OnDestroyed() {
  BasePopup::OnDestroyed();
  // Raised here so that home is released however the popup ends.
  EventBus<MetaEvents::VisitEditStatus>::Raise({.Active = false});
}

void CharacterEdit::SetUpSample() {
  Run::Current().ContentPacks().Initialize();
  Initialize(SampleEpisodes(), 1);
}

Task<> CharacterEdit::Initialize(std::shared_ptr<MetaData> metaData, std::int32_t metaLevel) {
  // Raised before the first wait, so home is already held when the visit's own room events go out.
  EventBus<MetaEvents::VisitEditStatus>::Raise({.Active = true});
  co_await NextFrame().Under(LifeToken());
  metaData_ = metaData;
  SkeletonCharacterController->Initialize(metaData, /*visit=*/true);
  co_await NextFrame().Under(LifeToken());
  SkeletonCharacterController->InitializeCharacter(metaLevel, [this](const auto&) { Welcome(); }, /*visit=*/true);
}

void CharacterEdit::Welcome() {
  SceneBackground->SetMetaBackground(SkeletonCharacterController->MainBackground());
  GiveInputBack();
  isInitialized_ = true;
  EditScreen->Owner().SetActive(true);
  EventBus<MetaEvents::ApplyEditSettings>::Raise({.Type = MetaEditType::Main, .SetEditMode = true, .Visit = true});
}

// Ignored until `Initialize` has stored the data. A sprite in the event goes before the room's own
// background.
void CharacterEdit::OnEvent(MetaEvents::SetBackground e) {
  if (!metaData_) return;
  SceneBackground->SetMetaBackground(e.BackgroundSprite ? e.BackgroundSprite
                                                        : metaData_->GetRoomBackground(e.Salon, e.M));
}

void CharacterEdit::ClosePopupClick(bool /*checkMute*/) {
  EditScreen->CharacterEditCloseAction();
  ClosePopupClickNoTutorial(true);
}

void CharacterEdit::BackButtonAction() {
  // Does nothing before `Welcome`. Afterwards the edit screen gets the first say, and the popup
  // closes only if that returns false.
  if (isInitialized_ && !EditScreen->BackButtonAction()) ClosePopupClick(true);
}

}  // namespace quillon
