/*
 * Carries a player's record through the recurring rounds of a fever and pays for the checkpoints
 * reached. Now finds the round by the clock, moves the record into it if it is new, and returns a
 * climb that shares the live record. Collect adds a level's points, raises the step and pays what
 * is newly reached. CollectedPoints is the round's total and PassedPoints what the table asks for
 * below the player's step, so the two have to change together.
 */
#include "features/fever/FeverClimb.h"

#include "config/models/events/FeverData.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/Amount.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/EventRounds.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "events/MetaEvents.h"
#include "features/checkpoints/Prize.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"

namespace quillon {

/// By the A/B tests.
static bool IsAllowed(FeverType type) {
  // Without the SDK controller or its analytics record the answer is no, and then no climb is
  // started, activated or credited.
  const SDKController* services = SDKController::Instance();
  return services && services->AnalyticsEntity && AnalyticsEntity::FeverABAllows(type);
}

static const FeverData& DesignOf(FeverType type) {
  const RewardMechanicController& mechanics = *PlayedGame().RewardMechanicController;
  return *(type == FeverType::Balloon ? mechanics.FeverBalloonData : mechanics.FeverData);
}

static std::shared_ptr<const VeskFeverConfig> DesignedFever(FeverType type) {
  const FeverData& data = DesignOf(type);
  return std::make_shared<VeskFeverConfig>(VeskFeverConfig{.IsDefault = true,
                                                           .FeverType = type,
                                                           .UnlockLevel = data.UnlockLevel,
                                                           .StartTimeStampUnixSeconds = data.StartTimeStampUnixSeconds,
                                                           .DurationSeconds = data.DurationSeconds,
                                                           .IntervalSeconds = data.IntervalSeconds,
                                                           .InactiveLevels = data.InactiveLevels,
                                                           .Checkpoints = data.Checkpoints,
                                                           .FeverSlotProbabilityList = data.FeverSlotProbabilityList});
}

static std::int32_t PointsBelow(std::int32_t step, const VeskFeverConfig& config) {
  std::int32_t points = 0;
  for (const FeverCheckpoint& checkpoint : config.Checkpoints) {
    if (checkpoint.Step < step) points = ChangedAmount(points, checkpoint.RequiredPoints);
  }
  return points;
}

/// If the table was changed in the middle of a round, the steps below the player's may ask for more or fewer points. He
/// stays where he is, with what he has collected there. True if that was so.
static bool KeepPlace(FeverEntity& fever, const VeskFeverConfig& config) {
  // With 10 and 20 points below step 3 and 35 collected, the player has 5 there. If the 20 becomes
  // 30, the change is 40 - 30 = 10 and his total 45, which is still 5 on step 3.
  const std::int32_t below = PointsBelow(fever.CurrentFeverStep, config);
  const std::int32_t change = below - std::exchange(fever.PassedPoints, below);
  fever.CollectedPoints = ChangedAmount(fever.CollectedPoints, change);
  return change != 0;
}

FeverClimb FeverClimb::Now(FeverType type, std::shared_ptr<const VeskFeverConfig> config) {
  if (!config) config = DesignedFever(type);
  const auto& records = PlayedGame().RewardMechanicEntity;
  FeverEntity& entity = (type == FeverType::Balloon ? records->FeverBalloon : records->Fever).value();
  const RecurringWindow rounds{config->StartTimeStampUnixSeconds * 1000, config->DurationSeconds * 1000,
                               config->IntervalSeconds * 1000};
  const double now = Game::CurrentTime();
  const TimeWindow round = RoundAt(now, rounds, RecurringWindow::End::Inside, entity);
  // If the tests forbid the type, StartNewClimb does nothing, the record keeps its old start, and
  // IsOver is true for the climb returned below.
  if (round.Start != entity.CurrentStartDateMs) {
    entity.StartNewClimb(round.Start, type);
    RewardMechanicController& home = *PlayedGame().RewardMechanicController;
    if (home.ActiveFever == type) home.SavedGameplayScore = 0;  // it was won in the round before
  }
  bool isChanged = std::exchange(entity.CurrentEndDateMs, round.End) != round.End;
  // This operator doesn't short-circuit, so the points are adjusted even if the end has changed
  // too.
  isChanged |= KeepPlace(entity, *config);
  if (isChanged) SaveManager::SaveRewardMechanicEntity();
  const bool hasBegun = now >= double(round.Start) && PlayedGame().UserEntity->Level >= config->UnlockLevel;
  if (!entity.Active && hasBegun) entity.SetActive(type);
  // The pointer shares ownership of the whole reward record while it points at one fever within
  // it, so the entity lives as long as the climb.
  return {type, config, {records, &entity}, round};
}

// The start is checked because Now may return a round that is still to come.
bool FeverClimb::IsRunning() const { return Entity->Active && !IsOver() && Game::CurrentTime() >= double(Round.Start); }

bool FeverClimb::IsOver() const {
  return Entity->CurrentStartDateMs != Round.Start || Game::CurrentTime() > double(Round.End);
}

std::optional<FeverClimb::Goal> FeverClimb::CurrentGoal() const {
  std::optional<Goal> goal;
  std::int64_t before = 0;
  // Relies on rising steps. With 10, 20 and 30 points asked for, 35 collected and the player on
  // step 3, the progress goes 35, 25, 5 as each goal replaces the one before.
  for (const FeverCheckpoint& checkpoint : Config->Checkpoints) {
    if (checkpoint.Step > Entity->CurrentFeverStep) break;
    goal = Goal{checkpoint, std::int32_t(std::max<std::int64_t>(0, Entity->CollectedPoints - before))};
    before += checkpoint.RequiredPoints;
  }
  return goal;
}

FeverClimb::Goal FeverClimb::GoalAt(std::int64_t points) const {
  // With the same table, 35 points pay 10 and 20 and leave 5 on the third step. The last
  // checkpoint is never passed, so surplus points stay in its progress.
  auto next = Config->Checkpoints.begin();
  for (; next + 1 != Config->Checkpoints.end() && next->RequiredPoints <= points; ++next)
    points -= next->RequiredPoints;
  return {*next, std::int32_t(std::max<std::int64_t>(0, points))};
}

bool FeverClimb::IsAllClaimed() const {
  return Entity->SavedFeverCheckPoints.empty() &&
         std::ranges::all_of(Config->Checkpoints, [&](const FeverCheckpoint& one) { return IsClaimed(one.Step); });
}

/// The token at home shows them. A doubler that they win is none that has doubled them.
static void NoteForToken(std::int32_t points) {
  const Game& game = PlayedGame();
  const auto* doubler = game.TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::FeverX2);
  game.RewardMechanicController->SavedGameplayScore = points;
  game.RewardMechanicController->FeverX2NotActive = !doubler || !doubler->Active;
}

void FeverClimb::Collect(std::int32_t points) const {
  // The round may have changed since this climb was taken, so Now brings the record up to date
  // before points are added.
  if (!Now(Type, Config).IsRunning() || !IsAllowed(Type) || points <= 0 || Config->Checkpoints.empty()) return;
  NoteForToken(points);
  Entity->CollectedPoints = ChangedAmount(Entity->CollectedPoints, points);
  // A table that was shortened since takes no step back.
  Entity->CurrentFeverStep = std::max(Entity->CurrentFeverStep, GoalAt(Entity->CollectedPoints).Checkpoint.Step);
  // Follows the raised step, or KeepPlace would take the difference for a changed table and add it
  // to the total.
  Entity->PassedPoints = PointsBelow(Entity->CurrentFeverStep, *Config);
  std::int64_t needed = 0;
  // One win may reach several: from 5 to 35 points, the running totals 10 and 30 are covered and
  // 60 is not, so steps 1 and 2 are paid. Claimed steps are skipped but still count in the total.
  for (const FeverCheckpoint& checkpoint : Config->Checkpoints) {
    needed += checkpoint.RequiredPoints;
    if (needed > Entity->CollectedPoints) break;
    if (IsClaimed(checkpoint.Step)) continue;
    Entity->SavedFeverCheckPoints.push_back(checkpoint.Step);
    Entity->ClaimCheckpoint(checkpoint.Step);
    GrantPrizes(PrizesOf(checkpoint), Type == FeverType::Balloon ? "fever_balloon" : "fever_bubble", Arrival::Later);
  }
  SaveManager::SaveRewardMechanicEntity();
}

// The player's record.

static void SetActive(FeverEntity& fever, FeverType type, bool isActive) {
  if (!IsAllowed(type)) return;
  fever.Active = isActive;
  SaveManager::SaveRewardMechanicEntity();
}

void FeverEntity::SetActive(FeverType type) { quillon::SetActive(*this, type, true); }
void FeverEntity::SetInactive(FeverType type) { quillon::SetActive(*this, type, false); }

void FeverEntity::StartNewClimb(std::int64_t currentStartDateMs, FeverType type) {
  if (!IsAllowed(type)) return;
  const Game& game = PlayedGame();
  // Checkpoints that were paid but not shown outlive the round, whichever way ChangeRound answers.
  std::vector<std::int32_t> toBeShown = SavedFeverCheckPoints;
  if (!ChangeRound(*this, currentStartDateMs)) {
    Active = Game::CurrentTime() >= double(currentStartDateMs) && game.UserEntity->Level >= DesignOf(type).UnlockLevel;
    WaitingWin = false;
    // PassedPoints has to go back too, or KeepPlace would shift the new total by what the old
    // round had passed.
    CollectedPoints = PassedPoints = 0;
    CurrentFeverStep = 1;
    ClaimedCheckpoints.clear();
  }
  SavedFeverCheckPoints = std::move(toBeShown);
  // Both kinds of fever share one doubler, so a new round of either resets it.
  if (auto* doublePoints = game.TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::FeverX2))
    doublePoints->Reset();
  SaveManager::SaveRewardMechanicEntity();
  SaveManager::SaveTimedBoosterEntity();
  EventBus<MetaEvents::CheckLadderNotification>::Raise({});
}

}  // namespace quillon
