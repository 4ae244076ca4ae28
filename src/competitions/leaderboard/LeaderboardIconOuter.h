#pragma once
#include "competitions/leaderboard/LeaderboardClient.h"
#include "competitions/leaderboard/LeaderboardController.h"
#include "competitions/leaderboard/LeaderboardRank.h"
#include "home/icons/FeatureIcons.h"
#include "home/icons/TutorialTrigger.h"
#include "popups/tutorial/FeatureTutorialHandler.h"

namespace quillon {

/// The icon of the leaderboards at home, which also keeps them up to date. Each time that home is shown it fetches, in
/// the background:
///
///     log-in, once a run → profile → weekly group → world → country
///
/// Then it places the player in the lists, and tells its badge and the popup, if that is open. What failed it tries
/// again. It also counts the likes of the week, notices the week's end, and sends off a new name or picture.
class LeaderboardIconOuter : public MorvelSubscriber,
                             public FeatureButton,
                             public IEventReceiver<MetaEvents::ScoreUpdated>,
                             public IEventReceiver<MetaEvents::JoinWeeklyLeaderboard>,
                             public IEventReceiver<MetaEvents::OnChangeNameDoneClicked>,
                             public IEventReceiver<MetaEvents::MetaPageEnabled>,
                             public IEventReceiver<CommonEvents::WeeklyLikesUpdated>,
                             public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  Ref<LeaderboardClient> Client;
  Ref<Object> InnerParent;  ///< what is seen and tapped
  Ref<ProfileIconOuter> ProfileIcon;
  Ref<LeaderboardRank> RankText;
  Ref<Image> Background;
  Ref<Image> Ribbon;
  using Self = LeaderboardIconOuter;
  using Members = Fields<Field<&Self::Client>, Field<&Self::InnerParent>, Field<&Self::ProfileIcon>,
                         Field<&Self::RankText>, Field<&Self::Background>, Field<&Self::Ribbon>>;

  void IconClicked();
  using Actions = Methods<Method<&Self::IconClicked>>;
  /// The player has an account, but no name yet.
  bool CanOpenNamePopup() const;
  /// Notes in the record whether he holds the gold pass.
  void UpdateSeasonPass();

  // For its tutorial.
  std::string GetName() const override { return "Leaderboard"; }
  Direction GetDirection() const override { return Direction::Right; }
  void AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                               std::function<bool()> tooltipCheck) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  struct Refresh {
    bool IsSuccess = true;  ///< something is new; else lists of this run are good enough
    bool OnlyWeekly = false;
    bool RefreshWeekly = true;  ///< the popup follows even while nothing is known of the week
    bool IsUserRequest = false;
  };
  static constexpr Refresh ForThePlayer() { return {.OnlyWeekly = true, .IsUserRequest = true}; }

  void OnEvent(MetaEvents::ScoreUpdated e) override;
  void OnEvent(MetaEvents::JoinWeeklyLeaderboard e) override;
  void OnEvent(MetaEvents::OnChangeNameDoneClicked e) override { ChangeProfile(std::move(e)); }
  void OnEvent(MetaEvents::MetaPageEnabled) override;
  void OnEvent(CommonEvents::WeeklyLikesUpdated e) override;
  void OnEvent(CommonEvents::UpdateTickSecond) override;

  // Fetching.
  void LoadRecord();
  Task<> InitializeRoutine(Refresh refresh);
  Task<bool> RefreshLeaderboard(Refresh refresh);
  Task<bool> FetchAll(Refresh refresh);
  Task<bool> FetchWeek(bool isUserRequest);
  void NoteWeek(bool isSuccess);
  void UpdateRanking();
  Task<> RetryConnection();
  Task<> RetryWeek();
  Task<> FetchEndOfWeek();

  // The popup.
  Task<> OpenPopup();
  bool IsDataAvailable() const;
  LeaderboardRequest DescribeForPopup();
  void UpdateLeaderboardPopupUI();
  void SetClickable(bool isClickable) const;
  Task<> QueueTooltip();

  // Name and picture.
  Task<> ChangeProfile(MetaEvents::OnChangeNameDoneClicked change);
  Task<LeaderboardClient::Result> SendProfile(std::string name, std::int32_t avatarIndex);
  Task<> UpdateUserName(std::string name, std::int32_t avatarIndex, Ref<LeaderboardProfileChanger> popup);

  std::shared_ptr<LeaderboardEntity> leaderboardEntity_;
  Ref<LeaderboardController> leaderboardController_;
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
  TokenSource tooltipWait_;
  TutorialTrigger tutorial_;
};

}  // namespace quillon
