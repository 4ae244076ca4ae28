/*
 * Runs the weekly side of the leaderboard popup from the shared account record. Initialize must
 * come first, as it stores that record and decides whether the weekly competitions are open. From
 * then on the second ticks refresh the time and the countdown, while ChangeUI picks what the
 * single button says and does. A claim leads either to the podium's chest or straight on to
 * joining the next group.
 */
#include "competitions/leaderboard/WeeklyLeaderboardController.h"

#include "app/Localizer.h"
#include "competitions/leaderboard/LeaderboardController.h"
#include "config/UtilsVesk.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/InputBlock.h"
#include "rewards/Countdown.h"
#include "rewards/flights/ChestBurst.h"

namespace quillon {

void WeeklyLeaderboardController::Initialize(std::shared_ptr<LeaderboardEntity> account) {
  leaderboardEntity_ = std::move(account);
  currentTime_ = LeaderboardServerTime();
  CheckOpening();
  SetClockArea();
}

// The clock.

void WeeklyLeaderboardController::OnEvent(CommonEvents::UpdateTickSecond) {
  // Ticks can arrive before Initialize has stored a record.
  if (!leaderboardEntity_) return;
  currentTime_ = LeaderboardServerTime();
  if (!isWeeklyActive_) CheckOpening();
  if (leaderboardEntity_->IsWeek(WeekState::Active) && HasGroup() && isWeeklyActive_) SetCountdown();
}

void WeeklyLeaderboardController::CheckOpening() {
  const std::int64_t opening = UtilsVesk::LeaderboardWeeklyStartTime();
  const bool canOpen = !UtilsVesk::LeaderboardWeeklyDisabled() && opening != 0 && currentTime_;
  // Once open, it stays open even if the time falls behind the opening again. The time is read
  // only after canOpen has made sure that there is one.
  isWeeklyActive_ = canOpen && (isWeeklyActive_ || *currentTime_ >= opening);
}

void WeeklyLeaderboardController::SetClockArea() const {
  const bool isShown = HasGroup() && isWeeklyActive_;
  ClockArea->SetActive(isShown);
  if (!isShown) return;
  SetCountdown();
  // Comes after SetCountdown, whose text it replaces.
  if (leaderboardEntity_->IsWeek(WeekState::GiveReward))
    CountdownText->SetContent(Localizer::GetLocalizedString("key_finished_lowcase"));
}

void WeeklyLeaderboardController::SetCountdown() const {
  // Both times are in milliseconds: 90000 left gives 90 seconds.
  const double seconds = (double(leaderboardEntity_->end_date) - double(currentTime_.value_or(0))) / 1000;
  // A week that has run out but is still marked active hides its clock instead of counting below
  // zero.
  if (seconds <= 0 && leaderboardEntity_->IsWeek(WeekState::Active)) {
    ClockArea->SetActive(false);
  } else {
    CountdownText->SetContent(CountdownWords(seconds));
  }
}

// The page.

void WeeklyLeaderboardController::ChangeUI(Page page) {
  SetClockArea();
  Owner().SetActive(isWeeklyActive_);
  WeeklyTopPlayers->SetActive(page.IsActive && IsSelected());
  WeeklyButtonContainer->SetActive(page.IsActive && IsSelected());
  LeaderboardSelfItem->Place().SetAnchoredPosition({0, IsSelected() ? 285.f : 0});

  // Words and action are set together, so the button can't say one thing and do another.
  const auto offer = [this](std::string words, void (Self::*action)()) {
    WeeklyButtonText->SetContent(std::move(words));
    WeeklyButton->SetClickAction([this, action] { (this->*action)(); }, this);
  };
  if (!page.CompetitionFinished) {
    const std::string level = std::to_string(PlayedGame().UserEntity->Level);
    offer(Localizer::GetLocalizedString("key_level_numbered", level), &Self::ClickActionLevel);
  } else if (page.IsWinner) {
    offer(Localizer::GetLocalizedString("key_claim"), &Self::ClickActionClaim);
  } else {
    offer(Localizer::GetLocalizedString("key_continue"), &Self::ClickActionNext);
  }
}

void WeeklyLeaderboardController::UpdateWeeklyTopPlayers() {
  const LeaderboardRows& rows = leaderboardEntity_->weekly_leaderboard_items;
  std::vector<std::shared_ptr<LeaderboardItemModel>> models;
  for (std::int32_t index = 0; index < std::min<std::ptrdiff_t>(LeaderboardController::Podium, std::ssize(rows));
       ++index) {
    models.push_back(LeaderboardItemModelFactory::CreateUIModel(*leaderboardEntity_, rows[std::size_t(index)], index,
                                                                LeaderboardController::Podium));
  }
  // Called with no models too, which switches the whole podium off.
  WeeklyTopPlayerController->UpdateUI(models, UtilsVesk::GetWeeklyLeaderboardRewards(), *LeaderboardController);
}

void WeeklyLeaderboardController::Animate(bool isQuit) {
  constexpr float way = 10;
  WeeklyTopPlayerController->Animate(isQuit);
  Transform& place = WeeklyButtonContainer->Place();
  // Remembered once, since a later call may find the button in the middle of a move.
  if (!buttonY_) buttonY_ = place.Position().y;
  Tweens::Kill(WeeklyButtonContainer);
  // Coming in, it starts 10 below its resting place and rises to it; on leaving it takes the same
  // way down.
  place.SetPosition({place.Position().x, isQuit ? *buttonY_ : *buttonY_ - way, place.Position().z});
  Tweens::MoveY(WeeklyButtonContainer, isQuit ? *buttonY_ - way : *buttonY_, 0.4f).Ease(Ease::OutBack);
}

// The button.

void WeeklyLeaderboardController::ClickActionLevel() {
  InputBlock block;
  LeaderboardController->ClosePopupClick(true);
  EventBus<MetaEvents::StartGameplay>::Raise({.LevelEnterFromFeature = FeatureID::Leaderboard});
  block.HandOver();
}

void WeeklyLeaderboardController::ClickActionClaim() {
  if (leaderboardEntity_->LastChestGroupId == leaderboardEntity_->WeeklyId) return ClickActionNext();
  // Noted before the chest is given, so a second click in the same week goes on to the next group
  // without another reward.
  leaderboardEntity_->LastChestGroupId = leaderboardEntity_->WeeklyId;
  leaderboardEntity_->SetLastSavedRewardId();
  // Runs after the chest's animation. It holds the popup rather than this object, and checks that
  // it is still there.
  const auto finish = [popup = LeaderboardController] {
    InputBlock block;
    if (popup) popup->ClosePopupClick(true);
    SendChestRewardsHome();
    EventBus<MetaEvents::JoinWeeklyLeaderboard>::Raise({.Animate = false});
    block.HandOver();
  };
  // Ranks count from 1 and places from 0. Rank 4 asks for place 3, which a podium of three
  // refuses, and he moves on without a chest.
  if (!WeeklyTopPlayerController->GiveReward(leaderboardEntity_->rank_weekly - 1, finish)) ClickActionNext();
}

void WeeklyLeaderboardController::ClickActionNext() {
  leaderboardEntity_->SetLastSavedRewardId();
  EventBus<MetaEvents::JoinWeeklyLeaderboard>::Raise({.Animate = true});
}

}  // namespace quillon
