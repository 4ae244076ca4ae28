/*
 * Keeps the player's climb on the ladder in step with its recurring rounds, and books wins and
 * losses. LadderClimb::Now works out the current round and, when the record belongs to another
 * one, moves it over through StartNewClimb. A loss is booked before the level ends: SetPreLose
 * lowers the step and holds the old values, and SetWin takes them back if the level is won after
 * all. Rewards left unclaimed in a round are carried into the next.
 */
#include "features/ladder/LadderClimb.h"

#include "config/UtilsVesk.h"
#include "data/Game.h"
#include "data/records/EventRounds.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Time.h"
#include "events/MetaEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "features/checkpoints/Prize.h"
#include "framework/utils/UtilsList.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

// More than a read: it may start a new climb, store a new end and activate the ladder, saving each
// time. It needs LadderOfFameData, so LadderInPlay asks Ladder() first.
LadderClimb LadderClimb::Now() {
  const Game& game = PlayedGame();
  const RewardMechanicController& mechanics = *game.RewardMechanicController;
  const auto data = mechanics.LadderOfFameData.Shared();
  const double now = Game::CurrentTime();
  // Minutes to seconds: a zone of 120 gives 7200, which moves the start of the rounds two hours
  // earlier, so they follow the device's clock.
  const std::int64_t zone = Time::Device().ZoneMinutes(std::int64_t(now)) * std::int64_t(60);
  const RecurringWindow rounds{(data->StartTimeStampUnixSeconds - zone) * 1000, data->DurationSeconds * 1000,
                               data->IntervalSeconds * 1000};
  LadderOfFameEntity& entity = game.RewardMechanicEntity->LadderOfFame;
  const TimeWindow round = RoundAt(now, rounds, RecurringWindow::End::Inside, entity);
  if (UtilsVesk::IsLadderActive()) {
    if (round.Start != entity.CurrentStartDateMs) entity.StartNewClimb(round.Start);
    // Comes after the change of round, so that the new climb gets the end of its own round.
    if (std::exchange(entity.CurrentEndDateMs, round.End) != round.End) SaveManager::SaveRewardMechanicEntity();
    const bool hasBegun = now >= double(round.Start) && game.UserEntity->Level >= data->UnlockLevel;
    if (!entity.Active && hasBegun) entity.SetActive();
  }
  return {data, {game.RewardMechanicEntity, &entity}, round};
}

bool LadderClimb::IsAllClaimed() const {
  // Also true when there are no checkpoints at all.
  return std::ranges::all_of(Data->Checkpoints, [&](const LadderOfFameCheckpoint& one) { return IsClaimed(one.Step); });
}

std::vector<std::int32_t> LadderClimb::ClaimableSteps() const {
  std::vector<std::int32_t> steps;
  for (const LadderOfFameCheckpoint& checkpoint : Data->Checkpoints) {
    if (checkpoint.Step <= Entity->CurrentLadderStep && !IsClaimed(checkpoint.Step)) steps.push_back(checkpoint.Step);
  }
  return steps;
}

bool LadderClimb::IsRunning() const {
  return UtilsVesk::IsLadderActive() && Entity->Active && !IsOver() && Game::CurrentTime() >= double(Round.Start);
}

bool LadderClimb::IsOver() const {
  // A climb is also over once the record has moved on to another round. The last millisecond of
  // the round still belongs to it.
  return Entity->CurrentStartDateMs != Round.Start || Game::CurrentTime() > double(Round.End);
}

// Finds the checkpoints around a step. With checkpoints at 5, 10 and 20, step 7 gives 5 to 10, and
// so does step 5, as a checkpoint just reached begins the next stretch. Step 25 runs out of the
// loop and gets the last stretch, 10 to 20.
LadderClimb::Stretch LadderClimb::StretchOf(std::int32_t step) const {
  Stretch stretch;
  for (const LadderOfFameCheckpoint& checkpoint : Data->Checkpoints) {
    stretch = {stretch.To, checkpoint.Step};
    if (checkpoint.Step > step) break;
  }
  return stretch;
}

bool LadderClimb::Claim(const LadderOfFameCheckpoint& checkpoint) const {
  // The prizes depend on the record accepting the claim, so they are granted only after it has.
  if (!Entity->ClaimCheckpoint(checkpoint.Step)) return false;
  GrantPrizes(PrizesOf(checkpoint), TriggerPrefix::LadderOfFame, Arrival::ByFlight);
  return true;
}

// The player's record.

static void SaveAndCheckNotification() {
  SaveManager::SaveRewardMechanicEntity();
  EventBus<MetaEvents::CheckLadderNotification>::Raise({});
}

/// None without a ladder.
static RewardMechanicController* Ladder() {
  RewardMechanicController& controller = *PlayedGame().RewardMechanicController;
  return controller.LadderOfFameData ? &controller : nullptr;
}

void LadderOfFameEntity::SetActive() {
  if (!UtilsVesk::IsLadderActive()) return;
  Active = true;
  SaveManager::SaveRewardMechanicEntity();
}

// Taking the larger value never lowers the player. Held step 13 over a current 10 gives 13; the
// held value is emptied at once, so a second call changes nothing.
void LadderOfFameEntity::TakeBackFall() {
  CurrentLadderStep = std::max(CurrentLadderStep, std::exchange(HeldStep, 0));
  WinStreak = std::max(WinStreak, std::exchange(HeldWinStreak, 0));
}

void LadderOfFameEntity::StartNewClimb(std::int64_t currentStartDateMs) {
  RewardMechanicController* ladder = Ladder();
  if (!ladder || !UtilsVesk::IsLadderActive()) return;
  // A level that ends in another round costs nothing here.
  if (PlayedGame().GameplayStateEntity->GameplayState.HasLadderFallen) TakeBackFall();
  HeldStep = HeldWinStreak = 0;
  const LadderOfFameData& data = *ladder->LadderOfFameData;
  // Rewards of a climb before the last must not come to lie above the step that is shown with them.
  const std::int32_t previous = std::max(CurrentLadderStep, UnclaimedCheckpoints.empty() ? 0 : PreviousCurrentStep);
  for (const LadderOfFameCheckpoint& checkpoint : data.Checkpoints) {
    const bool waits = checkpoint.Step <= CurrentLadderStep && !std::ranges::count(ClaimedCheckpoints, checkpoint.Step);
    if (!waits) continue;
    UnclaimedCheckpoints.push_back(CopyCheckpoint<LadderOfFameCheckpointEntity>(checkpoint));
    UtilsList::InsertSorted(ClaimedCheckpoints, checkpoint.Step);  // the round may come back
  }
  // Taken out before the record changes rounds and put back afterwards, so the waiting rewards
  // stay with the player whichever round's progress the record then holds.
  std::vector<LadderOfFameCheckpointEntity> unclaimed = std::exchange(UnclaimedCheckpoints, {});
  // False means there is no progress to return to, so the climb starts from nothing.
  if (!ChangeRound(*this, currentStartDateMs)) {
    Active = Game::CurrentTime() >= double(currentStartDateMs) && PlayedGame().UserEntity->Level >= data.UnlockLevel;
    CurrentLadderStep = WinStreak = 0;
    WaitingWin = false;
    ClaimedCheckpoints.clear();
  }
  UnclaimedCheckpoints = std::move(unclaimed);
  PreviousCurrentStep = previous;
  ladder->IsLadderGemDue = false;
  SaveManager::SaveRewardMechanicEntity();
}

/// None if the player's levels don't count for it, as in a pause and while it is switched off.
static RewardMechanicController* LadderInPlay() {
  RewardMechanicController* ladder = Ladder();
  return ladder && LadderClimb::Now().IsRunning() ? ladder : nullptr;
}

void LadderOfFameEntity::SetWin() {
  // Must come before the win is counted: a player who fell from 13 to 10 at the start of the level
  // returns to 13 and then climbs to 14.
  if (Active) TakeBackFall();
  // This can start a new climb and reset the step, so the step is compared and raised only
  // afterwards.
  RewardMechanicController* ladder = LadderInPlay();
  if (!ladder) return;
  std::int32_t top = 0;
  for (const LadderOfFameCheckpoint& checkpoint : ladder->LadderOfFameData->Checkpoints)
    top = std::max(top, checkpoint.Step);
  // At the top a win changes neither the step nor the streak.
  if (CurrentLadderStep >= top) return;
  WaitingWin = ladder->IsLadderGemDue = true;
  CurrentLadderStep++;
  WinStreak++;
  SaveAndCheckNotification();
}

void LadderOfFameEntity::SetPreLose() {
  if (!Ladder()) return;
  // A player who comes back to a board that he has left falls no further.
  GameplayStateEntity::StateEntity& board = PlayedGame().GameplayStateEntity->GameplayState;
  if (std::exchange(board.HasLadderFallen, true) && board.IsSet) return;
  const bool wasLost = HeldStep != 0 || HeldWinStreak != 0;  // the level before
  // The earlier loss becomes final here. It must be emptied before LadderInPlay, which may start a
  // new climb: the fallen flag is already set, and StartNewClimb would hand the old values back.
  HeldStep = HeldWinStreak = 0;
  RewardMechanicController* ladder = LadderInPlay();
  if (!ladder) {
    if (wasLost) SaveManager::SaveRewardMechanicEntity();  // or a restart would bring back what was lost
    return;
  }
  WaitingWin = ladder->IsLadderGemDue = false;
  std::int32_t last = 0;
  const auto& checkpoints = ladder->LadderOfFameData->Checkpoints;
  // Finds the highest checkpoint at or below the player, which relies on ascending order. With 5,
  // 10 and 20, a player on 13 falls to 10 and one on 3 falls to 0.
  for (const LadderOfFameCheckpoint& checkpoint : checkpoints) {
    if (checkpoint.Step > CurrentLadderStep) break;
    last = checkpoint.Step;
  }
  // A player who stands above a ladder that was shortened keeps what he has reached there.
  if (!checkpoints.empty() && last == checkpoints.back().Step) last = CurrentLadderStep;
  // Each old value is held while the lowered one takes its place: from step 13 with a streak of 4,
  // the record shows 10 and 0 and holds 13 and 4.
  HeldWinStreak = std::exchange(WinStreak, 0);
  HeldStep = std::exchange(CurrentLadderStep, last);
  SaveAndCheckNotification();
}

}  // namespace quillon
