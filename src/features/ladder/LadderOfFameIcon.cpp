/*
 * Drives the home icon of the ladder: the outer part decides whether a climb is shown and the
 * inner part draws it. FindWindow fetches the climb when home has its data, and OnStep fetches it
 * again, follows the rounds and passes the time left to the inner part. After a win, ShowWin draws
 * the ring one step short, waits for the gem, and then lets the ring catch up. Both parts read the
 * same due-gem flag, so it has to be cleared between those two moves.
 */
#include "features/ladder/LadderOfFameIcon.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/Localizer.h"
#include "config/UtilsVesk.h"
#include "data/Game.h"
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
#include "popups/CombinedPopupManager.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

// Returns a reference so that callers can also clear the flag. It lives on the game's controller
// and therefore outlasts the icon.
static bool& IsGemDue() { return PlayedGame().RewardMechanicController->IsLadderGemDue; }

// The inner part.

void LadderOfFameIconInner::Initialize(const LadderClimb& climb) {
  climb_ = climb;
  ending_ = {};
  unclaimedRewards_ = false;
  // The flag counts as 0 or 1: at step 5 with a gem due the ring is drawn for step 4. The clamp
  // keeps step 0 from going below the ground.
  SetRing(std::max(0, climb_.Entity->CurrentLadderStep - IsGemDue()));
}

// The ring runs from 0 to 100 within one stretch: between checkpoints 2 and 6, step 3 gives 25.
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
  // The first ending stays until Initialize resets it, and the text for leftover rewards is never
  // overwritten by a countdown.
  if (ending_ || unclaimedRewards_) return;
  ending_ = ending;
  Owner().Get<MorvelButton>()->SetClickableStatus(!ending);
  if (!ending && !claimable_) return CountdownText->SetContent(CountdownWords(seconds));
  CountdownText->SetContent(Localizer::GetLocalizedString(ending ? ending.TextKey() : "key_claim_upper"));
}

void LadderOfFameIconInner::SetClaimable(bool claimable) {
  claimable_ = claimable;
  IconImage->Sprite = claimable ? ClaimSprite : DefaultSprite;
}

void LadderOfFameIconInner::FillProgressBar() {
  const std::int32_t step = climb_.Entity->CurrentLadderStep;
  const LadderClimb::Stretch stretch = climb_.StretchOf(step);
  // A step equal to From has just reached a checkpoint, so its new stretch would read 0 percent.
  // The ring is therefore filled to its maximum first and redrawn for the new stretch afterwards.
  // Step 0 is also a From, but no stretch was closed there.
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
  if (!ending_) CombinedPopupManager::ShowLadderOfFamePopup(climb_, unclaimedRewards_);
}

// The outer part.

void LadderOfFameIconOuter::OnCreated() {
  ClimbIconOuter::OnCreated();
  // Its page may be loaded after home has its data.
  if (PlayedGame().MetaData) FindWindow();
}

void LadderOfFameIconOuter::FindWindow() {
  if (!UtilsVesk::IsLadderActive()) return;
  climb_ = LadderClimb::Now();
  // Only here can isDone_ become true; OnStep can merely clear it. A ladder finished while the
  // icon is on screen is thus not hidden by this flag until FindWindow runs again.
  isDone_ = climb_.IsAllClaimed();
  ShowAnew();
  OnStep();
}

void LadderOfFameIconOuter::OnStep() {
  if (!UtilsVesk::IsLadderActive() || !climb_.Data) return;
  climb_ = LadderClimb::Now();
  isDone_ = isDone_ && climb_.IsAllClaimed();
  FollowRounds(climb_.Round.Start, climb_.IsRunning() && !isDone_);
  Inner().SetCountdown(SecondsLeft(climb_.Round.End), ending_);
}

void LadderOfFameIconOuter::ShowClimb() {
  Inner().Initialize(climb_);
  if (HasRewardsLeft()) Inner().SetClaimText();
}

void LadderOfFameIconOuter::CheckNotification() {
  if (!climb_.Data || IsDisabled()) return NotificationBadge->StopNotification();
  std::size_t count = climb_.Entity->UnclaimedCheckpoints.size();
  if (count == 0 && IsRunning()) {
    const std::vector<std::int32_t> steps = climb_.ClaimableSteps();
    // Its gem is to land first.
    const bool isNews = IsGemDue() && steps == std::vector{climb_.Entity->CurrentLadderStep};
    count = isNews ? 0 : steps.size();
  }
  Inner().SetClaimable(count > 0);
  count > 0 ? NotificationBadge->StartNotification(std::to_string(count)) : NotificationBadge->StopNotification();
}

void LadderOfFameIconOuter::CheckClaims() {
  CheckNotification();
  if (IsRunning() && !ending_) ending_.ClaimedAll = climb_.IsAllClaimed();
}

Task<> LadderOfFameIconOuter::ShowWin() {
  // A win that can't be shown still clears the flag, or the ring would stay a step behind.
  if (!IsRunning() || ending_ || !IsGemDue()) {
    IsGemDue() = false;
    co_return;
  }
  InputBlock block;
  Inner().Initialize(climb_);
  co_await Inner().AnimateToken();
  // Cleared after the flight, because Initialize needed it set, and before the ring fills, so that
  // a notification check then counts the new checkpoint. The icon may be gone by now, hence the
  // test before the inner part is touched.
  IsGemDue() = false;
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
