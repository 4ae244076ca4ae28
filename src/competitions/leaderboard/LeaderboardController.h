#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "competitions/leaderboard/WeeklyLeaderboardController.h"
#include "events/MetaEvents.h"
#include "framework/lists/RecyclingControllers.h"
#include "framework/popups/BasePopup.h"
#include "popups/WarningText.h"

namespace quillon {

class TutorialStep;

/// What is known of the lists when they are shown.
struct LeaderboardRequest {
  std::shared_ptr<quillon::LeaderboardEntity> LeaderboardEntity;
  bool IsUserEligible = false;
  bool IsLeaderboardSuccess = false;
  bool OpenNamePopup = false;
  bool IsLoading = false;
  bool InternetError = false;
  std::function<void()> CloseAction;
  std::int32_t WeeklySize = 0;
  bool Tutorial = false;  ///< the list is to teach what likes are
};

/// The best players of the week, the world and the country, in one list with tabs. While the player's own row is
/// further down, a copy of it is pinned to the lower edge. It fetches nothing: the keeper tells it all anew whenever
/// something has changed. A player without a name is asked for one first.
class LeaderboardController : public BasePopup,
                              public IEventReceiver<MetaEvents::ChangeNamePopupDiscarded>,
                              public IEventReceiver<MetaEvents::JoinWeeklyLeaderboard> {
 public:
  static constexpr int WORLD_DATA_INDEX = 0, COUNTRY_DATA_INDEX = 1, WEEKLY_DATA_INDEX = 2;
  static constexpr std::int32_t UsualWeeklySize = 40;
  static constexpr std::int32_t Podium = 3;  ///< the week's best stand above its list, not in it

  Ref<quillon::SingleRecyclingController> SingleRecyclingController;
  Ref<Text> LeaderboardStatusText;
  Ref<Text> CountryText;
  Ref<Text> WorldText;       ///< nobody reads it
  Ref<Object> StatusObject;  ///< tells from which level on there are ranks
  Ref<Object> TabsObject;
  Ref<quillon::WarningText> WarningText;
  Ref<LeaderboardItemController> LeaderBoardSelf;  ///< the pinned row
  Ref<Object> LoadingAnim;
  Ref<LeaderboardTabPageController> GlobalPageController;
  Ref<quillon::WeeklyLeaderboardController> WeeklyLeaderboardController;
  // The rectangles that the list takes.
  Ref<Object> WeeklyListPlace;
  Ref<Object> GlobalListPlace;
  using Self = LeaderboardController;
  using Members =
      Fields<BasePopup::Members, Field<&Self::SingleRecyclingController>, Field<&Self::LeaderboardStatusText>,
             Field<&Self::CountryText>, Field<&Self::WorldText>, Field<&Self::StatusObject>, Field<&Self::TabsObject>,
             Field<&Self::WarningText>, Field<&Self::LeaderBoardSelf>, Field<&Self::LoadingAnim>,
             Field<&Self::GlobalPageController>, Field<&Self::WeeklyLeaderboardController>,
             Field<&Self::WeeklyListPlace>, Field<&Self::GlobalListPlace>>;

  /// The row of the list that shows the player just now; it enters itself.
  Ref<LeaderboardItemController> SelfInList;

  std::string GetName() const override { return "leaderboard_popup"; }
  void Initialize(const LeaderboardRequest& request);
  void SetUpSample() override;
  /// One of the three indexes.
  int CurrentTab() const;
  void UpdateSeasonPass() { DrawPinnedRow(); }
  void UpdateUserNameResult();

  void TabClick();
  void GoToSelf();
  void ClosePopupClick(bool checkMute) override;
  using Actions = Methods<BasePopup::Actions, Method<&Self::TabClick>, Method<&Self::GoToSelf>>;

  void OnStep() override;
  void OnDestroyed() override;

 private:
  void OnEvent(MetaEvents::ChangeNamePopupDiscarded) override { ClosePopupClick(true); }
  void OnEvent(MetaEvents::JoinWeeklyLeaderboard e) override;

  LeaderboardEntity& Account() const { return *shown_.LeaderboardEntity; }
  bool IsWeekly() const { return CurrentTab() == WEEKLY_DATA_INDEX; }
  const LeaderboardRows& RowsOf(int tab) const;
  std::int32_t RankIn(int tab) const;
  std::int32_t SizeOf(int tab) const;

  void AskForName();
  void FillList();
  void LayOut(bool isSuccess, bool isLoading, bool internetError);
  void SetLoading(bool isLoading, bool internetError);
  Task<> RepeatWarning();
  void ChangeTab();
  void UpdateUIModel(int tab);

  void DrawPinnedRow();
  bool IsOwnRowFurtherDown() const;

  Task<> TeachLikes();
  /// The lesson points at a row. Until it is over the list holds still, and what is new waits.
  bool IsTeaching() const;
  Task<> LeaveWeek();
  Task<> Animate(bool isQuit);

  LeaderboardRequest shown_;
  std::int32_t weeklySize_ = UsualWeeklySize;
  bool tabChangeInProgress_ = false;
  bool hasRows_ = false;  ///< the tab that is shown, for a player with a name
  bool namePopupOpen_ = false;
  bool animate_ = false;  ///< the next weekly list slides in
  bool tutorial_ = false;
  Task<> teaching_;
  std::shared_ptr<TutorialStep> lesson_;
  std::optional<LeaderboardRequest> news_;
  TokenSource warning_;
};

}  // namespace quillon
