#include "features/ladder/LadderClimb.h"

#include "app/GameController.h"
#include "events/kinds/TriggerPrefix.h"
#include "features/checkpoints/Prize.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

LadderClimb LadderClimb::Now() {
  const GameController& game = *GameController::Instance();
  const RewardMechanicController& mechanics = *game.RewardMechanicController;
  const auto data = mechanics.LadderOfFameData.Shared();
  const double now = GameController::CurrentTime();
  const std::int64_t zone = Time::Device().ZoneMinutes(std::int64_t(now)) * std::int64_t(60);
  LadderClimb climb{data,
                    {game.RewardMechanicEntity, &game.RewardMechanicEntity->LadderOfFame},
                    (data->StartTimeStampUnixSeconds - zone) * 1000};
  climb.StartMs = climb.Rounds().StartAt(now, RecurringWindow::End::Inside);
  return climb;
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

bool LadderClimb::IsOver() const { return GameController::CurrentTime() > double(StartMs + Rounds().Duration); }

LadderClimb::Stretch LadderClimb::StretchOf(std::int32_t step) const {
  Stretch stretch;
  for (const LadderOfFameCheckpoint& checkpoint : Data->Checkpoints) {
    stretch = {stretch.To, checkpoint.Step};
    if (checkpoint.Step > step) break;
  }
  return stretch;
}

void LadderClimb::Claim(const LadderOfFameCheckpoint& checkpoint) const {
  Entity->ClaimCheckpoint(checkpoint.Step);
  GrantPrizes(PrizesOf(checkpoint), TriggerPrefix::LadderOfFame);
  QueuePrizes(PrizesOf(checkpoint));
}

}  // namespace quillon
