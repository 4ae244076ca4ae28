/*
 * Turns the round and the player's part in it into a stage, and redraws the icon only when either
 * changes.
 */
#include "features/checkpoints/EventIcons.h"

#include <utility>

namespace quillon {

void ClimbIconOuter::OnCreated() {
  BaseHomeIconOuter::OnCreated();
  Disable();
}

void ClimbIconOuter::FollowRounds(std::int64_t startMs, bool runs) {
  if (IsRunning() && startMs > shown_.StartMs) ending_.TimeOut = true;
  Show({HasRewardsLeft()  ? Stage::RewardsLeft
        : runs            ? Stage::Running
        : ending_.TimeOut ? Stage::Ended
                          : Stage::Hidden,
        startMs});
}

void ClimbIconOuter::Show(Shown shown) {
  // Ended returns early, so the last picture and `ending_` stay.
  if (std::exchange(shown_, shown) == shown || shown.What == Stage::Ended) return;
  ending_ = {};
  if (shown.What == Stage::Hidden) return Disable();
  ShowClimb();
  Enable();
  CheckClaims();
}

void ClimbIconOuter::ShowAnew() {
  // FollowRounds never passes Unknown, so its next call can't be taken for a repeat.
  shown_ = {};
  ending_ = {};
}

}  // namespace quillon
