#pragma once
#include "competitions/leaderboard/LeaderboardClient.h"
#include "competitions/leaderboard/LeaderboardController.h"
#include "competitions/leaderboard/LeaderboardIconOuter.h"

namespace quillon {

/// Keeps the leaderboards up to date, and tells the icon at home and the popup of them. Each time that home is shown it
/// fetches, in the background:
///
///     log-in, once a run → profile → weekly group → world → country
///
/// Then it places the player in the lists. The weekly group is fetched alone when he opens the popup, joins, or has a
/// new name, when his likes have been told to the backend, when its week ends, and when it is half an hour old. What is
/// missing is tried again.
class LeaderboardKeeper : public MorvelSubscriber,
                          public IEventReceiver<MetaEvents::ScoreUpdated>,
                          public IEventReceiver<MetaEvents::JoinWeeklyLeaderboard>,
                          public IEventReceiver<CommonEvents::WeeklyLikesUpdated>,
                          public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  Ref<LeaderboardClient> Client;
  Ref<LeaderboardIconOuter> Icon;
  using Members = Fields<Field<&LeaderboardKeeper::Client>, Field<&LeaderboardKeeper::Icon>>;

  Ref<LeaderboardController> Popup;  ///< while it is open

  /// With the lesson on likes, if the tap has started that.
  void OpenPopup(bool isTaught);
  /// The player has an account, but no name yet.
  static bool CanOpenNamePopup();

  struct Refresh {
    bool OnlyWeekly = false;
    bool IsUserRequest = false;  ///< the player himself wants to take part
    bool IsQuiet = false;        ///< the popup hears of it only when the week is there
  };
  /// Fetches, and shows what has come.
  Task<> InitializeRoutine(Refresh refresh);
  /// Only fetches.
  Task<> RefreshLeaderboard(Refresh refresh);

  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void OnEvent(MetaEvents::ScoreUpdated e) override;
  void OnEvent(MetaEvents::JoinWeeklyLeaderboard e) override;
  void OnEvent(CommonEvents::WeeklyLikesUpdated e) override;
  void OnEvent(CommonEvents::UpdateTickSecond) override;

  void RetryWhatIsMissing();
  Task<> Retry(float seconds, Refresh refresh);
  Task<> RefreshWhenOld();

  Task<> FetchAll();
  Task<> FetchWeek(bool isUserRequest);
  Task<> FetchEndOfWeek();
  Task<bool> AskForWeek(LeaderboardClient::CompetitionWish wish);

  void UpdateRanking();
  void ShowRank(bool waitForIcon) const;
  LeaderboardRequest DescribeForPopup() const;
  void UpdateLeaderboardPopupUI() const;

  bool isFetching_ = false;
  bool wasEndAsked_ = false;        ///< of the week; once is enough until the player asks himself
  std::int64_t weekFetchedAt_ = 0;  ///< by the servers' clock
  TokenSource retry_;
};

}  // namespace quillon
