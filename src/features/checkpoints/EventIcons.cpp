#include "features/checkpoints/EventIcons.h"

#include <utility>

#include "app/GameController.h"

namespace quillon {

void ClimbIconOuter::OnCreated() {
  BaseHomeIconOuter::OnCreated();
  Disable();
}

void ClimbIconOuter::FollowRounds(std::int64_t& startMs, const RecurringWindow& rounds, bool isAllowed) {
  const double now = GameController::CurrentTime();
  if (now > double(startMs + rounds.Duration)) {
    if (IsRunning()) {
      CheckClaims();
      ending_.TimeOut = true;
    }
    startMs = rounds.StartAt(now, RecurringWindow::End::Inside);
  }
  StartClimbIfNew();
  const bool runs = isAllowed && now >= double(startMs) && now <= double(startMs + rounds.Duration);
  if (runs) JoinClimb();
  Show({HasRewardsLeft()  ? Stage::RewardsLeft
        : runs            ? Stage::Running
        : ending_.TimeOut ? Stage::Ended
                          : Stage::Hidden,
        startMs});
}

void ClimbIconOuter::Show(Shown shown) {
  if (std::exchange(shown_, shown) == shown || shown.What == Stage::Ended) return;
  ending_ = {};
  if (shown.What == Stage::Hidden) return Disable();
  ShowClimb();
  Enable();
  CheckClaims();
}

void ClimbIconOuter::ShowAnew() {
  shown_ = {};
  ending_ = {};
}

}  // namespace quillon
