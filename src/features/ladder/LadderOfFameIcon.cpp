#include "features/ladder/LadderOfFameIcon.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/GameController.h"
#include "app/Localizer.h"
#include "config/UtilsVesk.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/animation/Animated.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Canvas.h"
#include "framework/core/InputBlock.h"
#include "framework/widgets/MorvelButton.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "home/episodes/MetaData.h"
#include "popups/MetaPopupManager.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

static bool WasLevelJustWon() {
  const RewardMechanicController& lastLevel = *GameController::Instance()->RewardMechanicController;
  return lastLevel.LevelWon();
}

// The inner part.

void LadderOfFameIconInner::Initialize(const LadderClimb& climb) {
  climb_ = climb;
  ending_.ClaimedAll = unclaimedRewards_ = false;
  SetRing(std::max(0, climb_.Entity->CurrentLadderStep - (WasLevelJustWon() ? 1 : 0)));
}

void LadderOfFameIconInner::SetRing(std::int32_t step) {
  constexpr Color blue{36 / 255.f, 81 / 255.f, 207 / 255.f, 1}, green{80 / 255.f, 241 / 255.f, 47 / 255.f, 1};
  ProgressBar->Initialize(100, climb_.StretchOf(step).PercentAt(step), blue, blue, green);
}

void LadderOfFameIconInner::SetClaimText() {
  unclaimedRewards_ = true;
  CountdownText->SetContent(Localizer::GetLocalizedString("key_claim_upper"));
  Owner().Get<MorvelButton>()->SetClickableStatus(true);
}

void LadderOfFameIconInner::SetCountdown(std::int64_t seconds, ClimbEnding ending) {
  if (IsOver()) return;
  unclaimedRewards_ = false;
  ending_ = ending;
  Owner().Get<MorvelButton>()->SetClickableStatus(!IsOver());
  if (!IsOver() && !claimable_) return CountdownText->SetContent(CountdownWords(seconds));
  CountdownText->SetContent(Localizer::GetLocalizedString(IsOver() ? ending.TextKey() : "key_claim_upper"));
}

void LadderOfFameIconInner::SetClaimable(bool claimable) {
  claimable_ = claimable;
  IconImage->Sprite = claimable ? ClaimSprite : DefaultSprite;
}

void LadderOfFameIconInner::FillProgressBar() {
  const std::int32_t step = climb_.Entity->CurrentLadderStep;
  const LadderClimb::Stretch stretch = climb_.StretchOf(step);
  if (step == 0 || step != stretch.From) {
    EventBus<MetaEvents::CheckLadderNotification>::Raise({});
    return ProgressBar->SetValue(stretch.PercentAt(step), FillMode::Animated);
  }
  ProgressBar->SetMaxValue(FillMode::Animated, [this, step](bool) {
    EventBus<MetaEvents::CheckLadderNotification>::Raise({});
    Instantiate(*Particle, &Owner());
    SetRing(step);
  });
}

void LadderOfFameIconInner::ClickActionIcon() {
  if (!IsOver()) MetaPopupManager::ShowLadderOfFamePopup(climb_, unclaimedRewards_);
}

// The outer part.

void LadderOfFameIconOuter::OnCreated() {
  ClimbIconOuter::OnCreated();
  // Its page may be loaded after home has its data.
  const GameController* game = GameController::Instance();
  if (game && game->MetaData) FindWindow();
}

bool LadderOfFameIconOuter::IsUnlocked() const {
  const UserEntity& user = *GameController::Instance()->UserEntity;
  return user.Level >= climb_.Data->UnlockLevel;
}

bool LadderOfFameIconOuter::StartClimbIfNew() {
  if (climb_.StartMs <= climb_.Entity->CurrentStartDateMs) return false;
  climb_.Entity->StartNewClimb(climb_.StartMs, LadderOfFameEntity::WaitingClaims::Kept);
  return true;
}

void LadderOfFameIconOuter::FindWindow() {
  const GameController* game = GameController::Instance();
  if (!game || !game->UserEntity || !game->RewardMechanicEntity) return;
  climb_ = LadderClimb::Now();
  if (!IsUnlocked()) return Disable();
  climb_.StartMs = std::max(climb_.StartMs, climb_.Entity->CurrentStartDateMs);
  StartClimbIfNew();
  if (GameController::CurrentTime() < double(climb_.StartMs)) return Disable();

  if (climb_.IsAllClaimed()) {
    climb_.StartMs += (climb_.Data->DurationSeconds + climb_.Data->IntervalSeconds) * 1000;
    climb_.Entity->StartNewClimb(climb_.StartMs, LadderOfFameEntity::WaitingClaims::Dropped);
    return Disable();
  }
  Inner().Initialize(climb_);
  Enable();
}

void LadderOfFameIconOuter::OnStep() {
  if (!UtilsVesk::IsLadderActive() || !climb_.Data || unclaimedRewards_ || climb_.StartMs == 0) return;
  const bool hasBegun = GameController::CurrentTime() >= double(climb_.StartMs);
  if (climb_.IsOver())
    return MoveOnToNextWindow(climb_.StartMs, climb_.Data->DurationSeconds, climb_.Data->IntervalSeconds);
  if (!IsDisabled() && !ending_ && !hasBegun) return Disable();

  const bool opens = IsDisabled() && hasBegun && IsUnlocked();
  if (opens) ending_.ClaimedAll = false;  // that was of the climb before
  if (StartClimbIfNew() || opens) Inner().Initialize(climb_);
  if (opens) Enable();
  Inner().SetCountdown(SecondsLeft(climb_.StartMs, climb_.Data->DurationSeconds), ending_);
}

void LadderOfFameIconOuter::Enable() {
  if (!UtilsVesk::IsLadderActive()) return Disable();
  BaseHomeIconOuter::Enable();
  if (!unclaimedRewards_ && !ending_ && climb_.Entity) climb_.Entity->SetActive();
  CheckNotification();
}

void LadderOfFameIconOuter::Disable() {
  if (!UtilsVesk::IsLadderActive() || !climb_.Entity) return BaseHomeIconOuter::Disable();
  if (!climb_.Entity->UnclaimedCheckpoints.empty()) {
    Inner().Initialize(climb_);
    unclaimedRewards_ = true;
    Inner().SetClaimText();
  } else if (ending_) {
    Inner().SetCountdown(0, ending_);
  } else {
    return BaseHomeIconOuter::Disable();
  }
  Enable();
}

void LadderOfFameIconOuter::CheckNotification() {
  if (!climb_.Data || IsDisabled()) return NotificationBadge->StopNotification();
  std::size_t count = climb_.Entity->UnclaimedCheckpoints.size();
  if (!unclaimedRewards_) {
    const std::vector<std::int32_t> steps = climb_.ClaimableSteps();
    // The step that was just won is the popup's to show.
    const bool isNews = WasLevelJustWon() && steps == std::vector{climb_.Entity->CurrentLadderStep};
    count = isNews ? 0 : steps.size();
  }
  Inner().SetClaimable(count > 0);
  count > 0 ? NotificationBadge->StartNotification(std::to_string(count)) : NotificationBadge->StopNotification();
}

void LadderOfFameIconOuter::CheckClaims() {
  CheckNotification();
  if (ending_.ClaimedAll || !climb_.Data) return;
  const LadderOfFameEntity& entity = *climb_.Entity;
  const bool isPast = unclaimedRewards_ || (!entity.Active && entity.PreviousCurrentStep > 0);
  ending_.ClaimedAll = isPast ? entity.UnclaimedCheckpoints.empty() : climb_.IsAllClaimed();
}

void LadderOfFameIconOuter::AfterRewardScreen() {
  CheckClaims();
  if (!unclaimedRewards_ || !climb_.Entity->UnclaimedCheckpoints.empty()) return;
  // Those were of an old climb: the icon goes, and is free for the next.
  unclaimedRewards_ = ending_.ClaimedAll = false;
  Disable();
}

Task<> LadderOfFameIconOuter::ShowWin() {
  if (IsDisabled() || unclaimedRewards_ || ending_) co_return;
  InputBlock block;
  Inner().Initialize(climb_);
  co_await Inner().AnimateToken();
  if (!IsObjectDestroyed()) Inner().FillProgressBar();
  block.Release();
}

Task<> LadderOfFameIconOuter::SendCheckBoosterUnlocksEventDelayed(bool otherTokensAnimated) {
  InputBlock block(InputBlock::Prioritized);
  if (otherTokensAnimated) co_await Seconds(1);
  block.Release();
  EventBus<MetaEvents::CheckBoosterUnlocks>::Raise({});
}

void LadderOfFameIconOuter::OnEvent(CommonEvents::TutorialCompleted e) {
  constexpr std::int32_t iconLesson = 24;
  Canvas* canvas = Owner().Get<Canvas>();
  if (e.Index == iconLesson && canvas) canvas->OverridesSorting = false;
}

}  // namespace quillon
