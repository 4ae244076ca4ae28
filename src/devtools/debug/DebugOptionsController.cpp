/*
 * Carries out debug events on the data of the running game: the player's records, the season, the
 * streak, the meta progress and the two date offsets. OnStarted has to come first, since it sets
 * game_, and the handlers that touch the records ask HasRecords before they do. The two for meta
 * progress also need metaData_, which is held only while home is there. Data is changed first;
 * saving and the events that have icons or the character drawn anew follow, so that listeners find
 * the new values.
 */
#include "devtools/debug/DebugOptionsController.h"

#include "config/models/events/VeskStreakConfig.h"
#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "devtools/debug/DebugPanel.h"
#include "devtools/editor/LevelCreatorScene.h"
#include "engine/Run.h"
#include "engine/system/Input.h"
#include "engine/system/Preferences.h"
#include "features/FeatureHandler.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsDate.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/episodes/MetaData.h"
#include "seasonpass/icon/SeasonPassButtonInner.h"

namespace quillon {

// Reads back the two offsets that the ChangeTime handler saves under the same keys, so a clock
// moved in an earlier run is moved again before this run's first step.
void DebugOptionsController::OnStarted() {
  game_ = Game::Instance();
  *UtilsDate::LocalDateOffsetSeconds = UtilsData::GetInt(UtilsData::KeyLocalDateOffset);
  *UtilsDate::RemoteDateOffsetSeconds = UtilsData::GetInt(UtilsData::KeyRemoteDateOffset);
}

void DebugOptionsController::OnStep() {
  DebugPanel::WatchForGesture();
  if (Input::WentDown(Key::Restart)) LevelCreatorScene::ReturnFromTest();
}

// The order matters: AnyEntityNull is asked on game_, which is empty until OnStarted.
bool DebugOptionsController::HasRecords() const { return game_ && !game_->AnyEntityNull(); }

// What the player owns.

void DebugOptionsController::OnEvent(DebugEvents::AddCoin e) {
  // The amount is passed on unchecked, here and in the next three handlers. A limit would have to
  // come from the entity.
  if (HasRecords()) game_->MainCurrencyEntity->ChangeCoin(e.Amount, {});
}

void DebugOptionsController::OnEvent(DebugEvents::AddStar e) {
  if (HasRecords()) game_->MainCurrencyEntity->ChangeStar(e.Amount, {});
}

void DebugOptionsController::OnEvent(DebugEvents::AddLike e) {
  if (HasRecords()) game_->MainCurrencyEntity->ChangeLikes(e.Amount, {});
}

void DebugOptionsController::OnEvent(DebugEvents::AddCosmeticCurrencyPoints e) {
  if (HasRecords()) game_->MainCurrencyEntity->ChangeCosmeticCurrency(e.Amount, {});
}

void DebugOptionsController::OnEvent(DebugEvents::AddPiggyBankPoints e) {
  if (!HasRecords()) return;
  game_->RewardMechanicEntity->PiggyBank.AddPointToPiggy(e.Amount);
  // Raised after the points are added, so that the icon doesn't show the old amount.
  EventBus<MetaEvents::SetPiggyBankIcon>::Raise({});
}

void DebugOptionsController::OnEvent(DebugEvents::ResetPiggyBank) {
  if (HasRecords()) game_->RewardMechanicEntity->PiggyBank.Reset();
}

void DebugOptionsController::OnEvent(DebugEvents::AddBoosters e) {
  if (!HasRecords() || !e.BoosterPairs) return;
  for (const auto& [type, quantity] : *e.BoosterPairs) {
    game_->BoosterEntity->ChangeGameplayBooster(type, quantity, {.ForceUpdate = true});
    GameplayScene* board = GameplayScene::Instance();
    const bool isInLevel = board && board->IsActive();
    // The board shows its own sign for PlusOne, so it is refreshed after the quantity has changed,
    // and only while a level is active.
    if (type == GameplayBoosterType::PlusOne && isInLevel) board->TileCollectionArea->SetPlusOneVisual();
  }
}

void DebugOptionsController::OnEvent(DebugEvents::SetNoAds e) {
  if (!HasRecords()) return;
  game_->UserEntity->NoAdsPurchased = e.Active;
  // The flag is a plain field and setting it stores nothing, hence the explicit save.
  SaveManager::SaveUserEntity();
}

// Events that come and go.

void DebugOptionsController::OnEvent(DebugEvents::AddSeasonPassPoints e) {
  // The copied pointer keeps the season alive until the handler ends, even if the game lets go of
  // it meanwhile.
  const std::shared_ptr<ActiveSeason> season = game_ ? game_->ActiveSeason : nullptr;
  if (!season || season->ShowEligible || !season->SeasonPassItemEntity) return;
  season->SeasonPassItemEntity->AddWaitingPoint(e.Amount);
  SeasonPassButtonInner::ArrangeWaitingPoints(*season, SeasonPassButtonInner::Saving::Later);
}

void DebugOptionsController::OnEvent(DebugEvents::AddStreak e) {
  FeatureHandler* handler = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  if (!handler) return;
  const FeatureRuntimeData& streak = handler->FeatureRuntimeData;
  if (!streak.IsInitialized() || !streak.IsActiveOrStarted()) return;

  FeatureEntity& round = *streak.FeatureEntity;
  // Added in 64 bits, as two large 32-bit numbers would overflow before the clamp. 300 points and
  // an amount of -500 give 0, and the top is 1,000,000.
  round.Points = std::int32_t(std::clamp<std::int64_t>(std::int64_t(round.Points) + e.Amount, 0, 1'000'000));
  const std::vector<std::int32_t> checkpoints = VeskStreakConfig::GetConfig()->Checkpoints;
  // Rewards and checkpoints can differ in number, so the shorter list sets the end. With
  // checkpoints 50, 100 and 200, a total of 120 marks steps 0 and 1.
  for (std::size_t step = 0; step < std::min(streak.Rewards().size(), checkpoints.size()); step++) {
    if (round.Points < checkpoints[step]) continue;
    // A reached step counts as earned and as claimed at once. The count keeps an index from being
    // entered twice when points are added again.
    for (std::vector<std::int32_t>* steps : {&round.EarnedRewardIndexes, &round.ClaimedRewardIndexes}) {
      if (!std::ranges::count(*steps, std::int32_t(step))) steps->push_back(std::int32_t(step));
    }
  }
  SaveManager::SaveFeatureEntity(streak.FeatureEntity);
  EventBus<MetaEvents::UpdateStreakIcon>::Raise({});
}

// How far the player has come.

void DebugOptionsController::OnEvent(DebugEvents::SkipToGameplayLevel e) {
  if (HasRecords()) game_->UserEntity->AdvanceLevel(/*save=*/true, e.Level);
}

void DebugOptionsController::OnEvent(DebugEvents::SkipToMetaLevel e) {
  if (!HasRecords() || !metaData_) return;
  // An episode that doesn't exist would be saved, and home could never open again.
  const std::int32_t episode = std::min(e.Level, std::int32_t(metaData_->MetaCharacterList.size()));
  // Episode 3 completes the tasks of the levels below 3. None of them is saved singly; the
  // AdvanceLevel that follows saves once for all.
  for (const std::shared_ptr<MetaTaskItem>& task : metaData_->MetaTaskData()->MetaTasks) {
    if (task->Level < episode) game_->MetaEntity->AddCompletedMetaTask(*task, 0, /*save=*/false, /*sr=*/true);
  }
  game_->MetaEntity->AdvanceLevel(/*save=*/true, episode);
  ShowPersonAnew();
}

void DebugOptionsController::OnEvent(DebugEvents::CompleteMetaTaskUntil e) {
  if (e.TaskNo == 0 || !HasRecords() || !metaData_) return;
  // Of 6 tasks, a TaskNo of 10 completes the first 5. The size is made signed before 1 is taken
  // off, so an empty list gives -1 and the loop doesn't run, where an unsigned 0 would wrap round.
  const MetaTaskItems tasks = metaData_->GetMetaTaskItemsOfLevel(game_->MetaEntity->MetaLevel);
  // The last one is left to do: it ends the episode.
  for (std::int32_t i = 0; i < std::min(std::int32_t(tasks.size()) - 1, e.TaskNo); i++) {
    game_->MetaEntity->AddCompletedMetaTask(*tasks[std::size_t(i)], 0, /*save=*/false, /*sr=*/true);
  }
  SaveManager::SaveMetaEntity();
  ShowPersonAnew();
}

void DebugOptionsController::ShowPersonAnew() const {
  EventBus<MetaEvents::ReInitializeCharacter>::Raise({.Level = game_->MetaEntity->MetaLevel});
}

void DebugOptionsController::OnEvent(DebugEvents::ChangeTime e) {
  // The seconds replace the old offset and aren't added to it. The stored and the living value
  // have to change together, or the clock would jump at the next start.
  UtilsData::SaveInt(e.IsLocal ? UtilsData::KeyLocalDateOffset : UtilsData::KeyRemoteDateOffset, e.Seconds);
  *(e.IsLocal ? UtilsDate::LocalDateOffsetSeconds : UtilsDate::RemoteDateOffsetSeconds) = e.Seconds;
  // Written out at once, so that the offset outlasts a run that ends abruptly.
  Run::Current().Preferences().Flush();
}

}  // namespace quillon
