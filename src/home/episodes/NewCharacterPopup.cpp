/*
 * Decides how a player who has finished an episode goes on, and lets the next person in. Offer
 * shows the closing message after the last episode, and otherwise waits for the content check
 * before it opens this popup or the download. The level advances only in ClickAction, which then
 * blocks input until CharacterReInitialized closes the popup.
 */
#include "home/episodes/NewCharacterPopup.h"

#include "app/CombinedSceneController.h"
#include "app/content/ContentDownloader.h"
#include "app/content/DownloadPopup.h"
#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "framework/core/InputBlock.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/MetaData.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/flights/Landing.h"

namespace quillon {

static Task<> OfferPersonOf(std::int32_t episode) {
  const Completion<bool> isReady;
  InputBlock block;  // she may have to be loaded first
  // The check takes the level that is being left, so the one before the offered episode: to offer
  // episode 4 it is asked with 3.
  Ref(ContentDownloader::Instance())->IsValidToOpenNextCharacter(episode - 1, [isReady](bool answer) {
    isReady.Set(answer);
  });
  const bool comesIn = co_await isReady;
  block.Release();
  const Ref<CombinedPopupManager> popups = CombinedPopupManager::GetInstance();
  // The manager is fetched after the wait, and may be gone by then.
  if (!popups) co_return;
  comesIn ? popups->OpenNewCharacterPopup(/*finished=*/false) : popups->OpenDownloadPopup({.LoadedLevel = episode});
}

void NewCharacterPopup::Offer() {
  if (IsLastEpisode()) return Ref(CombinedPopupManager::GetInstance())->OpenNewCharacterPopup(/*finished=*/true);
  OfferPersonOf(PlayedGame().MetaEntity->MetaLevel + 1);
}

void NewCharacterPopup::SetUpSample() { Initialize(SampleEpisodes(), /*finished=*/false); }

void NewCharacterPopup::Initialize(const std::shared_ptr<MetaData>& metaData, bool finished) {
  // With `finished` set, nothing is read from `metaData`, and the card's fields stay as they are.
  finished_ = finished;
  if (finished) {
    CharText->SetKey("key_more_characters_soon");
    ButtonText->SetKey("key_continue");
    return;
  }
  // The level hasn't advanced yet, so the person to introduce is one ahead of it.
  auto card = metaData->GetVisitData(PlayedGame().MetaEntity->MetaLevel + 1);
  if (!card) return;
  NewCharImage->Sprite = card->MetaCollectionIncompleteBackground;
  NewCharImage->Owner().SetActive(true);
  NewCharProfileImage->Sprite = card->BeforePicture;
  CharText->Owner().SetActive(false);
  CharNameText->SetKey(card->Name);
  if (!card->IntroText.empty()) IntroText->SetKey(card->IntroText.front());
  ButtonText->SetKey("key_unlock");
}

void NewCharacterPopup::ClickAction() {
  if (finished_) return ClosePopupClick(true);
  // One tap is one episode, even if input comes free before the person is there.
  if (!PlayedGame().MetaEntity->WaitingNewCharacter) return;
  // Before the events, since the first carries the new level and the bar counts the tasks of the
  // present one.
  PlayedGame().MetaEntity->AdvanceLevel();
  InputBlock block(InputBlock::Prioritized);
  EventBus<MetaEvents::ReInitializeCharacter>::Raise(
      {.Level = PlayedGame().MetaEntity->MetaLevel, .UseCurtain = true, .PreventInterstitial = true});
  EventBus<MetaEvents::SetEpisodeProgress>::Raise({.Animate = false});
  PlaySound(Sounds::CharacterUnlock);
  if (CombinedSceneController* scenes = CombinedSceneController::Instance()) scenes->SwitchToEdit();
  // Input stays blocked beyond this call; the handler below gives it back once the person is
  // there.
  block.HandOver();
}

void NewCharacterPopup::OnEvent(MetaEvents::CharacterReInitialized) {
  GiveInputBack(InputBlock::Prioritized);
  ClosePopupClick(true);
}

}  // namespace quillon
