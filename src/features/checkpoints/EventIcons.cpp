#include "features/checkpoints/EventIcons.h"

#include <utility>

#include "app/GameController.h"
#include "framework/utils/RecurringWindow.h"

namespace quillon {

void ClimbIconOuter::OnCreated() {
  BaseHomeIconOuter::OnCreated();
  BaseHomeIconOuter::Disable();
}

void ClimbIconOuter::MoveOnToNextWindow(std::int64_t& startMs, std::int64_t durationSeconds,
                                        std::int64_t intervalSeconds) {
  const RecurringWindow windows{startMs, durationSeconds * 1000, intervalSeconds * 1000};
  const std::int64_t next = windows.StartAt(GameController::CurrentTime(), RecurringWindow::End::Inside);
  const bool movesOn = std::exchange(startMs, next) != next;
  if (IsDisabled() || (ending_.TimeOut && !movesOn)) return;
  CheckClaims();
  StartClimbIfNew();
  ending_.TimeOut = true;
  Disable();
}

}  // namespace quillon
