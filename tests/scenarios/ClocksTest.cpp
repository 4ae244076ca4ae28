/*
 * Runs a simulated player through clocks that jump, zones that change and schedules that are sent
 * anew, and checks what becomes of seasons, gold passes, streaks, bought time and joined hours. A
 * test builds a PlayerStart, lets Player run the game from it, changes records directly or by
 * taps, turns the clock and mostly calls Settle before it looks. Turns add up within one Player,
 * so he is back at the right time only when they sum to zero. Restart, Reboot, TurnClock, Away and
 * Sleep aren't interchangeable, since the game has different means to tell a wrong clock from
 * passed time in each. TimeTraveller and LaptopOwners are seeded random walks that keep their own
 * books and hold the game against them.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <memory>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "competitions/firework/FireworkRainController.h"
#include "config/RemoteValues.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/vesk/collect/TimeCorrectionService.h"
#include "data/Game.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "events/CommonEvents.h"
#include "features/FeatureHandler.h"
#include "outside/LocalService.h"
#include "program/GameController.h"
#include "scenarios/Ledger.h"
#include "seasonpass/SeasonLook.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "support/QuietHome.h"
#include "support/Seeds.h"

// What a clock, a time zone or a schedule can do to a player that isn't as it was.
namespace quillon {
namespace {

constexpr double Year = 365 * Player::Day;
// Rounds are counted from these. With 27 days of season and one of pause a round takes 28 days,
// and the StartSeconds 1798416000 in the records further down is FirstRounds plus 39 such rounds.
constexpr std::int64_t FirstRounds = 1'704'067'200, FirstFireworks = 1'704'326'400;  ///< as they are shipped

FeatureRuntimeData& Feature(FeatureID id) { return FeatureHandler::GetFeatureHandlerWithId(id)->FeatureRuntimeData; }

/// On a Friday on which everything runs: the season with its gold pass, three wins in a row, an hour of fireworks.
PlayerStart InTheMidstOfEverything() {
  // The date lies 11 days and 10 hours into a season of 27 days. Offsets in the tests rely on it:
  // 16 days more fall into the pause, 17 or 28 days more into the next round, 20 days less into
  // the round before.
  PlayerStart start = AtQuietHome(24);
  start.Date = "2027-01-08T10:00:00Z";
  // The capture copies the old Arrange before the new one is assigned, so the quiet home is still
  // set up first. By reference the lambda would call itself without end.
  start.Arrange = [quiet = start.Arrange](Game& game) {
    quiet(game);
    game.LeaderboardEntity->NameChanged("Mia");
  };
  return start;
}

/// Until the season's art is there, and all rounds have found their place.
void Settle(Player& player) {
  // Popups are closed last, because they may still come up during the wait, and one left open
  // could be in the way of the next tap.
  ComeHome(player);
  player.Wait(4);
  player.ClosePopups();
}

/// By a clock that shows so many days more, after the device was off.
void StartAgain(Player& player, double days = 0) {
  // With 0 days the device is just switched off and on, which shows what comes back from the saved
  // records alone. Settle belongs to it, as the callers look at seasons and icons at once.
  player.Reboot(days * Player::Day);
  Settle(player);
}

// Takes no player, since the controller is static and works on the game that is running. The 30
// points are the mark that later checks look for, so a change here must be carried to
// TimeTraveller and to the tests that expect 30.
void JoinFireworks() {
  FireworkRainController::JoinCompetition();
  FireworkRainController::AddPoints(30);
}

void TakePartInAllButFireworks(Player& player) {
  Settle(player);
  // A failed ASSERT leaves only this function, not the test that called it. The wait is needed
  // because the next line dereferences the season's entity.
  ASSERT_TRUE(player.Await([&] { return player.Game().ActiveSeason->Available; }));
  SeasonPassItemEntity& season = *player.Game().ActiveSeason->SeasonPassItemEntity;
  season.Point = 7;
  // Claims are written into the record without handing out the rewards, so they change no coins.
  // The state left here, one pass with paid phases 0, 1 and 2 taken and five hours of joker, is
  // also what TimeTraveller's counters begin with.
  season.ClaimedRegularPhases = season.ClaimedPaidPhases = {0, 1, 2};
  season.ArrangePayStatus(true);
  FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->AddPoints(3, FeatureHandler::AddWaiting::No);
  player.Game().TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedJoker, 5 * 3'600'000, "test");
  player.Wait(2);
}

void TakePartInEverything(Player& player) {
  TakePartInAllButFireworks(player);
  JoinFireworks();
  player.Wait(2);
}

// Gives the live record and not a copy, so tests write through it even with a const Player. It
// needs a season that is available; after a restart it has to be asked again rather than kept as a
// reference.
SeasonPassItemEntity& Season(const Player& player) { return *player.Game().ActiveSeason->SeasonPassItemEntity; }

/// In hours.
double RestOfUnlimitedJoker(const Player& player) {
  const auto& joker = *player.Game().TimedBoosterEntity->GetTimedBoosterEntity(PreBoosterType::Joker);
  // Measured against the device's clock as it stands now, so a turned clock shows here until the
  // game has moved the end along with it. A booster that isn't active counts as 0, whatever end
  // its record still holds.
  return joker.Active ? double(joker.EndTimeStampMs - Time::Device().UtcMilliseconds()) / 3'600'000 : 0;
}

/// All that can't be had again once it is lost.
std::map<std::string, std::int64_t> Belongings(const Player& player) {
  const Game& game = player.Game();
  const Goods goods = Goods::InRecords(game);
  const ActiveSeason& season = *game.ActiveSeason;
  // Without an available season an empty entity stands in, so pass, points and claims read as
  // those of a fresh record and nothing is dereferenced. The reference binds to one of the two
  // without a copy.
  const SeasonPassItemEntity none, &saved = season.Available ? *season.SeasonPassItemEntity : none;
  const FeatureRuntimeData &streak = Feature(FeatureID::Streak), &fireworks = Feature(FeatureID::FireworkRain);
  // An hour that is over but won, with its chest not yet opened, isn't lost. Without this a clock
  // that ends the hour early would look like a loss.
  const bool isChestWaiting =
      FireworkRainController::IsFeatureFinishedAndNotClaimedReward() && FireworkRainController::IsWinner();
  return {{"coins", goods.Coins},
          {"stars", goods.Stars},
          {"likes", goods.Likes},
          {"gems", goods.Gems},
          {"boosters", goods.AllBoosters()},
          {"level", player.Level()},
          {"coins in the piggy bank", game.RewardMechanicEntity->PiggyBank.CurrentPiggyPoint},
          {"season", season.Available && saved.IsInsideInterval()},
          {"gold pass", saved.IsPaid},
          {"season's points", saved.EarnedPoints()},
          {"season's claims", std::ssize(saved.ClaimedRegularPhases) + std::ssize(saved.ClaimedPaidPhases)},
          {"streak", streak.State == FeatureState::Active},
          {"wins in a row", streak.FeatureEntity->Points},
          {"fireworks", fireworks.State == FeatureState::Started || isChestWaiting},
          {"points in fireworks", fireworks.FeatureEntity->Points}};
}

// Only a decrease fails, because a win or a claim on the way may add something. Where an exact
// value matters, as against gifts given twice, the tests compare it themselves.
void ExpectNoLessThan(const std::map<std::string, std::int64_t>& before, const Player& player) {
  const auto now = Belongings(player);
  for (const auto& [thing, count] : before) EXPECT_GE(now.at(thing), count) << thing;
}

// One start, or one hour, by a clock or a schedule that is wrong.

struct Mishap {
  const char* Name;
  // In seconds. It is applied at one reboot and taken back at the next, so a mishap always ends at
  // the right time.
  double ClockOff = 0;
  int ZoneHours = 0;
  PlayerStart::Pairs Remote;
  bool Wins = false;
};

// GoogleTest finds this by argument-dependent lookup, so it has to stay in the namespace of
// Mishap. Failures then show the name instead of the raw bytes of the struct.
void PrintTo(const Mishap& mishap, std::ostream* out) { *out << mishap.Name; }

class Mishaps : public testing::TestWithParam<Mishap> {};

TEST_P(Mishaps, CostNothing) {
  const Mishap& mishap = GetParam();
  Player player(InTheMidstOfEverything());
  TakePartInEverything(player);
  const auto before = Belongings(player);
  // Each of the three is 0 or 1, so the sum is 3 only if all of them are running. Otherwise the
  // comparison at the end would pass without having anything to lose.
  ASSERT_EQ(before.at("fireworks") + before.at("streak") + before.at("season"), 3);

  const double start = player.SecondsPlayed();
  // Schedules and zone are set before the reboot, so that the very first start by the wrong clock
  // already meets them.
  for (const auto& [key, json] : mishap.Remote) player.SetRemote(key, json);
  player.SetZone(mishap.ZoneHours);
  player.Reboot(mishap.ClockOff);
  Settle(player);
  if (mishap.Wins) WinAndComeHome(player);
  // Whatever the key, it gets the season's shipped start. That fits the one key that the mishaps
  // send; one that moves the fireworks would need FirstFireworks here.
  for (const auto& [key, json] : mishap.Remote)
    player.SetRemote(key, JoinText(R"({"StartSeconds": )", FirstRounds, "}"));
  player.SetZone(0);
  player.Reboot(-mishap.ClockOff);
  Settle(player);
  // The joined hour really passes while the test plays, so the points and the state of the
  // fireworks may only be demanded while some of it is left. The turns of the clock cancel out and
  // don't count.
  ASSERT_LT(player.SecondsPlayed() - start, 50 * Player::Minute) << "the hour of fireworks runs on";
  ExpectNoLessThan(before, player);
  EXPECT_TRUE(player.Game().TimedBoosterEntity->GetTimedBoosterEntity(PreBoosterType::Joker)->Active);
  // Exactly 3, not just 3 or more: a win by the wrong clock belongs to the round which that clock
  // showed and must not be added to the streak that runs now.
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "3");
}

// The season sent to begin later starts at 1799500000, about 27 hours after the player's date, so
// by its schedule the season that he is playing hasn't begun. The mishap at -20 days lands in the
// round before, the one at 16 days in the single day between two rounds.
INSTANTIATE_TEST_SUITE_P(
    , Mishaps,
    testing::Values(Mishap{.Name = "a flat battery", .ClockOff = -7 * Year},
                    Mishap{.Name = "a day back", .ClockOff = -Player::Day},
                    Mishap{.Name = "a win in the round before", .ClockOff = -20 * Player::Day, .Wins = true},
                    Mishap{.Name = "the pause of the season", .ClockOff = 16 * Player::Day},
                    Mishap{.Name = "a win in the year 2040", .ClockOff = 13 * Year, .Wins = true},
                    Mishap{.Name = "Tokyo", .ZoneHours = 9}, Mishap{.Name = "Los Angeles", .ZoneHours = -8},
                    Mishap{.Name = "a season that is sent to begin later",
                           .Remote = {{"ql_season_pass_config", R"({"StartSeconds": 1799500000})"}}}));

/// Lives between two clocks, with a schedule that is moved about. From each journey he comes home to the right time,
/// and holds what he has against what he had.
class TimeTraveller : public testing::TestWithParam<int> {
 protected:
  void Note(const std::string& deed) { Log::Info("Time traveller: ", deed); }

  void SetOff(double seconds, bool restarts) {
    Note(JoinText(restarts ? "starts" : "sets his clock", " ", std::llround(seconds), " s off"));
    // Offsets are given from the right time, but the clock can only be turned from where it
    // stands. With off_ at 3600 and a new offset of -60 the turn is -3660, and off_ is -60
    // afterwards.
    const double turn = seconds - std::exchange(off_, seconds);
    restarts ? TurnClockBetweenStarts(turn) : TurnClockSomewhere(turn);
    // Back at the right time the restriction ends, and the device may be switched off again
    // between starts.
    if (off_ == 0) staysOn_ = false;
    Settle(player_);
  }
  void TurnClockBetweenStarts(double seconds) {
    // The first argument of Restart is time that passes, the second a turn of the clock, so here
    // no time passes. While staysOn_ holds it is always Restart, which leaves the device on. The
    // dice are thrown before staysOn_ is asked, so each seed keeps its sequence.
    dice_.Int(0, 2) == 0 || staysOn_ ? player_.Restart(0, seconds) : player_.Reboot(seconds);
  }
  /// In the open game, wherever he is in it.
  void TurnClockSomewhere(double seconds) {
    const std::string wayBack = GoSomewhere();
    dice_.Int(0, 3) == 0 ? player_.Away(0, seconds) : player_.TurnClock(seconds);
    // Hands him an hour right after the turn, before the game has had a moment to notice the new
    // clock. That is the hardest time to give an end to bought time.
    if (dice_.Int(0, 3) == 0) GetTime();
    player_.Wait(dice_.Int(0, 4));
    if (wayBack.empty()) return;
    player_.ClosePopups();
    player_.Tap(wayBack);
  }
  /// Returns the button that leads home again.
  std::string GoSomewhere() {
    switch (dice_.Int(0, 5)) {
      case 0:
        player_.ClosePopups();  // he may be thanked for a gold pass
        if (!player_.CanTap("SeasonIcon/Inner")) return "";
        Note("opens the season");
        player_.Tap("SeasonIcon/Inner");
        return "";
      case 1:
        Note("is in a level");
        player_.EnterLevel();
        return "TopView/Back";
      case 2:
        Note("is in the edit screen");
        player_.ClosePopups();
        player_.Tap("EditIcon/Inner");
        player_.Idle();
        return "BackPlace/Back";
      default:
        return "";
    }
  }
  void Travel(int hours) {
    Note(JoinText("goes to UTC", hours < 0 ? "" : "+", hours));
    player_.SetZone(hours);
  }
  /// By so many seconds from where it was, for the next start.
  void MoveSchedules(std::int64_t seconds) {
    Note(JoinText("is sent schedules that are ", seconds, " s later"));
    player_.SetRemote("ql_season_pass_config", JoinText(R"({"StartSeconds": )", FirstRounds + seconds, "}"));
    player_.SetRemote("ql_firework_rain", JoinText(R"({"StartSeconds": )", FirstFireworks + seconds, "}"));
    VeskStreakConfig streak = streak_;
    streak.StartSeconds += seconds;
    player_.SetRemote("ql_streak_config", ToJson(streak));
  }
  /// For the next start, by somebody who is trying things.
  void ChangeSeason(int days, bool isOn) {
    Note(JoinText("is sent seasons of ", days, " days", isOn ? "" : ", which are off"));
    player_.SetRemote("ql_season_pass_config", JoinText(R"({"DurationSeconds": )", days * 86'400,
                                                        R"(, "SeasonPassItem": {"Enabled": )", isOn, "}}"));
  }
  // Schedules and zone come first, so that a restart in SetOff already runs by them; if SetOff
  // only turns the clock in the open game, the schedules wait for a later start. Purchases and
  // claims come last and are made by the wrong clock.
  void Wander() {
    if (dice_.Int(0, 4) == 0) ChangeSeason(dice_.Int(3, 60), dice_.Int(0, 2) == 0);
    if (dice_.Int(0, 3) == 0) Travel(dice_.Int(-12, 15));
    if (dice_.Int(0, 3) == 0) MoveSchedules(dice_.Int(-30, 30) * std::int64_t(Player::Day));
    // From a minute to thirty years, each order of magnitude as often.
    const double far = std::pow(30 * Year / Player::Minute, dice_.Float()) * Player::Minute;
    SetOff(dice_.Int(0, 2) == 0 ? far : -far, dice_.Int(0, 3) > 0);
    if (dice_.Int(0, 5) == 0) WinAndComeHome(player_);
    if (dice_.Int(0, 2) == 0) BuyGoldPass();
    if (dice_.Int(0, 2) == 0) GetTime();
    if (dice_.Int(0, 2) == 0) PlaySeason();
    if (dice_.Int(0, 2) == 0) JoinHour();
  }
  void JoinHour() {
    // He joins once in all his journeys, because the check of the time left knows just one
    // beginning.
    if (hourBegan_ || !FireworkRainController::IsActive()) return;
    Note("joins the fireworks");
    JoinFireworks();
    // Kept in seconds of play, which no turned clock can falsify. The time that the hour must have
    // left is reckoned from this.
    hourBegan_ = player_.SecondsPlayed();
    // Joined by a wrong clock, the hour can only be carried over while the device stays on and its
    // uptime links the two clocks.
    staysOn_ = off_ != 0;
  }
  void BuyGoldPass() {
    if (!IsGoldPassOnSale()) return;
    Note("buys a gold pass");
    Season(player_).ArrangePayStatus(true);
    passes_++;
    if (dice_.Int(0, 2) == 0) return;
    Note("takes its welcome gift");
    Season(player_).IsPaidAnimationWaiting = false;
    // The rule for all paid rewards here: no phase may give its reward more often than passes were
    // bought. A phase that wasn't counted yet starts at 0 in the map, so its first claim makes it
    // 1.
    if (Season(player_).PerformClaim(0, SeasonTrack::Paid)) EXPECT_LE(++paidRewards_[0], passes_);
    SaveManager::SaveSeasonPassEntity();
  }
  void GetTime() {
    Note("is given an hour");
    player_.Game().TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedJoker, 3'600'000, "test");
    hours_++;
  }
  void PlaySeason() {
    // He may be in a pause or have been sent seasons that are switched off, and then there is
    // nothing to win.
    if (!player_.Game().ActiveSeason->Available || !Season(player_).IsInsideInterval()) return;
    Note("wins rewards of the season");
    Season(player_).Point += dice_.Int(1, 10);
    ClaimSeason();
  }
  void ClaimSeason() {
    for (const SeasonTrack track : {SeasonTrack::Free, SeasonTrack::Paid}) {
      for (const std::int32_t phase : Season(player_).GetUnclaimedRewardsFinishPhases(nullptr, track)) {
        Season(player_).PerformClaim(phase, track);
        if (track == SeasonTrack::Paid) EXPECT_LE(++paidRewards_[phase], passes_) << phase;
      }
    }
    SaveManager::SaveSeasonPassEntity();
    player_.Wait(1);
  }
  // Zone, starts and length of the season are put back before the restart, since the schedules
  // only count from the next start on. Claiming needs the season that runs at the right time, so
  // it follows the restart.
  void ComeBack() {
    Travel(0);
    MoveSchedules(0);
    ChangeSeason(27, true);
    SetOff(0, /*restarts=*/true);
    ClaimSeason();  // what he has won in another season is his first
    player_.Wait(3);
  }

  Player player_{InTheMidstOfEverything()};
  Random dice_{std::uint64_t(FirstSeed() + GetParam())};
  double off_ = 0;
  std::optional<double> hourBegan_;  ///< that of fireworks, after so many seconds of play
  bool staysOn_ = false;  ///< his device: nobody could tell a wrong clock under which he joined from time that passed
  VeskStreakConfig streak_;
  int passes_ = 1, hours_ = 5;                                       ///< that he has ever got
  // These and the two counters above must agree with TakePartInAllButFireworks, which leaves one
  // pass, five hours and the paid phases 0, 1 and 2 taken. The test clears passes and rewards for
  // players who start without a pass.
  std::map<std::int32_t, int> paidRewards_{{0, 1}, {1, 1}, {2, 1}};  ///< how often he has got those of each phase
};

TEST_P(TimeTraveller, NeverHasLessThanBefore) {
  TakePartInAllButFireworks(player_);
  // Two bits of the parameter choose the start. Of 0 to 5, the values 0, 1, 4 and 5 join the
  // fireworks at once, and 1, 3 and 5 have no gold pass, so each of the four combinations occurs.
  if (GetParam() / 2 % 2 == 0) JoinHour();
  streak_ = *Remote<VeskStreakConfig>();
  if (GetParam() % 2 == 1) {
    Season(player_).IsPaid = false;
    Season(player_).ClaimedPaidPhases.clear();
    // The pass is also listed outside the season's own record. If it stayed there, the player
    // would still own one while passes_ says 0.
    player_.Game().SeasonPassEntity->GoldPasses.clear();
    paidRewards_.clear(), passes_ = 0;
    SaveManager::SaveSeasonPassEntity();
  }
  auto before = Belongings(player_);
  for (int journey = 0; journey < 8 && !HasFailure(); journey++) {
    SCOPED_TRACE(JoinText("journey ", journey));
    for (int stations = dice_.Int(1, 4); stations > 0; stations--) Wander();
    ComeBack();
    if (player_.SecondsPlayed() > 50 * Player::Minute) break;  // the hour of fireworks runs on
    // A pass that he bought on the journey, by whatever clock, has to be there at the right time
    // too, though he didn't own it when he set off.
    before["gold pass"] = passes_ > 0;
    if (hourBegan_) {
      before["fireworks"] = 1;
      // JoinFireworks gives 30 points, so that many are due even if he joined after the last
      // comparison.
      before["points in fireworks"] = std::max<std::int64_t>(before["points in fireworks"], 30);
      // The seconds that a start takes don't count if the clock was set back while the device was off.
      EXPECT_NEAR(double(FireworkRainController::GetCompetitionTimeLeft()),
                  *hourBegan_ + Player::Hour - player_.SecondsPlayed(), 5 * Player::Minute);
    }
    // At most 50 minutes have been played, so less than one of the hours that he was given can be
    // used up. The upper bound allows 0.01 hours, or 36 seconds, and catches a clock that makes
    // bought time grow.
    EXPECT_GE(RestOfUnlimitedJoker(player_), hours_ - 1);
    EXPECT_LE(RestOfUnlimitedJoker(player_), hours_ + 0.01);
    ExpectNoLessThan(before, player_);
    // What a journey added becomes the measure for the next one, so it can't be lost later without
    // notice.
    before = Belongings(player_);
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, TimeTraveller, testing::Range(0, 6));

// A clock that goes on without the game, or is set under its feet.

void ExpectTheDevicesTime() {
  const double device = double(Time::Device().UtcMilliseconds());
  // All of these are milliseconds, so the game may differ from the device by 0.3 seconds and the
  // correction service by 3.
  EXPECT_NEAR(Game::CurrentTime(), device, 300);
  EXPECT_NEAR(double(TimeCorrectionService::GetTimeMillis()), device, 3000);
}

TEST(Clocks, AfterANightWithTheWindowOpenItIsMorning) {
  PlayerStart start = AtQuietHome(24);
  start.Date = "2027-01-23T20:00:00Z";  // the season's last evening
  Player player(start);
  Settle(player);
  player.Game().RewardMechanicEntity->DailyGift.ClaimTimeSecond = std::int64_t(Game::CurrentTimeLocal()) / 1000;
  player.Wait(1);
  ASSERT_FALSE(player.CanTap("DailyGiftIcon/Inner"));
  player.Sleep(30 * Player::Hour);
  player.Wait(5);
  ExpectTheDevicesTime();
  EXPECT_TRUE(player.CanTap("DailyGiftIcon/Inner"));
  ASSERT_TRUE(player.CanTap("SeasonIcon/Inner"));
  // He begins 26 days and 20 hours into the round. Thirty hours later the next one has been
  // running for 2 hours, so of its 27 days a few seconds less than 26 days and 22 hours are left.
  EXPECT_EQ(player.TextAt("SeasonIcon/Inner/Sign/Countdown"), "26d 21h");
}

TEST(Clocks, OneThatIsSetBackStopsNothing) {
  Player player(AtQuietHome(24));
  Settle(player);
  Heard<CommonEvents::UpdateTickSecond> seconds;
  Heard<CommonEvents::UpdateTickMinute> minutes;
  for (const double back : {Player::Hour, 7 * Year}) {
    // Only ticks after the jump may count. A timer that waited for its old time to come round
    // again would stay silent for an hour, or for seven years.
    seconds.Events.clear(), minutes.Events.clear();
    // The hour goes back while the game is away, the seven years while it is open, so both the
    // return to the game and its running loop are tried.
    back < Player::Day ? player.Away(-back) : player.TurnClock(-back);
    player.Wait(3);
    EXPECT_GE(seconds.Events.size(), 2u);
    EXPECT_GE(minutes.Events.size(), 1u);
    EXPECT_NEAR(Game::CurrentTime(), double(Time::Device().UtcMilliseconds()), 300);
  }
}

TEST(Clocks, OneThatIsSetIntoAnotherRoundChangesTheStreaksIcon) {
  Player player(InTheMidstOfEverything());
  Settle(player);
  FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->AddPoints(3, FeatureHandler::AddWaiting::No);
  StartAgain(player);
  const auto wins = [&] { return player.TextAt("StreakIcon/Inner/Wins"); };
  ASSERT_EQ(wins(), "3");
  const VeskStreakConfig rounds = *Remote<VeskStreakConfig>();
  const double period = double(rounds.DurationSeconds + rounds.IntervalSeconds);
  // The turns add up to four rounds ahead, 0, four rounds behind and 0 again. Whole periods keep
  // the place within a round, so it is the round alone that changes.
  for (const double turn : {4 * period, -4 * period, -4 * period, 4 * period}) {
    player.TurnClock(turn);
    player.Wait(3);
    // In the other rounds only agreement between icon and record is asked for, as the icon has to
    // be redrawn without a restart. Back in his own round he must have the 3 again.
    EXPECT_EQ(wins(), std::to_string(Feature(FeatureID::Streak).FeatureEntity->Points)) << turn;
  }
  EXPECT_EQ(wins(), "3");
}

TEST(Clocks, TheChallengeIsTodaysWithoutTheServers) {
  auto asked = [](Player& player) {
    return std::ranges::count_if(player.Servers().Asked(),
                                 [](const ServiceRequest& one) { return one.Path.ends_with("/user/info"); });
  };
  PlayerStart start = AtQuietHome(12);
  start.Date = "2027-01-14T10:00:00Z";
  Player player(start);
  auto winToday = [&](int day) {
    player.ClosePopups();
    player.Tap("DailyChallenge/Challenge");
    player.Win();
    player.ClosePopups();
    EXPECT_TRUE(player.Game().UserEntity->DailyChallengeEntity.IsDailyChallengeDayCompleted(day, 1, 2027)) << day;
  };
  winToday(14);
  player.SetNetwork(false);
  // A day passes in three ways one after the other: between two starts, with the game in the
  // background, and with the device asleep. Each must bring a new challenge without any answer
  // from a server.
  player.Restart(Player::Day);
  winToday(15);
  player.Away(Player::Day);
  winToday(16);
  player.Sleep(Player::Day);
  player.Wait(1);
  winToday(17);

  // Counted before the network returns, so that only requests made afterwards can satisfy the
  // check below.
  const auto before = asked(player);
  player.SetNetwork(true);
  player.Wait(15);
  EXPECT_GT(asked(player), before) << "the network is back";
}

TEST(Clocks, OneThatIsPutRightInTheOpenGameBringsTodaysChallenge) {
  PlayerStart start = AtQuietHome(12);
  start.Date = "2027-01-14T10:00:00Z";
  Player player(start);
  Settle(player);
  // The start long ago gives the game a wrong day that no server corrects. The turn forward then
  // happens in the open game, which has to exchange the challenge without a restart.
  player.Reboot(-27 * Year);  // the built-in servers have the device's clock
  Settle(player);
  player.TurnClock(27 * Year);
  Settle(player);
  player.Tap("DailyChallenge/Challenge");
  player.Win();
  player.ClosePopups();
  EXPECT_TRUE(player.Game().UserEntity->DailyChallengeEntity.IsDailyChallengeDayCompleted(14, 1, 2027));
}

// What was bought or given by a wrong clock.

/// Two phases, with all that their rewards give.
void PlayTheSeason(const Player& player) {
  // Sets the values rather than adding to them, so a second call in the same round changes
  // nothing. The claims mark the rewards as taken without giving any, and it is saved at once
  // because a restart usually follows.
  Season(player).Point = 7;
  Season(player).ClaimedRegularPhases = {0, 1, 2};
  if (Season(player).IsPaid) Season(player).ClaimedPaidPhases = {0, 1, 2};
  SaveManager::SaveSeasonPassEntity();
}

class GoldPass : public testing::TestWithParam<std::tuple<double, bool>> {};

TEST_P(GoldPass, ThatWasPaidByAWrongClockServesTheSeasonThatRunsAndNoOther) {
  const auto& [days, hasPlayed] = GetParam();
  PlayerStart start = AtQuietHome(24);
  start.Date = "2027-01-08T10:00:00Z";
  Player player(start);
  Settle(player);
  // Having played without a pass leaves 7 points and the free claims in the season's own round.
  // They must still be there when a pass from elsewhere arrives, while a player who did nothing
  // must come back to 0 points.
  if (hasPlayed) PlayTheSeason(player);
  StartAgain(player, days);
  ASSERT_FALSE(Season(player).IsPaid);
  Season(player).ArrangePayStatus(true);
  PlayTheSeason(player);
  for (int turn = 0; turn < 2; turn++) {  // there and back again
    StartAgain(player, -days);
    ASSERT_TRUE(player.Await([&] { return Season(player).IsInsideInterval() && Season(player).IsPaid; })) << turn;
    // The three paid rewards were taken by the wrong clock. The pass brings its claims along, or
    // they could be taken a second time in this round.
    EXPECT_EQ(Season(player).ClaimedPaidPhases, (std::vector{0, 1, 2})) << "nothing is given twice";
    EXPECT_EQ(Season(player).Point, hasPlayed ? 7 : 0);
    if (turn == 0) StartAgain(player, days);
  }
  PlayTheSeason(player);
  // The pass has served its round by now, so the next round, 28 days later, starts without one.
  StartAgain(player, 28);
  EXPECT_FALSE(Season(player).IsPaid);
}

INSTANTIATE_TEST_SUITE_P(, GoldPass, testing::Combine(testing::Values(-30., -365., 365.), testing::Bool()));

TEST(Clocks, ASecondGoldPassThatWasPaidByAClockAheadServesTheNextRound) {
  for (const std::size_t rewards : {1, 3}) {  // that it has given by then
    SCOPED_TRACE(rewards);
    Player player(InTheMidstOfEverything());
    // Returns whether the round that this turn leads to has a pass.
    const auto turn = [&](double days) {
      StartAgain(player, days);
      return Season(player).IsPaid;
    };
    Settle(player);
    Season(player).ArrangePayStatus(true);
    PlayTheSeason(player);
    ASSERT_FALSE(turn(365));
    Season(player).PerformClaim(0, SeasonTrack::Paid);
    Season(player).ArrangePayStatus(true);
    if (rewards == 3) PlayTheSeason(player);
    // The first pass is met again at home. The second goes to the round after it and takes along
    // as many claims as it has given, 1 or 3. One more round later both are used up.
    EXPECT_TRUE(turn(-365));
    EXPECT_TRUE(turn(28));
    EXPECT_EQ(Season(player).ClaimedPaidPhases.size(), rewards);
    PlayTheSeason(player);
    EXPECT_FALSE(turn(28));

    // A clock that was behind for a while gives no old pass to the new season, which could then not be bought.
    turn(-28);
    EXPECT_FALSE(turn(28));
  }
}

TEST(Clocks, AGoldPassServesNoLaterRoundAtWhichThePlayerHasOnlyLooked) {
  // By a clock that was so many days ahead for a moment, so many days before he paid.
  for (const auto& [ahead, before] : {std::pair{17., 0.}, {365., 0.}, {365., 28.}}) {
    SCOPED_TRACE(JoinText(ahead, " days ahead, ", before, " days before"));
    Player player(InTheMidstOfEverything());
    Settle(player);
    StartAgain(player, ahead);
    StartAgain(player, -ahead);
    if (before > 0) StartAgain(player, before);
    Season(player).ArrangePayStatus(true);
    PlayTheSeason(player);
    StartAgain(player, ahead - before);
    EXPECT_EQ(Season(player).Point, 0);
    EXPECT_FALSE(Season(player).IsPaid) << "a pass with nothing left to give, and no other can be bought";
  }
}

TEST(Clocks, AGoldPassOutlastsARoundInWhichOnlyGiftsWereTaken) {
  Player player(InTheMidstOfEverything());
  Settle(player);
  Season(player).ArrangePayStatus(true);
  player.Tap("SeasonIcon/Inner");
  // Opening the season gives the welcome gift, paid phase 0. With the free phase 0 these are gifts
  // for which nothing had to be won, so the pass doesn't count as used and goes on to the next
  // round.
  ASSERT_TRUE(player.Await([&] { return Season(player).ClaimedPaidPhases == std::vector{0}; }));
  player.Wait(3);  // until all locks are open
  player.Tap("Free/Claim");
  ASSERT_TRUE(player.Await([&] { return Season(player).ClaimedRegularPhases == std::vector{0}; }));
  StartAgain(player, 28);
  EXPECT_TRUE(Season(player).IsPaid);
}

TEST(Clocks, RoundsOfTheSeasonThatRunAtOnceAreOne) {
  Player player(InTheMidstOfEverything());
  Settle(player);
  PlayTheSeason(player);
  // The clock is ahead while seasons of two months are tried out. One of them runs today as well.
  player.SetRemote("ql_season_pass_config", R"({"StartSeconds": 1799107200, "DurationSeconds": 5184000})");
  StartAgain(player, 30);
  ASSERT_EQ(Season(player).Point, 0);
  Season(player).ArrangePayStatus(true);
  PlayTheSeason(player);
  player.SetRemote("ql_season_pass_config", R"({"IsDefault": true})");
  StartAgain(player, -30);
  // Seven points from each of the two records, since rounds that overlap are merged and not
  // replaced by one another.
  EXPECT_EQ(Season(player).Point, 14);
  EXPECT_EQ(Season(player).ClaimedRegularPhases, (std::vector{0, 1, 2}));
  EXPECT_TRUE(Season(player).IsPaid);
}

TEST(Clocks, ASecondGoldPassThatIsDeliveredInARoundServesTheNext) {
  Player player(InTheMidstOfEverything());
  Settle(player);
  for (int pass = 0; pass < 2; pass++) Season(player).ArrangePayStatus(true);
  for (const bool isPaid : {true, true, false}) {
    EXPECT_EQ(Season(player).IsPaid, isPaid);
    // The parentheses matter: the bool becomes a size, so true gives one element of value 0, which
    // is phase 0, and false gives an empty list. Braces would make it an element.
    EXPECT_EQ(Season(player).ClaimedPaidPhases, std::vector<std::int32_t>(isPaid)) << "the welcome gift of each";
    PlayTheSeason(player);
    StartAgain(player, 28);
  }
}

/// Of a round that was over for a day when his battery was empty. He claims what waits there as soon as he can.
std::int32_t CoinsOfFinishedSeason(const std::function<void(Player&)>& startInBetween) {
  Player player(InTheMidstOfEverything());
  Settle(player);
  Season(player).ArrangePayStatus(true);
  // Seven points and no claims, so that the rewards are still waiting when the round ends.
  Season(player).Point = 7;
  SaveManager::SaveSeasonPassEntity();
  // This leads 10 hours into the next round. The coins are counted after it, so that only what is
  // claimed from the finished round, and what the mishap does to it, shows in the result.
  StartAgain(player, 17);
  const std::int32_t coins = player.Coins();
  startInBetween(player);
  Settle(player);
  player.Tap("SeasonIcon/Inner");
  player.Tap("ClaimAll");
  player.Idle();
  EXPECT_EQ(Season(player).Point, 0) << "the next round";
  StartAgain(player);
  return player.Coins() - coins;
}

TEST(Clocks, AStartLongAgoTakesNoRewardsOfAFinishedSeason) {
  // The same course without any mishap sets the measure. The 175 are pinned as well, so that a
  // fault common to all the runs would be noticed.
  const std::int32_t due = CoinsOfFinishedSeason([](Player&) {});
  EXPECT_EQ(due, 50 + 25 + 100);
  for (const double seconds : {3., Player::Minute, 5 * Player::Hour}) {
    SCOPED_TRACE(seconds);
    EXPECT_EQ(CoinsOfFinishedSeason([&](Player& player) {
                // This goes back to long before FirstRounds, where no schedule has begun yet. The
                // start there must neither give the waiting rewards away nor drop them, however
                // long it lasts.
                player.Reboot(-27 * Year);
                player.Wait(std::min(seconds, Player::Minute));
                player.Sleep(seconds);
                player.TurnClock(27 * Year);
              }),
              due);
  }
  // He also wins something in the round before, and has two to claim.
  EXPECT_EQ(CoinsOfFinishedSeason([&](Player& player) {
              // From the next round 56 days back is the one before the finished one. The 7 points
              // won there add only 50 and 25, as the 100 belong to the gold pass, which has served
              // elsewhere.
              StartAgain(player, -56);
              Season(player).Point = 7;
              SaveManager::SaveSeasonPassEntity();
              StartAgain(player, 56);
              player.Tap("SeasonIcon/Inner");
              player.Tap("ClaimAll");
            }),
            due + 50 + 25)
      << "the gold pass gives nothing twice";
}

TEST(Clocks, RewardsOfASeasonThatAnOlderVersionHasLostAreGivenBesideTheNext) {
  PlayerStart start = InTheMidstOfEverything();
  // The record holds 9 points for the running round and, among the rounds left behind, 7 points
  // with a pass that were never fully claimed.
  start.Arrange = [quiet = start.Arrange](Game& game) {
    quiet(game);
    *game.SeasonPassEntity = FromJson<SeasonPassEntity>(R"({"Seasons": [{"ID": 1, "Point": 9,
      "ClaimedRegularPhases": [0, 1], "StartSeconds": 1798416000, "EndSeconds": 1800748800,
      "LastSeasonStartTime": 1798416000}], "MetStarts": [1795996800, 1704067200, 1798416000], "LeftRounds": [{"ID": 1,
      "Point": 7, "ClaimedRegularPhases": [1], "ClaimedPaidPhases": [0], "IsPaid": true, "PaidSeconds": 1796000000,
      "StartSeconds": 1795996800, "EndSeconds": 1798329600, "LastSeasonStartTime": 1795996800}],
      "GoldPasses": [{"PaidSeconds": 1796000000, "ClaimedPhases": [0], "UsedStarts": [1795996800]}]})")
                                 .value();
  };
  start.Coins = 0;
  Player player(start);
  for (int turn = 0; turn < 2; turn++) {
    Settle(player);
    // It is 25 less than the 175 of a wholly unclaimed round, as free phase 1 and paid phase 0
    // were taken already. He starts with 0 coins, and the same sum after the restart shows that it
    // is paid out once.
    EXPECT_EQ(player.Coins(), 50 + 100) << turn;
    EXPECT_EQ(Season(player).Point, 9);
    EXPECT_EQ(Season(player).ClaimedRegularPhases, (std::vector{0, 1}));
    EXPECT_FALSE(Season(player).IsPaid);
    player.Restart();
  }
}

TEST(Clocks, AStreakOutlastsATrialOfLongerRounds) {
  Player player(InTheMidstOfEverything());
  const auto restart = [&](double days, std::int64_t length, std::int64_t pause) {
    VeskStreakConfig streak = *Remote<VeskStreakConfig>();
    streak.DurationSeconds = length * 86'400;
    streak.IntervalSeconds = pause * 86'400;
    player.SetRemote("ql_streak_config", ToJson(streak));
    StartAgain(player, days);
  };
  Settle(player);
  FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->AddPoints(3, FeatureHandler::AddWaiting::No);
  // The turns lead to 364 days ahead, then to 2, then home. Each layout has a period of seven
  // days, and 364 days are 52 of them, so only the trial without a pause changes where a round
  // ends.
  restart(364, 5, 2);
  restart(-362, 7, 0);  // two days ahead: its own time is over, but not by these rounds
  restart(-2, 5, 2);
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "3");
}

TEST(Clocks, TheSeasonThatIsPlayedAfterAClockWasPutRightInAnOpenGameIsThereAtTheNextStart) {
  PlayerStart start = AtQuietHome(24);
  start.Date = "2040-01-12T10:00:00Z";
  Player player(start);
  Settle(player);
  PlayTheSeason(player);
  player.TurnClock(-13 * Year);
  Settle(player);
  // Shows that the game has really changed to another round while open; otherwise the points
  // checked at the end might be those of the later one.
  ASSERT_EQ(Season(player).Point, 0);
  Season(player).ArrangePayStatus(true);
  PlayTheSeason(player);
  // Starts at home, then 30 days back, then home again. What was played after the correction must
  // have been saved under its own round to be found by the last start.
  for (const double days : {0., -30., 30.}) StartAgain(player, days);
  EXPECT_EQ(Season(player).Point, 7);
  EXPECT_TRUE(Season(player).IsPaid);
}

TEST(Clocks, AGoldPassFindsItsWayHomeThroughASecondWrongClock) {
  struct Case {
    double PaidAt, Then;
    bool IsUsedThere = true;
  };
  for (const auto& [paidAt, then, isUsedThere] :
       {Case{400, -50}, Case{50, 9000}, Case{-92, -60}, Case{277, -311, /*IsUsedThere=*/false}}) {
    SCOPED_TRACE(JoinText("paid ", paidAt, " days off, then ", then));
    Player player(InTheMidstOfEverything());
    Settle(player);
    PlayTheSeason(player);
    double off = 0;
    for (const double days : {paidAt, then, 0.}) {
      // Offsets are counted from the right time, so the turns are differences. For a pass paid at
      // 400 and then -50 they are 400, -450 and 50.
      StartAgain(player, days - std::exchange(off, days));
      if (days == paidAt) Season(player).ArrangePayStatus(true);
      // In the last case the pass isn't used by the clock it was paid by, but it is by the second
      // wrong one. In the others it has been used under both before it comes home.
      if (days != paidAt || isUsedThere) PlayTheSeason(player);
    }
    EXPECT_TRUE(Season(player).IsPaid);
  }
}

TEST(Clocks, AGoldPassThatHasOnlyWelcomedThePlayerOutlastsAClockThatIsSetBeforeItsRound) {
  for (const double days : {2., 300.}) {  // that the clock was ahead of a pause
    SCOPED_TRACE(days);
    PlayerStart start = AtQuietHome(24);
    start.Date = "2027-01-24T10:00:00Z";
    Player player(start);
    // The start lies in the day between two rounds, so the clock has to be turned before there is
    // a season in which to buy. Two days ahead is the coming round itself, 300 days ahead a much
    // later one.
    player.TurnClock(days * Player::Day);
    Settle(player);
    Season(player).ArrangePayStatus(true);
    player.Tap("SeasonIcon/Inner");
    ASSERT_TRUE(player.Await([&] { return Season(player).ClaimedPaidPhases == std::vector{0}; }));
    player.TurnClock(-days * Player::Day);
    Settle(player);
    EXPECT_FALSE(player.Game().ActiveSeason->Available);
    // One day on, the coming round has begun. For the pass bought 300 days ahead it is earlier
    // than the round of purchase, and the pass has to serve it all the same.
    player.TurnClock(Player::Day);
    Settle(player);
    ASSERT_TRUE(player.Game().ActiveSeason->Available);
    EXPECT_TRUE(Season(player).IsPaid);
    EXPECT_EQ(Season(player).ClaimedPaidPhases, std::vector{0}) << "nothing is given twice";
  }
}

TEST(Clocks, ASecondGoldPassOfAnOlderRecordServesTheNextRoundToo) {
  // What was left of its own round, in which it has welcomed the player.
  const std::string left = R"({"ID": 1, "ClaimedPaidPhases": [0], "IsPaid": true, "PaidSeconds": 1831000000,
    "StartSeconds": 1829865600, "EndSeconds": 1832198400, "LastSeasonStartTime": 1829865600})";
  for (const std::string& rounds : {std::string(), left}) {
    PlayerStart start = InTheMidstOfEverything();
    // The reference to rounds is good because the player is made and used within the same turn of
    // the loop.
    start.Arrange = [quiet = start.Arrange, &rounds](Game& game) {
      quiet(game);
      *game.SeasonPassEntity = FromJson<SeasonPassEntity>(JoinText(R"({"Seasons": [{"ID": 1, "Point": 7,
        "ClaimedRegularPhases": [0, 1, 2], "ClaimedPaidPhases": [0, 1, 2], "IsPaid": true, "PaidSeconds": 1799000000,
        "StartSeconds": 1798416000, "EndSeconds": 1800748800, "LastSeasonStartTime": 1798416000, "WasPaidInPast": false,
        "NextPaidSeconds": 1831000000}], "MetStarts": [1829865600, 1798416000], "LeftRounds": [)",
                                                                   rounds, "]}"))
                                   .value();
    };
    Player player(start);
    Settle(player);
    EXPECT_EQ(Season(player).Point, 7);
    const std::int32_t coins = player.Coins();
    StartAgain(player, 28);
    EXPECT_TRUE(Season(player).IsPaid);
    EXPECT_EQ(Season(player).ClaimedPaidPhases, std::vector{0});
    // If the record left over from the second pass's own round shows paid phase 0 as claimed, he
    // has been welcomed and gets no coins. Without that record the gift is still due.
    EXPECT_EQ(player.Coins() > coins, rounds.empty()) << "it welcomes him once";
  }
}

TEST(Clocks, AnOldGoldPassOfAnOlderRecordServesNoMore) {
  PlayerStart start = InTheMidstOfEverything();
  start.Arrange = [quiet = start.Arrange](Game& game) {
    quiet(game);
    // So long ago that its round isn't among those that were met last.
    *game.SeasonPassEntity = FromJson<SeasonPassEntity>(R"({"MetStarts": [1793577600, 1795996800], "LeftRounds": [
      {"ID": 1, "Point": 7, "ClaimedRegularPhases": [0, 1, 2], "ClaimedPaidPhases": [0, 1, 2], "IsPaid": true,
       "PaidSeconds": 1752000000, "StartSeconds": 1751241600, "EndSeconds": 1753574400,
       "LastSeasonStartTime": 1751241600}]})")
                                 .value();
  };
  Player player(start);
  Settle(player);
  // The pass had given all its phases. That its round is missing from MetStarts must not make it
  // look unused and bring it back.
  EXPECT_FALSE(Season(player).IsPaid);
}

TEST(Clocks, AnUnusedGoldPassGoesOnToAnotherSeason) {
  Player player(InTheMidstOfEverything());
  Settle(player);
  Season(player).ArrangePayStatus(true);
  auto config = *VeskSeasonPassConfig::GetSeasonConfig();
  // The copied config still points to the same JsonData, so writing the new ID without a copy of
  // that too would change the original as well.
  config.SeasonPassItem.JsonData = std::make_shared<SeasonPassJsonData>(*config.SeasonPassItem.JsonData);
  config.SeasonPassItem.ID = config.SeasonPassItem.JsonData->ID = 2;
  player.SetRemote("ql_season_pass_config", ToJson(config));
  player.Restart(Player::Minute);
  Settle(player);
  const auto next = player.Game().SeasonPassEntity->GetSeason(2);
  ASSERT_TRUE(next);
  EXPECT_TRUE(next->IsPaid);
}

struct WrongClocks {
  const char* Name;
  std::vector<double> DaysOff;  ///< one after the other, before the clock is right again
  bool GetsMore = false;        ///< an hour by the last of them
};

void PrintTo(const WrongClocks& clocks, std::ostream* out) { *out << clocks.Name; }

class BoughtTime : public testing::TestWithParam<WrongClocks> {};

// DaysOff are offsets from the right time. For 4000 and -3000 the clock turns by 4000, by -7000
// and at last by 3000, and what was given must come out as if none of that had happened.
TEST_P(BoughtTime, OutlastsWrongClocks) {
  const auto& [name, daysOff, getsMore] = GetParam();
  Player player(AtQuietHome(24));
  Settle(player);
  const auto give = [&](int hours) {
    player.Game().TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedJoker, hours * 3'600'000,
                                                             "test");
    player.Wait(1);
  };
  give(5);
  double off = 0;
  for (const double days : daysOff) {
    StartAgain(player, days - std::exchange(off, days));
    player.Wait(5);
  }
  // The extra hour is given by the last wrong clock, on top of time that was carried through all
  // of them, so the two must be added and not replace each other.
  if (getsMore) give(1);
  StartAgain(player, -off);
  EXPECT_NEAR(RestOfUnlimitedJoker(player), getsMore ? 6 : 5, 0.2);
}

// Of the five hours, 0.20824 days leave about 8 seconds, which Settle and the wait after it use
// up. The time runs out while the game is open and must still come back once the clock is right.
INSTANTIATE_TEST_SUITE_P(, BoughtTime,
                         testing::Values(WrongClocks{"hours ahead, then years", {0.2, 4000}},
                                         WrongClocks{"so far ahead that it runs out before his eyes", {0.20824}},
                                         WrongClocks{
                                             "the same, and more by one that is behind", {0.20824, -3000}, true},
                                         WrongClocks{"years ahead, then back", {4000, -3000}},
                                         WrongClocks{"years back, then ahead", {-3000, 4000}},
                                         WrongClocks{"more by a clock ahead", {4000}, true},
                                         WrongClocks{"more by a clock that is behind", {-3000}, true},
                                         WrongClocks{"more after two", {-3000, 4000}, true}));

TEST(Clocks, TimeThatIsBoughtByAWrongOneLastsAsLongByTheRightOne) {
  const struct {
    const char* Name;
    std::vector<double> Off;  ///< one after the other, the first when it is bought
  } cases[] = {{"minutes behind", {-0.2 * Player::Hour}},
               {"hours behind", {-2 * Player::Hour}},
               {"years behind", {-7 * Year}},
               {"hours ahead", {5 * Player::Hour}},
               {"a day ahead, and then two", {Player::Day, 2 * Player::Day}}};
  for (const auto& [name, clocks] : cases) {
    for (const bool restarts : {false, true}) {
      SCOPED_TRACE(JoinText(name, restarts ? ", set between starts" : ""));
      Player player(AtQuietHome(24));
      Settle(player);
      double off = 0;
      const auto set = [&](double to) {
        restarts ? player.Restart(0, to - off) : player.TurnClock(to - off);
        off = to;
        Settle(player);
      };
      set(clocks[0]);
      player.Game().TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedJoker, 1'800'000, "test");
      player.Wait(1);
      // The first of these repeats the clock already set, so it is a turn of 0 seconds, and the
      // time must not change by it.
      for (const double next : clocks) set(next);
      set(0);
      EXPECT_NEAR(RestOfUnlimitedJoker(player), 0.5, 0.04);
      player.Restart();
      Settle(player);
      EXPECT_NEAR(RestOfUnlimitedJoker(player), 0.5, 0.04);
      // The other side of the rule: an hour that really passes, with the clock left alone, uses up
      // the half hour. Time may not be protected so well that it never ends.
      player.Sleep(Player::Hour);
      player.Wait(1);
      EXPECT_EQ(RestOfUnlimitedJoker(player), 0) << "nobody has set the clock";
    }
  }
}

TEST(Clocks, TimeThatIsBoughtInTheMomentInWhichOneIsSetLastsAsLong) {
  for (const double turn : {Player::Day, -Player::Day}) {
    Player player(AtQuietHome(24));
    Settle(player);
    const auto buy = [&] {
      player.Game().TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedJoker, 1'800'000, "test");
    };
    buy();
    player.Wait(1);
    player.TurnClock(turn);
    // Nothing runs between the turn and this purchase, so the game's idea of the time may still be
    // the old one. Both half hours must last, whichever way the clock went.
    buy();
    player.Wait(1);
    EXPECT_NEAR(RestOfUnlimitedJoker(player), 1, 0.01) << turn;
  }
}

TEST(Clocks, BoughtTimeEndsInANightWhetherTheDeviceIsOnOrOff) {
  for (const bool isOff : {false, true}) {
    SCOPED_TRACE(isOff ? "off" : "on");
    Player player(AtQuietHome(24));
    Settle(player);
    const auto pass = [&](double seconds) {
      isOff ? player.Reboot(seconds) : player.Restart(seconds);
      Settle(player);
    };
    player.Game().TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedJoker, 1'800'000, "test");
    // Three times 5 minutes of the 30 leave a quarter of an hour. After the night it is 0, and the
    // minute that follows shows that time once run out doesn't return at a later start.
    for (int i = 0; i < 3; i++) pass(5 * Player::Minute);
    EXPECT_NEAR(RestOfUnlimitedJoker(player), 0.25, 0.04);
    pass(8 * Player::Hour);
    EXPECT_EQ(RestOfUnlimitedJoker(player), 0);
    pass(Player::Minute);
    EXPECT_EQ(RestOfUnlimitedJoker(player), 0);
  }
}

/// Weeks with a laptop. It sleeps, is switched off and travels, its clock is put right by some seconds, and another
/// system on it leaves the clock hours ahead until the network tells better.
class LaptopOwners : public testing::TestWithParam<int> {
 protected:
  void Live() {
    // From 10 seconds to a week, evenly by magnitude: a Float() of 0.5 gives about 2459 seconds,
    // or 41 minutes.
    const double span = std::pow(7 * Player::Day / 10, dice_.Float()) * 10;
    switch (dice_.Int(0, 8)) {
      case 0:
        return WhileItIsOn([&] { player_.Sleep(span); });
      case 1:
        return WhileItIsOn([&] { player_.Away(span); });
      case 2:
        return WhileItIsOn([&] { player_.Restart(span), Settle(player_); });
      case 3:
        return WhileItIsOn([&] { player_.Wait(2), player_.Kill(), Settle(player_); });
      case 4:
        return SwitchOff(span, dice_.Int(0, 2) == 0 ? dice_.Int(1, 13) : 0);
      case 5:
        return PutClockRight(dice_.Int(-10, 11));
      case 6:
        return player_.SetZone(dice_.Int(-11, 13));
      default:
        Buy(dice_.Int(0, 3) == 0 ? 24 * 60 : dice_.Int(1, 4) * 15);
    }
  }
  void WhileItIsOn(const std::function<void()>& deed) {
    // Uptime isn't touched by turns of the clock, so it tells how long the deed really took. A
    // deed must not reboot the device, as uptime then begins anew; SwitchOff keeps its own account
    // for that reason.
    const double before = Time::Device().UptimeSeconds();
    deed();
    Pass(Time::Device().UptimeSeconds() - before);
  }
  void SwitchOff(double seconds, int hoursAhead) {
    Log::Info("The laptop is off for ", seconds, " s, and then ", hoursAhead, " hours ahead");
    Pass(seconds);
    player_.Reboot(seconds + hoursAhead * Player::Hour);
    // Sometimes the game starts by the clock that is hours ahead, and sometimes that clock is put
    // right before the game has settled. Neither may cost any bought time.
    if (dice_.Int(0, 2) == 0) Settle(player_);
    player_.TurnClock(-hoursAhead * Player::Hour);
    Settle(player_);
    // Uptime began at the reboot, so it covers all that was spent since then, including the start
    // by the wrong clock. The time that the device was off has been taken off above.
    Pass(Time::Device().UptimeSeconds());
  }
  void PutClockRight(double seconds) {
    // Corrections of a few seconds may be taken for time that passed, and they can add up in one
    // direction. After -7 and 4 the tolerance is therefore 5 + 7 + 4 = 16 seconds.
    slip_ += std::abs(seconds);
    player_.TurnClock(seconds);
  }
  void Buy(int minutes) {
    Log::Info("The laptop's owner gets ", minutes, " minutes");
    player_.Game().TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedJoker, minutes * 60'000,
                                                              "test");
    rest_ += minutes * Player::Minute;
  }
  // Stops at 0, so time that ran out long ago isn't set off against what he buys later.
  void Pass(double seconds) { rest_ = std::max(0., rest_ - seconds); }

  Player player_{AtQuietHome(24)};
  Random dice_{std::uint64_t(FirstSeed() + GetParam())};
  double rest_ = 0;  ///< of all that he got, in seconds
  double slip_ = 5;  ///< so far his clock may mislead the game
};

TEST_P(LaptopOwners, HaveTheTimeThatTheyBought) {
  Settle(player_);
  for (int deed = 0; deed < 60 && !HasFailure(); deed++) {
    Live();
    // Gives the game a moment to take in the deed before it is compared, and that second is taken
    // off the books as well.
    WhileItIsOn([&] { player_.Wait(1); });
    EXPECT_NEAR(RestOfUnlimitedJoker(player_) * Player::Hour, rest_, slip_) << deed;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, LaptopOwners, testing::Range(0, 3));

TEST(Clocks, SettingThemBackAndForwardMakesBoughtTimeNoLonger) {
  for (const bool isOff : {false, true}) {
    SCOPED_TRACE(isOff ? "a device that is behind whenever it was off" : "set by hand");
    Player player(AtQuietHome(24));
    Settle(player);
    player.Game().TimedBoosterEntity->AddTimeToBoosterEntity(TimedBoosterType::UnlimitedJoker, 4 * 3'600'000, "test");
    for (int hour = 1; hour <= 4; hour++) {
      player.Sleep(Player::Hour);
      player.Wait(1);
      // The two turns of each hour cancel out, so only the hour slept may be missing. If the step
      // back gave time and the step forward didn't take it again, the remainder would grow with
      // each round of the loop.
      isOff ? player.Reboot(-2 * Player::Hour) : player.TurnClock(-2 * Player::Hour);
      Settle(player);
      player.TurnClock(2 * Player::Hour);
      player.Wait(1);
      EXPECT_NEAR(RestOfUnlimitedJoker(player), 4 - hour, 0.05);
    }
  }
}

/// As the record has them, and as the player sees them at home and in the standings.
void ExpectMinutesOfFireworks(Player& player, double minutes) {
  const auto expectThemAt = [&](std::string_view countdown) {
    // The text is read as minutes, a separator and seconds: 49:58 gives 49 * 60 + 58 = 2998
    // seconds, within 90 of the 3000 for 50 minutes. A text of any other length is refused before
    // it is cut up.
    const std::string text = player.TextAt(countdown);
    ASSERT_EQ(text.size(), 5) << text;
    const double left = double(FireworkRainController::GetCompetitionTimeLeft());
    EXPECT_NEAR(left, minutes * 60, 90);
    EXPECT_NEAR(std::stoi(text.substr(0, 2)) * 60 + std::stoi(text.substr(3)), left, 1) << countdown;
  };
  expectThemAt("FireworkRainIcon/Inner/Plate/Label");
  player.Tap("FireworkRainIcon/Inner");
  player.AwaitPopup("feature_main_FR");
  expectThemAt("Night/Clock/Time");
  player.ClosePopups();
}

TEST(Clocks, AJoinedHourLastsAsLongWhateverClockItBeganBy) {
  // The offsets of a week, of 28 days and of 728 days are whole weeks, so the clock still shows
  // the same weekday and hour when he joins.
  const struct {
    const char* Name;
    double Off;
  } cases[] = {{"minutes behind", -0.2 * Player::Hour}, {"hours behind", -2 * Player::Hour},
               {"a week behind", -7 * Player::Day},     {"years behind", -728 * Player::Day},
               {"hours ahead", 5 * Player::Hour},       {"weeks ahead", 28 * Player::Day}};
  for (const auto& [name, off] : cases) {
    for (const bool isOpen : {true, false}) {
      SCOPED_TRACE(JoinText(name, isOpen ? ", put right in the open game" : ", put right between starts"));
      Player player(InTheMidstOfEverything());
      player.TurnClock(off);
      Settle(player);
      JoinFireworks();
      player.Wait(10);
      // Ten minutes of the hour really pass by the wrong clock, so 50 must be left by the right
      // one, whichever way and however far it was off.
      player.Sleep(10 * Player::Minute);
      isOpen ? player.TurnClock(-off) : player.Restart(0, -off);
      Settle(player);
      EXPECT_EQ(Feature(FeatureID::FireworkRain).FeatureEntity->Points, 30);
      ExpectMinutesOfFireworks(player, 50);
    }
  }
}

TEST(Clocks, SettingThemBackAndForwardMakesAJoinedHourNoLonger) {
  for (const bool isOff : {false, true}) {
    SCOPED_TRACE(isOff ? "a device that is behind whenever it was off" : "set by hand");
    Player player(InTheMidstOfEverything());
    Settle(player);
    JoinFireworks();
    player.Wait(1);
    for (int passed = 10; passed <= 50; passed += 10) {
      player.Sleep(10 * Player::Minute);
      player.Wait(1);
      isOff ? player.Reboot(-2 * Player::Hour) : player.TurnClock(-2 * Player::Hour);
      Settle(player);
      player.TurnClock(2 * Player::Hour);
      player.Wait(1);
      ExpectMinutesOfFireworks(player, 60 - passed);
    }
    // The last ten minutes complete the hour. The turns after it lead to two hours back, 0, a day
    // back and 0, and at none of these may the finished hour start again.
    player.Sleep(10 * Player::Minute);
    player.Wait(1);
    for (const double turn : {-2 * Player::Hour, 2 * Player::Hour, -Player::Day, Player::Day}) {
      player.TurnClock(turn);
      Settle(player);
      EXPECT_EQ(Feature(FeatureID::FireworkRain).State, FeatureState::Finished) << turn;
    }
  }
}

TEST(Clocks, AnHourThatEndedByOneThatIsPutRightGoesOnUnlessItIsWon) {
  for (const bool hasWon : {true, false}) {
    for (const bool isSettled : {false, true}) {
      SCOPED_TRACE(JoinText(hasWon ? "won" : "lost", isSettled ? " and settled" : ""));
      Player player(InTheMidstOfEverything());
      Settle(player);
      FireworkRainController::JoinCompetition();
      const auto fireworks = FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain);
      if (hasWon) fireworks->AddPoints(500, FeatureHandler::AddWaiting::No);
      const std::int32_t coins = player.Coins();
      // He sees the result and leaves; a winner also opens the chest. The cases differ in whether
      // this happens while the clock is still ahead or after it is put right.
      const auto takeLeave = [&] {
        player.Tap("FireworkRainIcon/Inner");
        player.Tap("Foot/Continue");
        if (hasWon) OpenChest(player);
        player.Idle();
      };
      // 0.2 days are 4.8 hours, so by this clock the hour is over although hardly a minute has
      // passed.
      StartAgain(player, 0.2);
      if (isSettled) takeLeave();
      player.TurnClock(-0.2 * Player::Day);
      player.Wait(2);
      if (!hasWon) {
        // The lost result was only that of the wrong clock, so nearly the whole hour must still be
        // there, even if he has taken leave of it.
        ExpectMinutesOfFireworks(player, 60);
        continue;
      }
      if (!isSettled) takeLeave();
      // The chest holds 400 coins, and the exact sum shows that it was given once and not lost.
      // Afterwards the icon must be gone, as a won hour doesn't go on.
      EXPECT_EQ(player.Coins(), coins + 400);
      EXPECT_FALSE(player.CanTap("FireworkRainIcon/Inner")) << "nobody wins it twice";
    }
  }
}

TEST(Clocks, OpponentsPlayNoHourTwice) {
  PlayerStart start = InTheMidstOfEverything();
  start.Remote.emplace_back("ql_user_profile_config", R"({"FeatureModels": [{"FeatureID": 9,
      "TimeModel": {"UseTimeCheck": true, "ThresholdMinute": 12, "MinuteMultiplier": 10},
      "UserProfileModels": [{"Constant": 2, "ActivePercentage": 100, "MaxConstantRelatedPoint": 2}]}]})");
  Player player(start);
  Settle(player);
  FireworkRainController::JoinCompetition();
  const auto best = [] {
    // Reads the first of the opponents that are saved with the competition, so it tells what the
    // record holds and not what a list shows.
    return Feature(FeatureID::FireworkRain).FeatureEntity->BotUserProfileSavedData->SavedBotUserData->at(0).Currency;
  };
  StartAgain(player, 0.2);  // by this clock the hour is over
  ASSERT_EQ(Feature(FeatureID::FireworkRain).State, FeatureState::Finished);
  StartAgain(player, -0.2);
  ASSERT_EQ(Feature(FeatureID::FireworkRain).State, FeatureState::Started);
  FireworkRainController::AddPoints(10);
  // By the clock ahead the hour had ended, and the opponents were given their points for all of
  // it. When it goes on at the right time, the 20 minutes slept below must add nothing to them.
  const std::int32_t atTheEnd = best();
  player.Sleep(20 * Player::Minute);
  player.Wait(1);
  EXPECT_EQ(best(), atTheEnd) << "they have had their gains of the whole hour";
}

TEST(Clocks, AnHourThatWasJoinedInAnOlderVersionGoesOn) {
  Player player(InTheMidstOfEverything());
  Settle(player);
  JoinFireworks();
  player.Wait(1);
  // Leaves a record without the competition's entry beside the boosters. The game then has to work
  // out what is left of the hour from the rest of its record: 10 minutes have passed, so 50
  // remain.
  player.Game().TimedBoosterEntity->Competitions.clear();
  SaveManager::SaveTimedBoosterEntity();
  player.Reboot(10 * Player::Minute);
  Settle(player);
  EXPECT_EQ(Feature(FeatureID::FireworkRain).FeatureEntity->Points, 30);
  ExpectMinutesOfFireworks(player, 50);
}

TEST(Clocks, OneThatIsSetBackGivesNoSecondGiftADay) {
  PlayerStart start = AtQuietHome(24);
  Player player(start);
  Settle(player);
  const auto claim = [&] {
    // Written in seconds of the player's local time, since the gift follows his day.
    player.Game().RewardMechanicEntity->DailyGift.ClaimTimeSecond = std::int64_t(Game::CurrentTimeLocal()) / 1000;
    SaveManager::SaveRewardMechanicEntity();
    player.Wait(1);
  };
  const auto isGiven = [&](double days) {
    StartAgain(player, days);
    return player.CanTap("DailyGiftIcon/Inner");
  };
  claim();
  // Counted from the day of the first claim, the clock shows day -30, 0, 1, 4001, 1 and 4001. Days
  // up to the claimed one give nothing, and a later day stays open until it is claimed, however
  // often the clock moves.
  EXPECT_FALSE(isGiven(-30));
  EXPECT_FALSE(isGiven(30));
  EXPECT_TRUE(isGiven(1));
  EXPECT_TRUE(isGiven(4000)) << "the gift of this day is still due";
  EXPECT_TRUE(isGiven(-4000));
  EXPECT_TRUE(isGiven(4000));
  claim();
  // The second claim was made on day 4001 and the clock is back on day 1, where nothing is given.
  // On day 2 there must be a gift again, so a claim far ahead doesn't block all the days before
  // it.
  EXPECT_FALSE(isGiven(-4000));
  EXPECT_TRUE(isGiven(1)) << "the wrong clock doesn't lock it for years";
}

TEST(Clocks, TheSeasonOutlastsTheYear2038) {
  PlayerStart start = AtQuietHome(24);
  // The seconds of this date are above 2147483647, the most that a signed 32-bit number can hold.
  // It is also the 22nd day of a round, so a season has to be running.
  start.Date = "2038-03-01T10:00:00Z";
  Player player(start);
  Settle(player);
  EXPECT_TRUE(player.CanTap("SeasonIcon/Inner"));
  EXPECT_TRUE(GameController::Instance()->IsValidToAddSeasonPoints());
}

}  // namespace
}  // namespace quillon
