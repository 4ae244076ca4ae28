#include "competitions/leaderboard/LeaderboardKeeper.h"

#include "app/GameController.h"
#include "app/MasterApiController.h"
#include "competitions/leaderboard/Ranking.h"
#include "config/VeskClient.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

static LeaderboardEntity& Account() { return *PlayedGame().LeaderboardEntity; }
static bool HasBothLists() { return Account().leaderboard_items && Account().country_leaderboard_items; }
static bool HasNetwork() { return Run::Current().Platform().IsNetworkReachable; }

void LeaderboardKeeper::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  connectionRetry_.Cancel();
  weeklyRetry_.Cancel();
}

// When it fetches.

/// As soon as the backend has the score of the last level, `ScoreUpdated` follows.
void LeaderboardKeeper::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  EventBus<MetaEvents::LeaderboardPageInitialized>::Raise({});
}

void LeaderboardKeeper::OnEvent(MetaEvents::ScoreUpdated e) {
  try {
    if (*VeskClient::GetFeaturesResponded) {
      isUserEligible_ = Account().IsEligible();
      if (Icon) Icon->Show(isUserEligible_);
    }
    previousFetchAvailable_ = HasBothLists();
    Client->LoadAccount();
    if (Account().IsWeek(WeekState::GiveReward)) {
      isWaiting_ = isWeeklyWaiting_ = false;
      return ShowRank(/*waitForIcon=*/true);  // the flag went in when he left home
    }
    if (e.IsError) Account().CurrentWeeklyCompetitionState = WeekState::NoSuccess;
    InitializeRoutine({.IsSuccess = e.IsSuccess, .OnlyWeekly = e.OnlyWeekly});
  } catch (const std::exception& error) {
    if (Icon) Icon->Show(false);
    Log::Error("Leaderboard Initialize exception: ", error.what());
  }
}

void LeaderboardKeeper::OnEvent(MetaEvents::JoinWeeklyLeaderboard e) {
  if (e.Animate) return;
  countdownLock_ = sameEndDateLock_ = false;  // the new week has an end of its own
  InitializeRoutine({.OnlyWeekly = true, .IsUserRequest = true});
}

void LeaderboardKeeper::OnEvent(CommonEvents::WeeklyLikesUpdated e) {
  const GameController& game = PlayedGame();
  if (e.WeeklyLikes > 0) Account().UpdateWeeklyScore(e.WeeklyLikes);
  if (e.UpdateLeaderboard) game.MasterApiController->SubmitScore(game.UserEntity->Level, /*onlyWeekly=*/true);
}

void LeaderboardKeeper::OnEvent(CommonEvents::UpdateTickSecond) {
  const std::optional<std::int64_t> now = LeaderboardServerTime();
  if (!now || Account().end_date == 0) return;
  if (countdownLock_ || sameEndDateLock_ || leaderboardFetchingLock_ || Client->IsAskingForCompetition()) return;
  if (Account().end_date - *now <= 999) FetchEndOfWeek();
}

Task<> LeaderboardKeeper::RetryConnection() {
  co_await Seconds(2);
  while (!PlayedGame().LeaderboardFetchedFromRemote && !HasNetwork()) co_await Seconds(3);
  if (PlayedGame().LeaderboardFetchedFromRemote) {
    isWaiting_ = showInternetNotConnectedError_ = false;
    isLeaderboardSuccess_ = true;
    co_return UpdateLeaderboardPopupUI();
  }
  InitializeRoutine({});
  showInternetNotConnectedError_ = false;
}

/// Only for as long as the player looks at the popup.
Task<> LeaderboardKeeper::RetryWeek() {
  co_await Seconds(5);
  while (Popup) {
    if (!Account().IsWeek(WeekState::NoSuccess)) co_return UpdateLeaderboardPopupUI();
    if (HasNetwork()) {
      InitializeRoutine({.OnlyWeekly = true, .RefreshWeekly = false});
      showInternetNotConnectedError_ = false;
      co_return;
    }
    co_await Seconds(4);
  }
}

// How.

Task<> LeaderboardKeeper::InitializeRoutine(Refresh refresh) {
  isWaiting_ = isWeeklyWaiting_ = true;
  isWeeklySuccess_ = false;
  weeklySize_ = WeeklyGroupSize();
  if (PlayedGame().LeaderboardFetchedFromRemote && !refresh.IsSuccess) {
    isWaiting_ = isWeeklyWaiting_ = leaderboardFetchingLock_ = showInternetNotConnectedError_ = false;
    isLeaderboardSuccess_ = true;
    UpdateRanking();
    co_return UpdateLeaderboardPopupUI();
  }

  ShowRank(/*waitForIcon=*/false);
  const bool isFetched = co_await RefreshLeaderboard(refresh);
  LogManager::Log("country: ", Account().country_code, " ", Account().country);
  isWaiting_ = false;
  if (isFetched || HasBothLists()) isLeaderboardSuccess_ = true;
  if (!HasBothLists() && !leaderboardFetchingLock_) {
    isLeaderboardSuccess_ = false;
    showInternetNotConnectedError_ = true;
    RetryConnection().Under(connectionRetry_.Renew());
  } else if (Account().IsWeek(WeekState::NoSuccess)) {
    RetryWeek().Under(weeklyRetry_.Renew());
  } else {
    weeklyRetry_.Cancel();
  }
  UpdateRanking();
  if (refresh.RefreshWeekly || !Account().IsWeek(WeekState::NoSuccess)) UpdateLeaderboardPopupUI();
}

Task<bool> LeaderboardKeeper::RefreshLeaderboard(Refresh refresh) {
  leaderboardFetchingLock_ = true;
  bool isSuccess = Client->IsAuthenticated() && PlayedGame().TokenFetchSuccessInSession;
  if (!isSuccess) isSuccess = co_await Client->AuthenticateUser();
  if (isSuccess) {
    leaderboardFetchingLock_ = true;  // another refresh may have ended meanwhile
    Account().RemoveWeeklyResults();
    if (refresh.RefreshWeekly || !Account().IsWeek(WeekState::NoSuccess)) UpdateLeaderboardPopupUI();
    isSuccess = co_await (refresh.OnlyWeekly ? FetchWeek(refresh.IsUserRequest) : FetchAll(refresh));
  }
  leaderboardFetchingLock_ = false;
  co_return isSuccess;
}

Task<bool> LeaderboardKeeper::FetchAll(Refresh refresh) {
  if (!co_await Client->GetProfile()) {
    NoteWeek(false);
    co_return false;
  }
  co_await FetchWeek(refresh.IsUserRequest);
  if (!co_await Client->GetLeaderboard()) co_return false;
  co_return co_await Client->GetCountryLeaderboard();
}

/// A request that is on its way answers for this one too, unless the player's wish to take part would be lost.
Task<bool> LeaderboardKeeper::FetchWeek(bool isUserRequest) {
  if (Client->IsAskingForCompetition()) {
    LogManager::Log("Competition lock");
    co_await Until([this] { return !Client->IsAskingForCompetition(); }).Under(LifeToken());
    if (!isUserRequest && !Account().weekly_leaderboard_items.empty()) {
      NoteWeek(true);
      co_return true;
    }
  }
  const bool isSuccess = co_await Client->GetCompetition({.IsUserRequest = isUserRequest});
  NoteWeek(isSuccess);
  co_return isSuccess;
}

void LeaderboardKeeper::NoteWeek(bool isSuccess) {
  isWeeklyWaiting_ = false;
  isWeeklySuccess_ = isSuccess;
  weekFetchedAt_ = LeaderboardServerTime().value_or(0);
  if (!isSuccess) Account().CurrentWeeklyCompetitionState = WeekState::NoSuccess;
}

void LeaderboardKeeper::UpdateRanking() {
  const GameController& game = PlayedGame();
  UpdateRankings(Account(), game.UserEntity->Level, game.MainCurrencyEntity->Likes, weeklySize_);
  SaveManager::SaveLeaderboardEntity();
  ShowRank(/*waitForIcon=*/true);
}

/// Who has watched the week end keeps the standings that he saw. Older ones give way to the final ones: the others have
/// played on since.
Task<> LeaderboardKeeper::FetchEndOfWeek() {
  constexpr std::int64_t freshFor = 5 * 60'000;
  const std::int64_t end = Account().end_date;
  countdownLock_ = true;
  const bool isStale = end - weekFetchedAt_ > freshFor;
  NoteWeek(co_await Client->GetCompetition({.UpdateList = isStale}));
  if (!isWeeklySuccess_) {
    Account().RemoveWeeklyResults();
  } else if (isStale) {
    UpdateRanking();
  }
  if (Account().end_date == end) sameEndDateLock_ = true;
  leaderboardFetchingLock_ = false;
  ShowRank(/*waitForIcon=*/false);
  UpdateLeaderboardPopupUI();
}

// Who is told.

void LeaderboardKeeper::ShowRank(bool waitForIcon) const {
  if (Icon) Icon->RankText->AnimateRank(PlayedGame().LeaderboardEntity, waitForIcon);
}

void LeaderboardKeeper::OpenPopup(bool isTaught) {
  if (IsDataAvailable() && !Account().IsWeek(WeekState::GiveReward)) {
    countdownLock_ = sameEndDateLock_ = false;
    InitializeRoutine({.OnlyWeekly = true, .IsUserRequest = true});
  }
  LeaderboardRequest request = DescribeForPopup();
  request.Tutorial = isTaught;
  Popup = Ref(CombinedPopupManager::GetInstance())->OpenLeaderboardPopup(request);
}

bool LeaderboardKeeper::IsDataAvailable() const {
  return isUserEligible_ && Account().is_display_name_changed && (isLeaderboardSuccess_ || previousFetchAvailable_);
}

bool LeaderboardKeeper::CanOpenNamePopup() { return !Account().is_display_name_changed && Account().IsUserCreated(); }

LeaderboardRequest LeaderboardKeeper::DescribeForPopup() const {
  return {.LeaderboardEntity = PlayedGame().LeaderboardEntity,
          .IsUserEligible = isUserEligible_,
          .IsLeaderboardSuccess = IsDataAvailable(),
          .OpenNamePopup = CanOpenNamePopup(),
          .IsLoading = isWaiting_,
          .InternetError = showInternetNotConnectedError_,
          .CloseAction =
              [icon = Icon] {
                if (icon) icon->SetClickable(true);
              },
          .IsWeeklySuccess = isWeeklySuccess_ && !Account().weekly_leaderboard_items.empty(),
          .IsWeeklyWaiting = isWeeklyWaiting_,
          .WeeklySize = weeklySize_};
}

void LeaderboardKeeper::UpdateLeaderboardPopupUI() const {
  if (Popup) Popup->Initialize(DescribeForPopup());
}

}  // namespace quillon
