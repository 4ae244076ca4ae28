#include "features/streak/StreakIcon.h"

#include "app/GameController.h"
#include "app/Localizer.h"
#include "data/assets/AnimationData.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Instantiate.h"
#include "features/FeatureContent.h"
#include "features/FeatureHandler.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/UtilsDate.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/AutoPopupManager.h"
#include "popups/MetaPopupManager.h"
#include "rewards/AnimationHelper.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

static RewardMechanicController& CarriedHome() { return *GameController::Instance()->RewardMechanicController; }

static FeatureGenericPopupBase& StreakTemplate(const FeatureHandler& handler, FeaturePopupTypeEnum kind) {
  return *handler.FeatureRuntimeData.GetContent()->PopupTemplates.At(kind);
}

// The inner part.

void StreakIconInner::OnCreated() {
  BaseHomeIconInner::OnCreated();
  tokenDefaultPosition_ = Token->Place().AnchoredPosition();
}

void StreakIconInner::Initialize(BaseHomeIconOuter& outer) {
  BaseHomeIconInner::Initialize(outer);
  LookAtLevel();
  SetCountdown();
  CarriedHome().SavedLastShownStreakStep = CarriedHome().StreakPoints();
  SetProgressText(CarriedHome().StreakPoints());
  handler_->SetAllEarnedRewardsClaimed();
}

void StreakIconInner::CheckUnlock() {
  if (!canOpenFeaturePopup_) LookAtLevel();
}

void StreakIconInner::LookAtLevel() {
  const std::int32_t unlockLevel = handler_->FeatureRuntimeData.UnlockLevel();
  canOpenFeaturePopup_ = GameController::Instance()->UserEntity->Level >= unlockLevel;
  OuterParent->BlockTooltip = !canOpenFeaturePopup_;
  CountdownText->WordSpacing = canOpenFeaturePopup_ ? 0 : -12;
  if (canOpenFeaturePopup_) return;
  CountdownText->SetContent(Localizer::GetLocalizedString("key_string_icon_eligibility", std::to_string(unlockLevel)));
}

void StreakIconInner::SetCountdown() {
  if (!canOpenFeaturePopup_) return;
  const std::int64_t left = handler_->GetSecondsBeforeEnd();
  Owner().Get<MorvelButton>()->SetClickableStatus(left > 0);
  if (left <= 0) {
    CountdownText->SetContent(Localizer::GetLocalizedString("key_finished_upper"));
  } else if (left > UtilsDate::OneDayInSeconds) {
    CountdownText->SetContent(AnimationHelper::GetDisplayStringFromSeconds(left, AnimationHelper::Days::Shown));
  } else {
    CountdownText->SetContent(UtilsDate::GetColonTimeText(double(left)));
  }
}

void StreakIconInner::OnEvent(MetaEvents::UpdateStreakIcon) { SetProgressText(CarriedHome().StreakPoints()); }

Task<> StreakIconInner::AnimateToken() {
  Token->Place().SetAnchoredPosition(tokenDefaultPosition_);
  Token->Place().SetLocalScale(0);
  Token->Tint.a = 1;
  co_await Animations()
      .AnimationLoops.At(AnimationLoopLabel::TokenLoop)
      ->StartAnim(Token->Owner(), {}, Token, Place().Position());
  if (IsObjectDestroyed()) co_return;
  PlaySound(Sounds::TokenCollide);
  PlayHaptic(Haptic::TokenCollide);
  AnimationHelper::AnimateTarget(Owner());
  Instantiate(*TokenParticle, &Owner());
  Token->Tint.a = 0;
}

void StreakIconInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  CombinedPopupManager* popups = MetaPopupManager::GetInstance();
  if (!popups || !handler_) return;
  if (!canOpenFeaturePopup_) {
    return popups->ShowStreakEligibilityPopup(StreakTemplate(*handler_, FeaturePopupTypeEnum::LevelTeaser),
                                              /*isUserClick=*/true);
  }
  // The opener saves the record.
  const bool wasShown = std::exchange(GameController::Instance()->RewardMechanicEntity->StreakShown, true);
  popups->ShowStreakPopup(StreakTemplate(*handler_, FeaturePopupTypeEnum::Main), handler_,
                          {.IsUserClick = true, .AutoScroll = !wasShown});
}

// The outer part.

void StreakIconOuter::OnStarted() {
  BaseHomeIconOuter::OnStarted();
  Start().Under(LifeToken());
}

Task<> StreakIconOuter::Start() {
  FeatureHandler* found = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  if (!found) co_return;
  const std::shared_ptr<FeatureHandler> handler = found->shared_from_this();
  co_await Until([handler] { return handler->FeatureRuntimeData.IsInitialized(); });
  handler_ = handler;
  Inner().SetHandler(handler);
  Inner().Initialize(*this);
  if (handler->FeatureRuntimeData.AllRewardsClaimed()) handler->FeatureRuntimeData.FinishEarly();
  IsActive() ? Enable() : Disable();
}

bool StreakIconOuter::IsActive() const {
  if (!handler_) return false;
  const FeatureRuntimeData& streak = handler_->FeatureRuntimeData;
  return (streak.IsActiveOrStarted() && !streak.IsFinishProcessed()) || streak.State == FeatureState::EligibleTeaser;
}

void StreakIconOuter::OnEvent(CommonEvents::UpdateTickSecond) {
  if (!hadTurn_ || !handler_) return;
  if (!IsActive()) {
    if (!IsDisabled()) Disable();
  } else if (IsDisabled()) {
    Enable();
    Inner().Initialize(*this);
  } else {
    Inner().SetCountdown();
  }
}

void StreakIconOuter::OnEvent(MetaEvents::MetaPageEnabled) {
  if (!handler_) return;
  Inner().CheckUnlock();
  Inner().SetCountdown();
  if (CarriedHome().LevelLost()) Inner().SetProgressText(0);
  const FeatureRuntimeData& streak = handler_->FeatureRuntimeData;
  if (streak.AreEarnedRewardsClaimed()) return;
  *AutoPopupManager::HoldRewardPopup = streak.WaitingPoints > 0;
  if (CombinedPopupManager* popups = MetaPopupManager::GetInstance()) {
    popups->AddStreakRewardPopup(StreakTemplate(*handler_, FeaturePopupTypeEnum::Main), handler_);
  }
}

Task<IconInitResponse> StreakIconOuter::InitAction(IconTurn) {
  // Whichever way the turn ends, no flame is left for the rewards to wait for.
  Guard hold([] { *AutoPopupManager::HoldRewardPopup = false; });
  hadTurn_ = true;
  if (!IsActive()) {
    if (handler_) handler_->ResetWaitingPoints();  // the next round has no use for this flame
    Disable();
  } else if (IsDisabled()) {
    Enable();
  }
  InitActionInvoked = true;
  if (!IsActive() || handler_->FeatureRuntimeData.WaitingPoints == 0) co_return IconInitResponse::Continue;

  InputBlock block;
  co_await Inner().AnimateToken();
  handler_->ResetWaitingPoints();
  if (!IsObjectDestroyed()) Inner().SetProgressText(CarriedHome().StreakPoints());
  AutoPopupManager& queue = *GameController::Instance()->AutoPopupManager;
  queue.IsRewardPopupWaiting() ? block.HandOver() : block.Release();
  // Usually the level chest's icon has asked for the rewards by now, but there may be no such chest.
  if (!queue.IsRewardPopupComing()) queue.IsNextRewardPopupOpened(/*delayed=*/false, /*rewardCallback=*/false);
  co_return IconInitResponse::ContinueTokenAnimated;
}

}  // namespace quillon
