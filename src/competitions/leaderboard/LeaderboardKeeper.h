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
/// new name, when his likes have been told to the backend, and when its week ends. What failed is tried again.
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

  struct Refresh {
    bool IsSuccess = true;  ///< something is new; else lists of this run are good enough
    bool OnlyWeekly = false;
    bool RefreshWeekly = true;   ///< the popup follows even while nothing is known of the week
    bool IsUserRequest = false;  ///< the player himself wants to take part
  };
  /// Fetches, and shows what has come.
  Task<> InitializeRoutine(Refresh refresh);
  /// Only fetches.
  Task<bool> RefreshLeaderboard(Refresh refresh);
  /// With the lesson on likes, if the tap has started that.
  void OpenPopup(bool isTaught);
  /// The player has an account, but no name yet.
  static bool CanOpenNamePopup();

  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void OnEvent(MetaEvents::ScoreUpdated e) override;
  void OnEvent(MetaEvents::JoinWeeklyLeaderboard e) override;
  void OnEvent(CommonEvents::WeeklyLikesUpdated e) override;
  void OnEvent(CommonEvents::UpdateTickSecond) override;

  Task<bool> FetchAll(Refresh refresh);
  Task<bool> FetchWeek(bool isUserRequest);
  Task<> FetchEndOfWeek();
  void NoteWeek(bool isSuccess);
  Task<> RetryConnection();
  Task<> RetryWeek();

  void UpdateRanking();
  void ShowRank(bool waitForIcon) const;
  bool IsDataAvailable() const;
  LeaderboardRequest DescribeForPopup() const;
  void UpdateLeaderboardPopupUI() const;

  std::int32_t weeklySize_ = LeaderboardController::UsualWeeklySize;

  bool isUserEligible_ = false;
  bool isWaiting_ = false;
  bool isLeaderboardSuccess_ = false;
  bool previousFetchAvailable_ = false;
  bool showInternetNotConnectedError_ = false;
  bool isWeeklyWaiting_ = false;
  bool isWeeklySuccess_ = false;
  std::int64_t weekFetchedAt_ = 0;  ///< by the servers' clock

  bool leaderboardFetchingLock_ = false;
  // Until the player opens the popup, the end of the week is asked for only once.
  bool countdownLock_ = false;
  bool sameEndDateLock_ = false;

  TokenSource connectionRetry_;
  TokenSource weeklyRetry_;
};

}  // namespace quillon
