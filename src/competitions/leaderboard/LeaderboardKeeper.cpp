/*
 * Events, a tick each second and timed retries start refreshes here, which fill the shared
 * leaderboard record and show it in the flag and the popup. InitializeRoutine is the usual path:
 * RefreshLeaderboard logs in and fetches, RetryWhatIsMissing picks the next wait, then the player
 * is ranked, the record saved and the popup told. The end of a week takes its own path through
 * FetchEndOfWeek, and both reach the backend for the week through AskForWeek, which notes when the
 * answer came. While isFetching_ is set, the popup is described as loading and the tick asks for
 * nothing.
 */
#include "competitions/leaderboard/LeaderboardKeeper.h"

#include "app/MasterApiController.h"
#include "competitions/leaderboard/Ranking.h"
#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

static LeaderboardEntity& Account() { return *PlayedGame().LeaderboardEntity; }
static bool HasBothLists() { return Account().leaderboard_items && Account().country_leaderboard_items; }
static bool IsDataAvailable() { return Account().IsEligible() && Account().is_display_name_changed && HasBothLists(); }
static bool HasNetwork() { return Run::Current().Platform().IsNetworkReachable; }

// When it fetches.

/// `ScoreUpdated` follows as soon as the backend has heard of the last level.
void LeaderboardKeeper::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  EventBus<MetaEvents::LeaderboardPageInitialized>::Raise({});
}

void LeaderboardKeeper::OnEvent(MetaEvents::ScoreUpdated e) {
  try {
    if (*VeskClient::GetFeaturesResponded && Icon) Icon->Show(Account().IsEligible());
    Client->LoadAccount();
    // A week that has a result to give isn't fetched again here, since a refresh begins by
    // removing the weekly results.
    if (Account().IsWeek(WeekState::GiveReward)) return ShowRank(/*waitForIcon=*/true);  // it waits for the player
    if (e.IsError) Account().CurrentWeeklyCompetitionState = WeekState::NoSuccess;
    // An error leads to a refresh just as success does. With neither, the backend is asked only if
    // this run has fetched nothing yet.
    if (e.IsSuccess || e.IsError || !PlayedGame().LeaderboardFetchedFromRemote) {
      InitializeRoutine({.OnlyWeekly = e.OnlyWeekly});
    } else {  // nothing is new
      UpdateRanking();
      UpdateLeaderboardPopupUI();
    }
  } catch (const std::exception& error) {
    if (Icon) Icon->Show(false);
    Log::Error("Leaderboard Initialize exception: ", error.what());
  }
}

void LeaderboardKeeper::OpenPopup(bool isTaught) {
  // The refresh starts before the request is described, so that the popup can open with IsLoading
  // set instead of showing the old week as current.
  if (IsDataAvailable() && !Account().IsWeek(WeekState::GiveReward))
    InitializeRoutine({.OnlyWeekly = true, .IsUserRequest = true});
  LeaderboardRequest request = DescribeForPopup();
  request.Tutorial = isTaught;
  Popup = Ref(CombinedPopupManager::GetInstance())->OpenLeaderboardPopup(request);
}

void LeaderboardKeeper::OnEvent(MetaEvents::JoinWeeklyLeaderboard e) {
  if (!e.Animate) InitializeRoutine({.OnlyWeekly = true, .IsUserRequest = true});
}

void LeaderboardKeeper::OnEvent(CommonEvents::WeeklyLikesUpdated e) {
  const Game& game = PlayedGame();
  if (e.WeeklyLikes > 0) Account().UpdateWeeklyScore(e.WeeklyLikes);
  if (e.UpdateLeaderboard) game.MasterApiController->SubmitScore(game.UserEntity->Level, /*onlyWeekly=*/true);
}

void LeaderboardKeeper::OnEvent(CommonEvents::UpdateTickSecond) {
  const std::optional<std::int64_t> now = LeaderboardServerTime();
  const std::int64_t end = Account().end_date;
  // The times are in milliseconds, so the end is asked for from the last second on: with an end at
  // 10'000, a tick at 9'000 returns and one at 9'001 goes on. An end of 0 means that no week is
  // known.
  if (!now || end == 0 || end - *now > 999) return;
  if (!wasEndAsked_ && !isFetching_ && !Client->IsAskingForCompetition()) FetchEndOfWeek();
}

/// The week less often while the backend stumbles and the player looks elsewhere.
void LeaderboardKeeper::RetryWhatIsMissing() {
  // The waits below all hang on this one token, so that those left by an earlier refresh don't
  // start a second chain of refreshes.
  const Token untilTheNextRefresh = retry_.Renew();
  if (!HasBothLists()) {
    Retry(2, {}).Under(untilTheNextRefresh);
  } else if (IsDataAvailable() && Account().IsWeek(WeekState::NoSuccess)) {
    // Five seconds while the popup is open or the network is gone, otherwise a minute. Without a
    // network the five are only the least, since Retry then waits for the connection.
    Retry(Popup || !HasNetwork() ? 5 : 60, {.OnlyWeekly = true, .IsQuiet = true}).Under(untilTheNextRefresh);
  } else if (IsDataAvailable() && Account().IsWeek(WeekState::Active)) {
    RefreshWhenOld().Under(untilTheNextRefresh);
  }
}

Task<> LeaderboardKeeper::Retry(float seconds, Refresh refresh) {
  co_await Seconds(seconds);
  co_await Until(HasNetwork);
  InitializeRoutine(refresh);
}

/// The others play on while the game is left open at home, or the device sleeps.
Task<> LeaderboardKeeper::RefreshWhenOld() {
  constexpr std::int64_t longestAge = 30 * 60'000;
  constexpr std::int64_t pause = 60'000;  // should the last refresh have failed, so that the week is still old
  // Both the pause since this wait began and the age of the week must have passed: a week fetched
  // 40 minutes ago is still left for one more minute. While the servers' time is unknown, now is 0
  // and the wait goes on.
  co_await Until([this, begun = LeaderboardServerTime().value_or(0)] {
    const std::int64_t now = LeaderboardServerTime().value_or(0);
    return now - begun > pause && now - weekFetchedAt_ > longestAge && HasNetwork();
  });
  InitializeRoutine({.OnlyWeekly = true, .IsQuiet = true});
}

void LeaderboardKeeper::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  retry_.Cancel();
}

// What it fetches.

Task<> LeaderboardKeeper::InitializeRoutine(Refresh refresh) {
  // The player may be about to join a new week, so its end may be asked for once more.
  if (refresh.IsUserRequest) wasEndAsked_ = false;
  ShowRank(/*waitForIcon=*/false);
  co_await RefreshLeaderboard(refresh);
  LogManager::Log("country: ", Account().country_code, " ", Account().country);
  RetryWhatIsMissing();
  UpdateRanking();
  // A quiet retry that fails leaves the popup as it is, so that it doesn't flicker with each
  // attempt.
  if (!refresh.IsQuiet || !Account().IsWeek(WeekState::NoSuccess)) UpdateLeaderboardPopupUI();
}

Task<> LeaderboardKeeper::RefreshLeaderboard(Refresh refresh) {
  isFetching_ = true;
  bool isLoggedIn = Client->IsAuthenticated() && PlayedGame().TokenFetchSuccessInSession;
  if (!isLoggedIn) isLoggedIn = co_await Client->AuthenticateUser();
  if (isLoggedIn) {
    // Only after the log-in: if that fails, the standings already in the record stay.
    Account().RemoveWeeklyResults();
    if (!refresh.IsQuiet) UpdateLeaderboardPopupUI();
    co_await (refresh.OnlyWeekly ? FetchWeek(refresh.IsUserRequest) : FetchAll());
  }
  isFetching_ = false;
}

Task<> LeaderboardKeeper::FetchAll() {
  // The profile comes first. Without it neither the week nor the lists are asked for, and the
  // failed state lets the retry pick it up.
  if (!co_await Client->GetProfile()) {
    Account().CurrentWeeklyCompetitionState = WeekState::NoSuccess;
    co_return;
  }
  co_await FetchWeek(/*isUserRequest=*/false);
  if (co_await Client->GetLeaderboard()) co_await Client->GetCountryLeaderboard();
}

/// A request that is on its way answers for this one too, unless the player's wish to take part would be lost.
Task<> LeaderboardKeeper::FetchWeek(bool isUserRequest) {
  if (Client->IsAskingForCompetition()) {
    LogManager::Log("Competition lock");
    co_await Until([this] { return !Client->IsAskingForCompetition(); }).Under(LifeToken());
    // The other request was sent without the player's wish, so its answer is enough only for a
    // background refresh, and only if it brought a group.
    if (!isUserRequest && !Account().weekly_leaderboard_items.empty()) co_return;
  }
  co_await AskForWeek({.IsUserRequest = isUserRequest});
}

/// A player who has watched the week end keeps the standings that he saw. Older ones give way to the final ones: the
/// others have played on since.
Task<> LeaderboardKeeper::FetchEndOfWeek() {
  constexpr std::int64_t freshFor = 5 * 60'000;
  // Set before the first wait, or the next tick would ask again.
  wasEndAsked_ = true;
  // With an end at 10:00, standings from 9:50 are replaced, while those from 9:57 stay and only
  // the rest of the answer is taken.
  const bool isStale = Account().end_date - weekFetchedAt_ > freshFor;
  const bool isFetched = co_await AskForWeek({.UpdateList = isStale});
  if (!isFetched) Account().RemoveWeeklyResults();
  if (isFetched && isStale) UpdateRanking();
  RetryWhatIsMissing();
  ShowRank(/*waitForIcon=*/false);
  UpdateLeaderboardPopupUI();
}

Task<bool> LeaderboardKeeper::AskForWeek(LeaderboardClient::CompetitionWish wish) {
  const bool isFetched = co_await Client->GetCompetition(wish);
  // The time is noted after a failure too. If the servers' time is unknown it becomes 0, which
  // makes the week count as old.
  weekFetchedAt_ = LeaderboardServerTime().value_or(0);
  if (!isFetched) Account().CurrentWeeklyCompetitionState = WeekState::NoSuccess;
  co_return isFetched;
}

// Who is told.

bool LeaderboardKeeper::CanOpenNamePopup() { return !Account().is_display_name_changed && Account().IsUserCreated(); }

void LeaderboardKeeper::UpdateRanking() {
  const Game& game = PlayedGame();
  UpdateRankings(Account(), game.UserEntity->Level, game.MainCurrencyEntity->Likes, WeeklyGroupSize());
  SaveManager::SaveLeaderboardEntity();
  ShowRank(/*waitForIcon=*/true);
}

void LeaderboardKeeper::ShowRank(bool waitForIcon) const {
  if (Icon) Icon->RankText->AnimateRank(PlayedGame().LeaderboardEntity, waitForIcon);
}

// Missing lists count as a network error only once no fetch is running; until then the popup is
// told to load.
LeaderboardRequest LeaderboardKeeper::DescribeForPopup() const {
  return {.LeaderboardEntity = PlayedGame().LeaderboardEntity,
          .IsUserEligible = Account().IsEligible(),
          .IsLeaderboardSuccess = IsDataAvailable(),
          .OpenNamePopup = CanOpenNamePopup(),
          .IsLoading = isFetching_,
          .InternetError = !isFetching_ && !HasBothLists(),
          .CloseAction =
              [icon = Icon] {
                // The action holds its own reference to the icon and doesn't need the keeper when
                // the popup closes.
                if (icon) icon->SetClickable(true);
              },
          .WeeklySize = WeeklyGroupSize()};
}

void LeaderboardKeeper::UpdateLeaderboardPopupUI() const {
  if (Popup) Popup->Initialize(DescribeForPopup());
}

}  // namespace quillon
