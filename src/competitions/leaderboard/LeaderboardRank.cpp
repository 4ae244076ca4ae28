/*
 * Turns the state of the player's week into what the flag shows: his rank, the coins for joining,
 * or nothing. AnimateRank decides, slides the flag down and, when the slide completes, lets
 * AnimateRankChange count to the new rank. startRank_ is the number on display and moves with the
 * count, while the record's LastShownRank jumps to the goal at once, so that Initialize later
 * starts from there.
 */
#include "competitions/leaderboard/LeaderboardRank.h"

#include <cmath>

#include "app/Localizer.h"
#include "config/UtilsVesk.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/LeaderboardEntity.h"
#include "engine/tween/Tweens.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void LeaderboardRank::Initialize() {
  startRank_ = PlayedGame().LeaderboardEntity->LastShownRank;
  SetRankText(startRank_);
  SignUpCoinText->SetContent(std::to_string(UtilsVesk::LeaderboardJoinCoin()));
}

void LeaderboardRank::OnDisabled() {
  MorvelSubscriber::OnDisabled();
  HideRank();
  wait_.Cancel();
}

Task<> LeaderboardRank::AnimateRank(std::shared_ptr<LeaderboardEntity> account, bool waitForIcon) {
  const WeekState state = account->CurrentWeeklyCompetitionState;
  const std::int32_t rank = account->rank_weekly;
  const bool isOver = state == WeekState::GiveReward;
  // Another refresh has just emptied the group, and will tell when it is there again. Until then the flag holds still.
  if (rank == 0 && (isOver || state == WeekState::Active)) co_return;
  const bool isOpen = account->IsWeeklyActive();
  // Each call renews the token, so a newer state takes the place of one still waiting for the
  // icon.
  if (isOpen && waitForIcon) co_await Until([this] { return animate_; }).Under(wait_.Renew());
  // The flag may have been destroyed during the wait, so its members mustn't be touched before
  // this check.
  if (IsObjectDestroyed()) co_return;

  isOver || (isOpen && state == WeekState::Join) ? NotifBadge->StartNotification() : NotifBadge->StopNotification();

  const bool hasJoined = account->is_display_name_changed && !(isOpen && state == WeekState::NotEligible);
  // In an open week a named player sees his rank while it is active or has a result; otherwise
  // only a result shows it. An active state in a closed week therefore hides the flag of a named
  // player and offers coins to one without a name.
  if (isOpen ? hasJoined && (isOver || state == WeekState::Active) : isOver) {
    SetVisibility(Shown::Rank);
    if (startRank_ == 0) SetRankText(startRank_ = rank);  // there is none to count from
    MoveFlag().OnCompleted([this, account, rank] { AnimateRankChange(*account, rank); }, this);
  } else if (hasJoined) {
    SetVisibility(Shown::Nothing);
    HideRank();
  } else {
    SetVisibility(Shown::JoinReward);
    MoveFlag();
  }
}

void LeaderboardRank::SetVisibility(Shown shown) const {
  SignUpCoinContainer->SetActive(shown == Shown::JoinReward);
  RankContainer->SetActive(shown == Shown::Rank);
}

void LeaderboardRank::HideRank() {
  // A slide still running would move the flag away from its resting place again.
  move_.Kill();
  Place().SetAnchoredPosition({0, -30});
}

Tween LeaderboardRank::MoveFlag() {
  move_.Kill();
  return move_ = Tweens::LocalMoveY(Owner(), -115, 0.2f).Delay(0.15f);
}

void LeaderboardRank::AnimateRankChange(LeaderboardEntity& account, std::int32_t rank) {
  constexpr float animationDuration = 0.5f, delay = 0.2f;
  account.SetLastShownRank(rank);
  SetRankText(startRank_);
  count_.Kill();
  swell_.Kill();
  // A smaller number is a better rank, so only a climb is heard.
  if (rank < startRank_) PlaySound(Sounds::TaskStarAppear);
  // Should the next rank cut this short, it goes on from here.
  const auto show = [this, from = double(startRank_), rank](float share) {
    // Rounded to whole ranks: from 10 to 4, a share of 0.5 shows 7 and one of 0.9 gives 4.6, shown
    // as 5.
    startRank_ = std::int32_t(std::round(std::lerp(from, double(rank), double(share))));
    SetRankText(startRank_);
  };
  // The count and the swelling share the delay and the length, so both end after 0.7 seconds.
  count_ = Tweens::Number(this, 0, 1, animationDuration, show).Ease(Ease::InOutQuad).Delay(delay);
  swell_ = Sequence::Make()
               .AppendPause(delay)
               .Append(Tweens::Scale(RankText->Owner(), 1.25f, animationDuration / 2).Ease(Ease::OutBack))
               .Append(Tweens::Scale(RankText->Owner(), 1.f, animationDuration / 2).Ease(Ease::InBack));
}

std::string LeaderboardRank::GetOrdinalSuffix(std::int32_t rank) {
  // The tens digit decides: 112 gives 11, then 1, and takes the default ending, while 122 gives 2
  // and takes the one for 2.
  const bool isTeen = rank / 10 % 10 == 1;
  switch (isTeen ? 0 : rank % 10) {
    case 1:
      return Localizer::GetLocalizedString("key_leaderboard_st");
    case 2:
      return Localizer::GetLocalizedString("key_leaderboard_nd");
    case 3:
      return Localizer::GetLocalizedString("key_leaderboard_rd");
    default:
      return Localizer::GetLocalizedString("key_leaderboard_th");
  }
}

void LeaderboardRank::SetRankText(std::int32_t rank) const {
  const auto holder = MainAssetHolder::GetMetaAssetHolder();
  RankText->SetContent(JoinText(rank, GetOrdinalSuffix(rank)));
  RankText->Style = rank == 1   ? holder->LeaderboardIconFirstRankMaterial
                    : rank == 2 ? holder->LeaderboardIconSecondRankMaterial
                    : rank == 3 ? holder->LeaderboardIconThirdRankMaterial
                                : holder->LeaderboardIconDefaultRankMaterial;
}

}  // namespace quillon
