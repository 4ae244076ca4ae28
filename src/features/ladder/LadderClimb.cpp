#include "features/ladder/LadderClimb.h"

#include "app/GameController.h"
#include "config/UtilsVesk.h"
#include "data/records/EventRounds.h"
#include "data/records/UserEntity.h"
#include "events/kinds/TriggerPrefix.h"
#include "features/checkpoints/Prize.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

LadderClimb LadderClimb::Now() {
  const GameController& game = PlayedGame();
  const RewardMechanicController& mechanics = *game.RewardMechanicController;
  const auto data = mechanics.LadderOfFameData.Shared();
  const double now = GameController::CurrentTime();
  const std::int64_t zone = Time::Device().ZoneMinutes(std::int64_t(now)) * std::int64_t(60);
  const RecurringWindow rounds{(data->StartTimeStampUnixSeconds - zone) * 1000, data->DurationSeconds * 1000,
                               data->IntervalSeconds * 1000};
  LadderOfFameEntity& entity = game.RewardMechanicEntity->LadderOfFame;
  const std::int64_t start = RoundAt(now, rounds, RecurringWindow::End::Inside, entity);
  if (start != entity.CurrentStartDateMs) entity.StartNewClimb(start);
  if (!entity.Active && now >= double(start) && game.UserEntity->Level >= data->UnlockLevel) entity.SetActive();
  return {data, {game.RewardMechanicEntity, &entity}, start};
}

bool LadderClimb::IsAllClaimed() const {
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
  return Entity->Active && !IsOver() && GameController::CurrentTime() >= double(StartMs);
}

bool LadderClimb::IsOver() const {
  return Entity->CurrentStartDateMs != StartMs ||
         GameController::CurrentTime() > double(StartMs + Data->DurationSeconds * 1000);
}

LadderClimb::Stretch LadderClimb::StretchOf(std::int32_t step) const {
  Stretch stretch;
  for (const LadderOfFameCheckpoint& checkpoint : Data->Checkpoints) {
    stretch = {stretch.To, checkpoint.Step};
    if (checkpoint.Step > step) break;
  }
  return stretch;
}

bool LadderClimb::Claim(const LadderOfFameCheckpoint& checkpoint) const {
  if (!Entity->ClaimCheckpoint(checkpoint.Step)) return false;
  GrantPrizes(PrizesOf(checkpoint), TriggerPrefix::LadderOfFame);
  QueuePrizes(PrizesOf(checkpoint));
  return true;
}

}  // namespace quillon
