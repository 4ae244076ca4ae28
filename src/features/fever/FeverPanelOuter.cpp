/*
 * Drives the home panel of one fever type. Nothing happens until Feed hands over a climb; from
 * then on each step reads the climb anew, follows its round and passes the seconds left to the
 * inner panel. Panels of different types share ActiveFever in the controller: ShowClimb takes the
 * place by setting it, and IsAllowed and OnStep compare against it.
 */
#include "features/fever/FeverPanelOuter.h"

#include <cstdint>
#include <utility>

#include "config/models/events/VeskFeverConfig.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "features/fever/FeverPanelInner.h"
#include "framework/core/InputBlock.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"

namespace quillon {

FeverPanelInner& FeverPanelOuter::Inner() const { return dynamic_cast<FeverPanelInner&>(*InnerParent); }

static bool HasAnalyticsRecord() { return SDKController::Instance() && SDKController::Instance()->AnalyticsEntity; }

void FeverPanelOuter::Feed(FeverClimb climb) {
  climb_ = std::move(climb);
  ShowAnew();
}

// The fever that already holds the place stays allowed even when FeverFeatureActivatable is false;
// another one needs that flag to be true.
bool FeverPanelOuter::IsAllowed() const {
  const RewardMechanicController& mechanics = *PlayedGame().RewardMechanicController;
  return HasAnalyticsRecord() && AnalyticsEntity::FeverABAllows(FeverType) &&
         (mechanics.ActiveFever == FeverType || mechanics.FeverFeatureActivatable);
}

void FeverPanelOuter::OnStep() {
  if (!IsFed() || Inner().IsPresenting()) return;
  // All fevers have the same place. One that is over leaves it to the next.
  const RewardMechanicController& mechanics = *PlayedGame().RewardMechanicController;
  if (ending_.TimeOut && mechanics.ActiveFever != FeverType) ShowAnew();
  // Renewed before the two calls below, so that both work on the same round. The Config is handed
  // back in and so outlasts the renewal.
  climb_ = FeverClimb::Now(FeverType, climb_.Config);
  FollowRounds(climb_.Round.Start, climb_.IsRunning() && IsAllowed());
  Inner().SetCountdown(SecondsLeft(climb_.Round.End), ending_);
}

void FeverPanelOuter::ShowClimb() {
  PlayedGame().RewardMechanicController->ActiveFever = FeverType;
  Inner().Initialize(climb_);
}

void FeverPanelOuter::CheckClaims() {
  // Rewards that are still to be shown hold the ending back. Once an ending is set, it is not
  // judged again.
  if (IsRunning() && !ending_) ending_.ClaimedAll = climb_.IsAllClaimed() && !Inner().HasRewardsToShow();
}

Task<> FeverPanelOuter::ShowWin() {
  RewardMechanicController& home = *PlayedGame().RewardMechanicController;
  if (IsRunning() && !ending_) {
    InputBlock block(InputBlock::Prioritized);
    Inner().Initialize(climb_);
    co_await Inner().AnimateToken().Under(LifeToken());
    // Input is blocked for the animation only and is free again before the bar fills.
    block.Release();
    if (!Inner().IsFeverRewardPopupShown(/*initialLoad=*/false))
      Inner().FillProgressBar(FeverPanelInner::From::LastLevel);
  }
  // Done even when no animation ran, so that an old score is not left behind. The score is shared,
  // so only the fever that holds the place may clear it.
  if (home.ActiveFever == FeverType) home.SavedGameplayScore = 0;
}

void FeverPanelOuter::OnEvent(MetaEvents::ContinueHomeIconInitSequence e) {
  if (!IsFed() || IsDisabled() || !e.AnimatedFeverRewards) return;
  CheckClaims();
  // Also after the last reward, so that the grand prize comes back to its place.
  Inner().FillProgressBar(FeverPanelInner::From::Zero);
}

}  // namespace quillon
