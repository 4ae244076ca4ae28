#pragma once
#include "competitions/leaderboard/LeaderboardLooks.h"
#include "competitions/leaderboard/TopPlayerController.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// What the popup of the leaderboards has for the week: its tab, the countdown, the podium, and one button, which plays
/// on while the week runs, and afterwards opens the player's chest or leads to the next group. Its own object is the
/// bar of tabs, which is there once there are weekly competitions.
class WeeklyLeaderboardController : public MorvelSubscriber, public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  Ref<TopPlayerController> WeeklyTopPlayerController;
  Ref<Object> WeeklyTopPlayers;
  Ref<Object> WeeklyButtonContainer;
  Ref<MorvelButton> WeeklyButton;
  Ref<Text> WeeklyButtonText;
  Ref<quillon::LeaderboardController> LeaderboardController;  ///< enters itself
  Ref<LeaderboardTabPageController> WeeklyPageController;
  Ref<Object> LeaderboardSelfItem;
  Ref<Text> CountdownText;
  Ref<Object> ClockArea;
  using Self = WeeklyLeaderboardController;
  using Members = Fields<Field<&Self::WeeklyTopPlayerController>, Field<&Self::WeeklyTopPlayers>,
                         Field<&Self::WeeklyButtonContainer>, Field<&Self::WeeklyButton>,
                         Field<&Self::WeeklyButtonText>, Field<&Self::WeeklyPageController>,
                         Field<&Self::LeaderboardSelfItem>, Field<&Self::CountdownText>, Field<&Self::ClockArea>>;

  void Initialize(std::shared_ptr<LeaderboardEntity> account);
  /// Whether its tab is there and chosen.
  bool IsSelected() const { return isWeeklyActive_ && WeeklyPageController->CurrentTab == 0; }

  struct Page {
    bool IsActive = false;  ///< there are rows to show
    bool CompetitionFinished = false;
    bool IsWinner = false;
  };
  void ChangeUI(Page page);
  void UpdateWeeklyTopPlayers();
  void Animate(bool isQuit);

  void ClickActionLevel();
  void ClickActionClaim();
  void ClickActionNext();

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override;

  bool HasGroup() const { return !leaderboardEntity_->weekly_leaderboard_items.empty(); }
  void CheckOpening();
  void SetClockArea() const;
  void SetCountdown() const;

  std::shared_ptr<LeaderboardEntity> leaderboardEntity_;
  bool isWeeklyActive_ = false;
  std::optional<std::int64_t> currentTime_;  ///< the servers'
  std::optional<float> buttonY_;             ///< where it rests
};

}  // namespace quillon
