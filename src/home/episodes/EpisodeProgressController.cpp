/*
 * Keeps the episode's bar and text in step with the tasks that are booked, and leads the player
 * from the reveal to the next person. OpenEpisodeChest shows the chest popup, whose EntityAction
 * runs FinishEpisode: that books the reveal, starts the rewards and asks whether the next person
 * is ready. The end of the rewards starts GoOnToNextCharacter, which waits for that answer through
 * checkingValidCharacter_, as either may come first.
 */
#include "home/episodes/EpisodeProgressController.h"

#include "app/CombinedSceneController.h"
#include "app/content/ContentDownloader.h"
#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "engine/tween/Tweens.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/InputBlock.h"
#include "home/episodes/EpisodeRules.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/ChestAnimPopup.h"

namespace quillon {

// The bar.

void EpisodeProgressController::OnStarted() {
  // It may come to life when all that was told already.
  if (const Game& game = PlayedGame(); !metaData_) metaData_ = game.MetaData;
  Refresh(FillMode::AtOnce);
}

// Without metaData_ nothing is drawn, because EpisodeProgress::Now() reads the game's MetaData
// unchecked. Each later event tries again.
void EpisodeProgressController::Refresh(FillMode mode) const {
  if (!metaData_) return;
  const EpisodeProgress progress = EpisodeProgress::Now();
  if (mode == FillMode::Animated) {
    ProgressBar->SetFillAmount(progress.Done);
  } else {
    ProgressBar->Initialize(progress.Total, progress.Done);
  }
  ProgressText->SetContent(progress.Text());
}

void EpisodeProgressController::OnEvent(MetaEvents::RevealTaskClicked) {
  // The reveal is booked only when the chest opens, so the count is still one short here. With 9
  // of 10 tasks done this shows "10/10" ahead of the booking.
  const std::int32_t total = EpisodeProgress::Now().Total;
  ProgressText->SetContent(EpisodeProgress{total, total}.Text());
  ProgressBar->IncreaseToMax();
}

void EpisodeProgressController::ScaleBar(float scale) const {
  Tweens::Scale(ProgressBar->Owner(), scale, 0.15f);
  Tweens::Scale(ProgressText->Owner(), scale, 0.15f);
}

// The chest.

void EpisodeProgressController::OnEvent(MetaEvents::OpenEpisodeChest) {
  Ref<CombinedPopupManager> popups = CombinedPopupManager::GetInstance();
  InputBlock block(InputBlock::Prioritized);
  ScaleBar(0);
  popups->OpenChestAnimPopup({.FinishAction = [self = Ref(*this)] { self->ScaleBar(1); },
                              .EntityAction = [self = Ref(*this)] { self->FinishEpisode(); },
                              .Jump = {ChestJumpCurve},
                              .Chest = ChestObject,
                              .MoveRewardsAtChestOpen = true},
                             FeatureID::None);
  EventBus<MetaEvents::MetaTaskPopupDestroyed>::Raise({});
  block.HandOver();
}

void EpisodeProgressController::FinishEpisode() {
  const std::shared_ptr<MetaEntity> meta = PlayedGame().MetaEntity;
  // Set before the rewards start, so that their callback can't pass the wait in
  // GoOnToNextCharacter before the check has answered.
  checkingValidCharacter_ = true;
  // It books for the present MetaLevel, so it has to come before AdvanceLevel.
  BuyRevealTask(RevealLikes::With);
  PlayedGame().RewardAnimationController->SetEpisodeRewards(
      meta->MetaLevel, {.Origin = EpisodeChestMouth, .Callback = [self = Ref(*this)] {
                          if (self) self->GoOnToNextCharacter();
                        }});
  meta->WaitingNewCharacter = true;
  if (meta->DoneLastCharacter) {
    checkingValidCharacter_ = false;
    return;
  }
  Ref(ContentDownloader::Instance())
      ->IsValidToOpenNextCharacter(meta->MetaLevel, [self = Ref(*this), meta](bool isReady) {
        // The level advances even if this bar is gone by then, since `meta` is held by the
        // callback itself; only the flag needs the bar.
        if (isReady) meta->AdvanceLevel();
        if (self) self->checkingValidCharacter_ = false;
      });
}

Task<> EpisodeProgressController::GoOnToNextCharacter() {
  co_await Until([this] { return !checkingValidCharacter_; }).Under(LifeToken());
  const MetaEntity& meta = *PlayedGame().MetaEntity;
  // Still waiting after the check means that the next person isn't ready, so the player goes to
  // the main scene instead of a new episode.
  if (meta.WaitingNewCharacter || meta.DoneLastCharacter) {
    EventBus<MetaEvents::SetMetaEditIcon>::Raise({.Active = true});
    Ref(CombinedSceneController::Instance())->SwitchToMain();
  } else {
    // Nothing can be done for a person who isn't there yet.
    curtainBlock_.emplace(InputBlock::Prioritized);
    EventBus<MetaEvents::ReInitializeCharacter>::Raise({.Level = meta.MetaLevel, .UseCurtain = true});
  }
}

void EpisodeProgressController::OnEvent(MetaEvents::CharacterReInitialized) {
  // Input was blocked until the new person stands there. The event also comes when this bar holds
  // no block, hence the test.
  if (curtainBlock_) curtainBlock_->Release();
  curtainBlock_.reset();
}

}  // namespace quillon
