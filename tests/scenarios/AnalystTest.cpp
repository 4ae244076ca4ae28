/*
 * Plays a random life with the game and checks that it can be retold from what was reported. One
 * class drives the player through seeded deeds and builds a Life from its own tallies and the
 * game's records. The other listens to requests on their way to the servers, keeps the event
 * batches, and builds a second Life from them and the attribution file. The two must be equal. The
 * listener is attached before the deeds begin, and the network is back on for two restarts before
 * either Life is read.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <map>
#include <set>

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/json/Json.h"
#include "engine/system/Input.h"
#include "gameplay/scene/GameplayScene.h"
#include "outside/LocalService.h"
#include "playtest/Player.h"
#include "playtest/Solver.h"
#include "services/SDKController.h"
#include "shop/Shopping.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

/// What can be known of somebody's life with the game.
struct Life {
  // Order matters when lives are compared: one side fills this by the time of the events, the
  // other by rising level.
  std::vector<std::int64_t> Wins;  ///< by their levels
  int DailyWins = 0;
  int Losses = 0;
  int PlaysOn = 0;
  int Sessions = 0;
  std::int64_t Coins = 0, Stars = 0, Likes = 0;  ///< won and bought, less what was spent
  std::multiset<std::string> Purchases;
  std::set<std::int64_t> Days;  ///< on which he came back, of those that are asked for

  // Compares all fields, so a new one has to be filled in by both tellers.
  bool operator==(const Life&) const = default;
  friend void PrintTo(const Life& life, std::ostream* out) {
    *out << "wins " << testing::PrintToString(life.Wins) << ", daily " << life.DailyWins << ", losses " << life.Losses
         << ", played on " << life.PlaysOn << ", sessions " << life.Sessions << ", coins " << life.Coins << ", stars "
         << life.Stars << ", likes " << life.Likes << ", purchases " << testing::PrintToString(life.Purchases)
         << ", days " << testing::PrintToString(life.Days);
  }
};

/// Works for the game's maker, and has never seen the game. He reads what the servers get, and "Who counts events
/// should know" in docs/servers.md.
class Analyst {
 public:
  explicit Analyst(LocalService& servers) {
    servers.OnTheWay = [this](const ServiceRequest& request, const ServiceAnswer&) {
      if (request.Path.find("/collect/event") == request.Path.npos) return;
      const JsonValue batch = FromJson<JsonValue>(request.Body).value();
      // A batch whose id is already known is skipped, so one that is sent twice counts once.
      if (!batches_.emplace(batch["batch_id"].Text()).second) return;
      // Sorted by the event's own time, a batch that arrives late still falls into place. Events
      // of the same time keep their order of arrival.
      for (const JsonValue& event : batch["event_list"].Items()) events_.emplace(event["ts"].Real(), event);
    };
  }

  Life Tell(const std::filesystem::path& attribution) {
    Life life;
    bool isLost = false;
    for (const auto& [time, event] : events_) {
      const std::string_view name = event["event_name"].Text();
      const JsonValue values = FromJson<JsonValue>(event["ep"].Text()).value_or(nullptr);
      const std::string_view board = values["level_class"].Text();
      if (name == "level_win" && board == "Gameplay") life.Wins.push_back(values["level"].Integer());
      if (name == "level_win" && board == "DailyChallenge") life.DailyWins++;
      // A failure is only pending until a later event settles it. Fail, leo_used, fail,
      // level_enter gives one play-on and one loss: leo_used clears the first failure, and
      // level_enter counts the second and resets the flag.
      if (name == "level_fail" && !board.empty()) isLost = true;
      if (name == "leo_used" || name == "level_win" || name == "level_exit") isLost = false;
      if (name == "level_enter") life.Losses += std::exchange(isLost, false);
      life.PlaysOn += name == "leo_used";
      life.Sessions += name == "session_start_summary";
      // Spending is added like winning, so its amounts have to be negative for the sum to be what
      // is left.
      if (name == "coin_get" || name == "coin_spend") life.Coins += values["amount"].Integer();
      if (name == "star_get" || name == "star_spend") life.Stars += values["amount"].Integer();
      if (name == "leaderboard_currency_get") life.Likes += values["amount"].Integer();
      if (name == "purchase") life.Purchases.emplace(values["purchase_id"].Text());
    }
    // A failure that no later event has settled is a loss too.
    life.Losses += isLost;
    std::ifstream lines(attribution);
    for (std::string line; std::getline(lines, line);) {
      const JsonValue call = FromJson<JsonValue>(line).value();
      // The number after this prefix is the day: "retention_day_14" gives 14.
      constexpr std::string_view day = "retention_day_";
      if (const std::string_view name = call["name"].Text(); name.starts_with(day))
        life.Days.insert(std::stoi(std::string(name.substr(day.size()))));
    }
    return life;
  }

 private:
  std::set<std::string> batches_;
  std::multimap<double, JsonValue> events_;  ///< by their time
};

/// Plays, pays, rests and gives up by chance, and remembers what the game doesn't count.
class Liver {
 public:
  explicit Liver(std::uint64_t seed) : player_(Start(seed)), dice_(seed) {
    player_.Idle();
    install_ = SDKController::Instance()->AnalyticsEntity->FirstSessionStart;
  }
  Player& Hands() { return player_; }

  void Act() {
    // Repeated entries weigh the choice: three of ten are a level, two of ten a rest.
    static constexpr void (Liver::* habits[])() = {
        &Liver::PlayLevel, &Liver::PlayLevel, &Liver::PlayLevel,     &Liver::PlayDaily,  &Liver::Buy,
        &Liver::Rest,      &Liver::Rest,      &Liver::SwitchNetwork, &Liver::LeaveBoard, &Liver::LosePower};
    (this->*habits[dice_.Int(0, int(std::size(habits)))])();
    SeeTheDay();
  }

  /// By his memory and the game's records.
  Life Tell() const {
    const auto& game = player_.Game();
    // The coins he began with are taken off, since the events tell only of changes.
    Life life{.Losses = losses_,
              .PlaysOn = playsOn_,
              .Sessions = SDKController::Instance()->AnalyticsEntity->SessionCount,
              .Coins = player_.Coins() - FirstCoins,
              .Stars = player_.Stars(),
              .Likes = player_.Likes(),
              .Days = days_};
    // Levels of the journey are won one after another, so being on level 34 means that 31, 32 and
    // 33 are won.
    for (std::int32_t level = FirstLevel; level < player_.Level(); level++) life.Wins.push_back(level);
    for (const auto& [month, days] : game.UserEntity->DailyChallengeEntity.GetCompletedDays())
      life.DailyWins += int(days.size());
    for (const auto& item : game.ShopEntity->PurchasedItemEntities) life.Purchases.insert(item.GetPackageID());
    return life;
  }

 private:
  // Start sets the coins but not the level, so FirstLevel has to be the one that Shopper gives, or
  // the wins won't match.
  static constexpr std::int32_t FirstLevel = 31, FirstCoins = 50'000;

  static PlayerStart Start(std::uint64_t seed) {
    PlayerStart start = Shopper(1200);
    start.Coins = FirstCoins;
    start.Seed = seed;
    return start;
  }
  void Note(std::string_view deed) { Log::Info("On level ", player_.Level(), " he ", deed); }

  void SeeTheDay() {
    player_.Wait(1.5);
    // Whole days since the first session, rounded down: 47 hours after it is still day 1.
    const std::int64_t day = (Time::Device().UtcMilliseconds() - install_) / 86'400'000;
    if ((day >= 1 && day <= 7) || day == 14 || day == 30) days_.insert(day);
  }

  void PlayLevel() {
    player_.EnterLevel();
    PlayBoard();
  }
  void PlayDaily() {
    player_.ClosePopups();
    if (player_.Screen() != "home" || !player_.CanTap("DailyChallenge/Challenge")) return;
    Note("takes the daily challenge");
    player_.Tap("DailyChallenge/Challenge");
    player_.EnterLevel();
    PlayBoard();
    player_.ClosePopups();
  }
  void PlayBoard() {
    // Each round is one lost board, which ends in giving up or in playing on. When the dice or the
    // board allow no further loss, he wins.
    while (dice_.Int(0, 2) == 0 && !FindWayToLose(*GameplayScene::Instance()).empty()) {
      player_.Lose();
      player_.AwaitPopup("level_fail");
      player_.Wait(0.5);
      if (dice_.Int(0, 3) == 0) Rest();  // behind the popup, and perhaps for good
      // If the popup didn't outlast the rest, there is nothing left to tap, and the loss is
      // counted here. Otherwise GiveUp counts it, or playing on avoids it.
      if (!player_.IsOpen("level_fail")) return void(losses_++);
      if (dice_.Int(0, 4) == 0 || !player_.CanTap("PlayOnCoin")) return GiveUp();
      Note("plays on");
      player_.Tap("PlayOnCoin");
      playsOn_++;
      player_.Idle();
    }
    Note("wins");
    player_.Win();
    player_.Idle();
  }
  void GiveUp() {
    Note("gives up");
    losses_++;
    const int way = dice_.Int(0, 3);
    way == 0 ? player_.Back() : player_.Tap(way == 1 ? "Replay" : "Others/Home");
    player_.Idle();
  }
  void LeaveBoard() {
    player_.EnterLevel();
    Note("leaves the board as it is");
    player_.Tap("TopView/Back");
    player_.Idle();
  }

  void Buy() {
    static constexpr const char* products[] = {"coins_1",    "coins_2",   "bundle_first", "bundle_1",
                                               "piggy_bank", "gold_pass", "tile_set_2",   "trendy_1"};
    player_.ClosePopups();
    const std::string product = JoinText("com.quillon.game.", products[dice_.Int(0, int(std::size(products)))]);
    const bool isForOnce = product.ends_with("pass") || product.ends_with("bank") || product.ends_with("_first") ||
                           product.find("tile_set") != product.npos;
    // The network is asked about first: without it nothing is put into owned_, and a product that
    // sells once can still be bought later.
    if (!hasNetwork_ || (isForOnce && !owned_.insert(product).second)) return;
    Note("buys " + product);
    AwaitStore(player_);
    EventBus<ShopEvents::PurchasePackageClick>::Raise({.RequestedPackageID = product});
    player_.Tap("Sheet/Confirm");
    player_.Idle();
    player_.ClosePopups();
  }

  /// From a second to three days.
  void Rest() {
    // The power spreads rests evenly over orders of magnitude: a throw of 0 gives 1 s, 0.5 about
    // 509 s, and close to 1 almost 259,200 s.
    const double seconds = std::round(std::pow(3 * Player::Day, dice_.Float()));
    const int way = dice_.Int(0, 3);
    Note(JoinText(way == 0 ? "minimises" : way == 1 ? "closes the lid on" : "ends", " the game for ", seconds, " s"));
    way == 0 ? player_.Away(seconds) : way == 1 ? player_.Sleep(seconds) : player_.Restart(seconds);
    Input::MoveMouse(Input::MousePosition() + Vec2{1, 0});
    player_.Idle();
    // PlayBoard may rest several times within one deed. Looking only at the end of Act would miss
    // the days in between.
    SeeTheDay();
  }
  void LosePower() {
    Note("loses the power");
    player_.Kill();
    player_.Idle();
  }
  void SwitchNetwork() { player_.SetNetwork(hasNetwork_ = !hasNetwork_); }

  Player player_;
  Random dice_;
  std::int64_t install_ = 0;
  int losses_ = 0, playsOn_ = 0;
  std::set<std::int64_t> days_;
  std::set<std::string> owned_;
  bool hasNetwork_ = true;
};

class AnalystTest : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Lives, AnalystTest, testing::Range(0, IsLongCheck() ? 10 : 1));

TEST_P(AnalystTest, KnowsALifeFromItsEventsAlone) {
  const auto seed = std::uint64_t(FirstSeed(1) + GetParam());
  SCOPED_TRACE(JoinText("QUILLON_SEED=", seed));
  Liver liver(seed);
  Player& player = liver.Hands();
  Analyst analyst(player.Servers());
  for (int deeds = IsLongCheck() ? 150 : 25; deeds > 0; deeds--) liver.Act();

  // This goes past the liver's hasNetwork_, which may now differ, so he mustn't act again after
  // it.
  player.SetNetwork(true);
  for (int starts = 0; starts < 2; starts++) {
    player.Restart();
    player.Idle();
    player.Wait(10);
  }
  player.Away(1);
  player.Wait(1);
  const Life life = liver.Tell();
  Log::Info("His life: ", testing::PrintToString(life));
  EXPECT_EQ(analyst.Tell(player.DataFolder() / "outside/attribution.jsonl"), life);
}

}  // namespace
}  // namespace quillon
