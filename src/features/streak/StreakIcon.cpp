#include "features/streak/StreakIcon.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "features/FeatureContent.h"
#include "features/FeatureHandler.h"
#include "features/streak/StreakPopup.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "framework/widgets/MorvelButton.h"
#include "home/MetaScene.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

static RewardMechanicController& CarriedHome() { return *PlayedGame().RewardMechanicController; }

static FeatureGenericPopupBase& StreakTemplate(const FeatureHandler& handler, FeaturePopupTypeEnum kind) {
  return *handler.FeatureRuntimeData.GetContent()->PopupTemplates.At(kind);
}

// The inner part.

void StreakIconInner::Initialize(BaseHomeIconOuter& outer) {
  BaseHomeIconInner::Initialize(outer);
  shownRound_ = handler_->FeatureRuntimeData.SavedStartSeconds();
  LookAtLevel();
  SetCountdown();
  const std::int32_t flying = handler_->FeatureRuntimeData.WaitingPoints;
  CarriedHome().SavedLastShownStreakStep = CarriedHome().StreakPoints() - flying;
  SetProgressText(CarriedHome().SavedLastShownStreakStep);
  if (flying == 0) handler_->SetAllEarnedRewardsClaimed();
}

bool StreakIconInner::IsRoundChanged() const {
  const FeatureRuntimeData& streak = handler_->FeatureRuntimeData;
  return streak.SavedStartSeconds() != shownRound_ && streak.WaitingPoints == 0;
}

void StreakIconInner::CheckUnlock() {
  if (canOpenFeaturePopup_) return;
  LookAtLevel();
  InsetTooltipToQueue();
}

void StreakIconInner::LookAtLevel() {
  const FeatureRuntimeData& streak = handler_->FeatureRuntimeData;
  const std::int32_t unlockLevel = streak.UnlockLevel();
  // A player who has begun a round plays it to the end, also if later ones ask for a higher level.
  canOpenFeaturePopup_ = streak.IsActiveOrStarted() || PlayedGame().UserEntity->Level >= unlockLevel;
  OuterParent->BlockTooltip = !canOpenFeaturePopup_;
  CountdownText->WordSpacing = canOpenFeaturePopup_ ? 0 : -12;
  if (canOpenFeaturePopup_) return;
  CountdownText->SetContent(Localizer::GetLocalizedString("key_string_icon_eligibility", std::to_string(unlockLevel)));
}

void StreakIconInner::SetCountdown() {
  if (!canOpenFeaturePopup_) return;
  const std::int64_t left = handler_->GetSecondsBeforeEnd();
  Owner().Get<MorvelButton>()->SetClickableStatus(left > 0);
  CountdownText->SetContent(left > 0 ? CountdownWords(left) : Localizer::GetLocalizedString("key_finished_upper"));
}

void StreakIconInner::OnEvent(MetaEvents::UpdateStreakIcon) { SetProgressText(CarriedHome().StreakPoints()); }

void StreakIconInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups || !handler_) return;
  if (!canOpenFeaturePopup_) {
    return popups->ShowStreakEligibilityPopup(StreakTemplate(*handler_, FeaturePopupTypeEnum::LevelTeaser),
                                              /*isUserClick=*/true);
  }
  // The opener saves the record.
  const bool wasShown = std::exchange(PlayedGame().RewardMechanicEntity->StreakShown, true);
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
  round_ = handler->FeatureRuntimeData.SavedStartSeconds();
  Inner().SetHandler(handler);
  Inner().Initialize(*this);
  EventBus<MetaEvents::IconInitialized>::Raise({.ID = FeatureID::Streak});  // a round that is over waits for it
  if (handler->FeatureRuntimeData.AllRewardsClaimed()) handler->FeatureRuntimeData.FinishEarly();
  IsActive() ? Enable() : Disable();
  // Where the servers are slow, the first win is there before the icon.
  if (*MetaScene::CurrentState == MetaState::Intro) OfferEarnedChest();
}

bool StreakIconOuter::IsActive() const {
  if (!handler_) return false;
  const FeatureRuntimeData& streak = handler_->FeatureRuntimeData;
  return (streak.IsActiveOrStarted() && !streak.IsFinishProcessed()) || streak.State == FeatureState::EligibleTeaser;
}

void StreakIconOuter::OnEvent(CommonEvents::UpdateTickSecond) {
  if (!handler_) return;
  const FeatureRuntimeData& streak = handler_->FeatureRuntimeData;
  const bool isRoundLeft = std::exchange(round_, streak.SavedStartSeconds()) != streak.SavedStartSeconds();
  if (isRoundLeft || streak.State == FeatureState::Finished) SettleRound();
  if (!hadTurn_) return;
  if (!IsActive()) {
    if (!IsDisabled()) Disable();
  } else if (IsDisabled() || Inner().IsRoundChanged()) {
    Enable();
    Inner().Initialize(*this);
  } else {
    Inner().SetCountdown();
  }
}

/// A round can end in the middle of a level, or on the way home, and a clock that is set can leave it there. Nothing of
/// it is carried into another.
void StreakIconOuter::SettleRound() {
  RewardMechanicController& carried = CarriedHome();
  carried.SavedStreakAmount = carried.SavedLastShownStreakStep = 0;
  handler_->ResetWaitingPoints();
  if (!PopupManager::Instance()->FindPopup<StreakPopup>()) handler_->SetAllEarnedRewardsClaimed();
}

void StreakIconOuter::OnEvent(MetaEvents::MetaPageEnabled) {
  if (!handler_) return;
  Inner().CheckUnlock();
  Inner().SetCountdown();
  // A level that was left before its first tap has cost nothing.
  if (CarriedHome().LevelLost()) Inner().SetProgressText(CarriedHome().StreakPoints());
  OfferEarnedChest();
}

void StreakIconOuter::OfferEarnedChest() {
  const FeatureRuntimeData& streak = handler_->FeatureRuntimeData;
  if (streak.AreEarnedRewardsClaimed()) return;
  *AutoPopupManager::HoldRewardPopup = streak.WaitingPoints > 0;
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) {
    popups->AddStreakRewardPopup(StreakTemplate(*handler_, FeaturePopupTypeEnum::Main), handler_);
  }
}

Task<IconInitResponse> StreakIconOuter::InitAction(IconTurn) {
  // Whichever way the turn ends, no flame is left for the rewards to wait for.
  Guard hold([] { *AutoPopupManager::HoldRewardPopup = false; });
  hadTurn_ = true;
  if (!IsActive()) {
    Disable();
  } else if (IsDisabled()) {
    Enable();
    if (handler_->FeatureRuntimeData.WaitingPoints == 0) Inner().Initialize(*this);  // a round may have come back
  }
  InitActionInvoked = true;
  if (!IsActive() || handler_->FeatureRuntimeData.WaitingPoints == 0) co_return IconInitResponse::Continue;

  InputBlock block;
  co_await Inner().AnimateToken();
  handler_->ResetWaitingPoints();
  if (!IsObjectDestroyed()) Inner().SetProgressText(CarriedHome().StreakPoints());
  AutoPopupManager& queue = *PlayedGame().AutoPopupManager;
  queue.IsRewardPopupWaiting() ? block.HandOver() : block.Release();
  // Usually the level chest's icon has asked for the rewards by now, but there may be no such chest.
  if (!queue.IsRewardPopupComing()) queue.IsNextRewardPopupOpened(/*delayed=*/false, /*rewardCallback=*/false);
  co_return IconInitResponse::ContinueTokenAnimated;
}

}  // namespace quillon
