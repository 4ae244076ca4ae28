#include "features/checkpoints/EventIcons.h"

#include <utility>

#include "app/GameController.h"
#include "engine/scene/Instantiate.h"
#include "features/checkpoints/Motions.h"
#include "framework/utils/RecurringWindow.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void TokenIconInner::OnCreated() {
  BaseHomeIconInner::OnCreated();
  tokenDefaultPosition_ = Token->Place().AnchoredPosition();
}

Task<> TokenIconInner::AnimateToken() {
  Token->Place().SetAnchoredPosition(tokenDefaultPosition_);
  Token->Place().SetLocalScale(0);
  Token->Tint.a = 1;
  co_await MotionOf(AnimationLoopLabel::TokenLoop).StartAnim(Token->Owner(), {}, Token, Place().Position());
  if (IsObjectDestroyed()) co_return;
  LandToken(Owner());
  Instantiate(*TokenParticle, &Owner());
  Token->Tint.a = 0;
}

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
