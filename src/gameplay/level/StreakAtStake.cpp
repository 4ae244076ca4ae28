/*
 * Keeps a row of wins at stake while a level is played. HoldStreakAside copies the points to
 * SavedStreakAmount, LoseStreak clears them in the record, and ProcessStreakWin rebuilds them from
 * the held amount. The hold must therefore come before the loss, and without an active streak
 * feature all three do nothing.
 */
#include "gameplay/level/StreakAtStake.h"

#include "config/models/events/VeskStreakConfig.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "events/FirebaseEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "features/FeatureEntity.h"
#include "features/FeatureHandler.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

static FeatureRuntimeData* ActiveStreak() {
  FeatureHandler* streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  return streak && streak->FeatureRuntimeData.IsActiveOrStarted() ? &streak->FeatureRuntimeData : nullptr;
}

void HoldStreakAside(bool isBoardRestored) {
  const FeatureRuntimeData* streak = ActiveStreak();
  if (!streak) return;
  const std::int32_t wins = streak->FeatureEntity->Points;
  // A restored board with 0 points has lost them to LoseStreak already, so the amount held is not
  // overwritten by that 0. A fresh board with 0 points does store it, which clears what an earlier
  // level left behind.
  if (wins > 0 || !isBoardRestored) PlayedGame().RewardMechanicController->SavedStreakAmount = wins;
}

void LoseStreak() {
  const FeatureRuntimeData* streak = ActiveStreak();
  if (!streak) return;
  streak->FeatureEntity->Points = 0;
  SaveManager::SaveFeatureEntity(streak->FeatureEntity);
  EventBus<MetaEvents::CheckLadderNotification>::Raise({});
}

/// Each step is paid once.
static void PayForStep(FeatureEntity& progress) {
  const auto config = VeskStreakConfig::GetConfig();
  if (!config) return;
  // Only an exact hit counts. With checkpoints 3, 5 and 10, 5 points give index 1 and are reported
  // as rank 2, while 6 points pay nothing.
  const auto step = std::ranges::find(config->Checkpoints, progress.Points);
  const auto index = std::int32_t(step - config->Checkpoints.begin());
  // The end is tested first, and a checkpoint without a matching reward is not paid.
  const bool isNew = step != config->Checkpoints.end() && std::size_t(index) < config->Rewards.size() &&
                     !std::ranges::count(progress.EarnedRewardIndexes, index);
  if (!isNew) return;
  // The index is noted here but not saved. ProcessStreakWin saves the record after this function,
  // so that order must stay.
  progress.EarnedRewardIndexes.push_back(index);
  const std::string reward = config->Rewards[std::size_t(index)].AddRewardsToEntity(
      JoinText(TriggerPrefix::Streak, "_", progress.Points), true);
  EventBus<FirebaseEvents::StreakClaim>::Raise(
      {.RewardString = reward, .RewardStep = progress.Points, .RewardRank = index + 1});
}

void ProcessStreakWin() {
  FeatureRuntimeData* streak = ActiveStreak();
  if (!streak) return;
  const Game& game = PlayedGame();
  if (!std::exchange(game.RewardMechanicEntity->StreakShown, true)) SaveManager::SaveRewardMechanicEntity();
  FeatureEntity& progress = *streak->FeatureEntity;
  // The exchange empties the held amount as it is used: 4 wins held give 5 points and leave 0
  // behind.
  progress.Points = std::exchange(game.RewardMechanicController->SavedStreakAmount, 0) + 1;
  streak->WaitingPoints = 1;
  PayForStep(progress);
  SaveManager::SaveFeatureEntity(streak->FeatureEntity);
}

}  // namespace quillon
