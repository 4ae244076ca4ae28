/*
 * Leads a simulated player through up to 80 randomly chosen deeds per seed and, after each fifth,
 * puts network, server delay and clock right and compares the leaderboard record with a tally of
 * its own. The tally lives in the fixture, not in the game, so it outlasts restarts and kills.
 * Coin events are checked apart from this, the moment the event bus delivers them. One random
 * source makes the choices, so adding or moving a draw changes the whole course of a seed.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <set>

#include "competitions/leaderboard/LeaderboardRank.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/scene/World.h"
#include "events/FirebaseEvents.h"
#include "outside/LocalService.h"
#include "support/Journey.h"
#include "support/QuietHome.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

/// Plays for the week's chest at odd hours, with a bad network and a clock that is often wrong.
class AmbitiousPlayer : public testing::TestWithParam<int>, public IEventReceiver<FirebaseEvents::CurrencyGet> {
 protected:
  void Act() {
    using Deed = void (AmbitiousPlayer::*)();
    // A deed's odds are the number of times it is listed: MeetTrouble, LookAtRanks and EarnLikes
    // come up 2 times in 12, the others once. The upper bound of Int must be exclusive, or the
    // index would run past the end.
    static constexpr Deed deeds[] = {
        &AmbitiousPlayer::Pause,       &AmbitiousPlayer::Restart,         &AmbitiousPlayer::TurnClock,
        &AmbitiousPlayer::LosePower,   &AmbitiousPlayer::MeetTrouble,     &AmbitiousPlayer::MeetTrouble,
        &AmbitiousPlayer::VisitLevel,  &AmbitiousPlayer::VisitEditScreen, &AmbitiousPlayer::LookAtRanks,
        &AmbitiousPlayer::LookAtRanks, &AmbitiousPlayer::EarnLikes,       &AmbitiousPlayer::EarnLikes};
    (this->*deeds[dice_.Int(0, std::size(deeds))])();
  }

  /// With all that is wrong put right.
  void Settle() {
    player_.SetNetwork(true);
    player_.Servers().SetDelay(0);
    // Undoes the sum of the turns: after turns of 1 and 1230 it turns by -1231. The exchange also
    // zeroes the record, so EarnLikes counts again.
    if (clockOff_ != 0) player_.TurnClock(-std::exchange(clockOff_, 0));
    BeAtHome();
    player_.Wait(30);
    // A time-out is ignored here, since Check then fails on a week that is still NoSuccess.
    std::ignore = player_.Await([&] { return !Account().IsWeek(WeekState::NoSuccess); }, 5 * Player::Minute);
    player_.ClosePopups();
    player_.Wait(2);
  }

  void Check() {
    const bool isActive = Account().IsWeek(WeekState::Active), isOver = Account().IsWeek(WeekState::GiveReward);
    EXPECT_TRUE(isActive || isOver || Account().IsWeek(WeekState::Join));
    // A lower bound, not an equality, as likes_ leaves out what was earned with a wrong clock. A
    // week that isn't in the map yet counts as 0.
    if (isActive) EXPECT_GE(Account().DisplayScore(), likes_[Account().WeeklyId]);
    const LeaderboardRank& flag = *World::Find<LeaderboardRank>();
    ASSERT_EQ(flag.RankContainer->IsActive(), isActive || isOver);
    if (isActive || isOver) EXPECT_EQ(std::atoi(flag.RankText->Content().c_str()), Account().rank_weekly);
  }

  void BeAtHome() {
    // A failed ASSERT leaves only this method, and the deed that called it goes on; the test's
    // loop stops later through HasFailure.
    ASSERT_TRUE(player_.Await([] { return *MetaScene::ArePagesInitialized; }, 5 * Player::Minute));
    player_.ClosePopups();
  }

  static PlayerStart Start() {
    PlayerStart start = AtQuietHome(21);
    // The lambda copies the earlier Arrange before it takes its place, so calling quiet doesn't
    // call itself.
    start.Arrange = [quiet = start.Arrange](Game& game) {
      quiet(game);
      game.TutorialEntity->AddFeatureTutorial(std::int32_t(FeatureID::Leaderboard), TutorialStep::FeatureClicked);
    };
    return start;
  }
  LeaderboardEntity& Account() const { return *player_.Game().LeaderboardEntity; }

  Player player_{Start()};

 private:
  void Note(const std::string& deed) const {
    Log::Info("Ambitious player, week ", Account().WeeklyId, ", rank ", Account().rank_weekly, ": ", deed);
  }
  double AnyWhile() {
    static constexpr double whiles[] = {
        1, Player::Hour, Player::Day, 3 * Player::Day, 7 * Player::Day, 8 * Player::Day};
    return whiles[dice_.Int(0, std::size(whiles))];
  }

  void Pause() {
    const double seconds = AnyWhile();
    Note(JoinText("is away for ", seconds, " s"));
    dice_.Int(0, 2) == 0 ? player_.Sleep(seconds) : player_.Away(seconds);
  }
  void Restart() {
    const double seconds = AnyWhile();
    Note(JoinText("ends the game for ", seconds, " s"));
    player_.Restart(seconds);
    BeAtHome();
  }
  void TurnClock() {
    // One turn in four is multiplied: 8 days become 9840 days, almost 27 years.
    const double far = dice_.Int(0, 4) == 0 ? 1230 : 1;  // up to 27 years: an empty battery
    const double seconds = AnyWhile() * (dice_.Int(0, 2) == 0 ? -far : far);
    Note(JoinText("turns the clock by ", seconds, " s"));
    clockOff_ += seconds;
    player_.TurnClock(seconds);
    player_.Wait(3);
  }
  void LosePower() {
    player_.Wait(3);
    Note("loses his power");
    player_.Kill();
    BeAtHome();
  }
  void MeetTrouble() {
    static constexpr const char* routes[] = {"/backend*/leaderboard/competition/group", "/backend*/user/profile",
                                             "/backend*/user/login", "/backend*/user/score/submit",
                                             "/backend*/leaderboard/limit/*"};
    const int trouble = dice_.Int(0, 3);
    Note(JoinText("meets trouble ", trouble));
    // Even odds of on and off, so this trouble can also mend the network. What is left of the
    // troubles lasts into later deeds until Settle.
    if (trouble == 0) player_.SetNetwork(dice_.Int(0, 2) == 0);
    if (trouble == 1) player_.Servers().SetDelay(dice_.Float(0, 8));
    if (trouble == 2) player_.Servers().Script(routes[dice_.Int(0, std::size(routes))], {500, "{}", 1});
  }
  void VisitLevel() {
    BeAtHome();
    Note("visits a level");
    player_.EnterLevel();
    if (dice_.Int(0, 2) == 0) Pause();
    player_.Tap("TopView/Back");
  }
  void VisitEditScreen() {
    BeAtHome();
    Note("visits the edit screen");
    player_.Tap("EditIcon/Inner");
    player_.Idle();
    if (dice_.Int(0, 2) == 0) Pause();
    player_.Tap("BackPlace/Back");
  }
  void LookAtRanks() {
    BeAtHome();
    Note("looks at the ranks");
    player_.Tap("LeaderboardIcon/Inner");
    player_.Wait(dice_.Int(0, 4));
    // Popups stay open on this way out; the next BeAtHome closes them.
    if (!Account().IsWeek(WeekState::GiveReward) || !player_.CanTap("Shelf/Go")) return;
    Note("goes on to the next week");
    likes_.erase(Account().WeeklyId);  // if the clock is set back, he begins it anew
    player_.Tap("Shelf/Go");
    player_.Wait(dice_.Int(0, 5));
  }
  void EarnLikes() {
    player_.Wait(3);
    const int likes = dice_.Int(10, 900);
    Note(JoinText("earns ", likes, " likes"));
    // With 300 likes earned at the right time and 200 under a wrong clock, the tally is 300, and a
    // score of 300 or 500 passes.
    if (Account().IsWeek(WeekState::Active) && clockOff_ == 0) likes_[Account().WeeklyId] += likes;
    player_.Game().MainCurrencyEntity->ChangeLikes(likes, {.Trigger = "test"});
  }

  void OnEvent(FirebaseEvents::CurrencyGet e) override {
    // Ids are never removed from the set, so a second coin event for the same week fails even
    // after a restart or a clock set back.
    if (e.Type == CurrencyType::Coin && e.Trigger.starts_with("weekly_leaderboard"))
      EXPECT_TRUE(chests_.insert(Account().WeeklyId).second) << Account().WeeklyId << " was won twice";
  }

  Random dice_{std::uint64_t(FirstSeed() + GetParam())};
  double clockOff_ = 0;
  std::map<std::string, int> likes_;  ///< that he has won at least, by week
  std::set<std::string> chests_;
};

TEST_P(AmbitiousPlayer, HasWhatHeHasWonInAWeekAndEachChestOnce) {
  // Registers in later runs too, as Restart and Kill end the run that the first registration
  // belongs to.
  player_.InEveryRun([this] { EventBus<>::Register(*this); });
  BeAtHome();
  player_.Tap("LeaderboardIcon/Inner");
  player_.Tap("Save");
  ASSERT_TRUE(player_.Await([&] { return Account().IsWeek(WeekState::Active); }));
  player_.Idle();
  for (int deed = 1; deed <= 80 && !HasFailure(); deed++) {
    Act();
    // Checks come after deeds 5, 10 and so on, 16 in all if nothing fails.
    if (deed % 5 != 0 || HasFailure()) continue;
    Settle();
    Check();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, AmbitiousPlayer, testing::Range(0, 2));

}  // namespace
}  // namespace quillon
