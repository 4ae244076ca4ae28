#include "features/fever/FeverPanelOuter.h"

#include <cstdint>
#include <utility>

#include "app/GameController.h"
#include "config/models/events/VeskFeverConfig.h"
#include "data/assets/AnimationData.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "features/fever/FeverPanelInner.h"
#include "framework/core/InputBlock.h"
#include "rewards/AnimationHelper.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/RewardStage.h"
#include "services/SDKController.h"

namespace quillon {

FeverPanelInner& FeverPanelOuter::Inner() const { return dynamic_cast<FeverPanelInner&>(*InnerParent); }

static bool HasAnalyticsRecord() { return SDKController::Instance() && SDKController::Instance()->AnalyticsEntity; }

void FeverPanelOuter::OnCreated() {
  ClimbIconOuter::OnCreated();
  defaultY_ = InnerParent->Place().AnchoredPosition().y;
}

void FeverPanelOuter::Enable() {
  const RewardMechanicController& mechanics = *GameController::Instance()->RewardMechanicController;
  const bool mayShow = HasAnalyticsRecord() && AnalyticsEntity::FeverABAllows(FeverType) &&
                       (mechanics.ActiveFever == FeverType || mechanics.FeverFeatureActivatable);
  if (!mayShow) return BaseHomeIconOuter::Disable();
  BaseHomeIconOuter::Enable();
  if (!ending_ && climb_.Entity) climb_.Entity->SetActive(FeverType);
}

void FeverPanelOuter::Disable() {
  if (!ending_) return BaseHomeIconOuter::Disable();
  Inner().SetCountdown(0, ending_);
  Enable();
}

void FeverPanelOuter::OnStep() {
  if (!IsFed() || climb_.StartMs == 0) return;
  if (!HasAnalyticsRecord()) {
    if (!IsDisabled()) Disable();
    return;
  }
  const VeskFeverConfig& config = *climb_.Config;
  const double now = GameController::CurrentTime();
  const bool hasBegun = now >= double(climb_.StartMs);
  if (now > double(climb_.StartMs + config.DurationSeconds * 1000)) {
    return MoveOnToNextWindow(climb_.StartMs, config.DurationSeconds, config.IntervalSeconds);
  }
  if (!IsDisabled() && !ending_.TimeOut && !hasBegun) return Disable();

  const UserEntity& user = *GameController::Instance()->UserEntity;
  const bool opens = IsDisabled() && hasBegun && user.Level >= config.UnlockLevel;
  if (StartClimbIfNew() || opens) Inner().Initialize(climb_);
  if (opens) {
    Enable();
    CheckClaims();
  }
  Inner().SetCountdown(SecondsLeft(climb_.StartMs, config.DurationSeconds), ending_);
}

bool FeverPanelOuter::StartClimbIfNew() {
  if (climb_.StartMs <= climb_.Entity->CurrentStartDateMs) return false;
  climb_.Entity->StartNewClimb(climb_.StartMs, FeverType);
  return true;
}

void FeverPanelOuter::CheckClaims() {
  if (!IsFed()) return Disable();
  if (climb_.Entity->Active && !ending_.ClaimedAll) ending_.ClaimedAll = climb_.IsAllClaimed();
}

Task<> FeverPanelOuter::ShowWin() {
  if (IsDisabled() || ending_) co_return;
  InputBlock block(InputBlock::Prioritized);
  Inner().Initialize(climb_);
  co_await Inner().AnimateToken().Under(LifeToken());
  block.Release();
  if (!Inner().IsFeverRewardPopupShown(/*initialLoad=*/false))
    Inner().FillProgressBar(FeverPanelInner::From::LastLevel);
}

void FeverPanelOuter::OnEvent(MetaEvents::ContinueHomeIconInitSequence e) {
  if (!IsFed() || IsDisabled() || !e.AnimatedFeverRewards) return;
  CheckClaims();
  // Also after the last reward, so that the grand prize comes back to its place.
  Inner().FillProgressBar(FeverPanelInner::From::Zero);
}

void FeverPanelOuter::OnEvent(MetaEvents::SetUIElementTransition e) {
  if (IsDisabled() || std::exchange(hidden_, e.Hide) == e.Hide) return;
  const AnimationData& motions = Animations();
  AnimationHelper::SetUIElementTransitionOnY(InnerParent->Owner(),
                                             {.Hide = e.Hide,
                                              .Duration = e.Instant ? 0 : motions.MetaUIElementTransitionDuration,
                                              .Delay = e.Delay,
                                              .Default = defaultY_,
                                              .Multiplier = 1.5f,
                                              .Ease = Ease::InQuad});
}

}  // namespace quillon
