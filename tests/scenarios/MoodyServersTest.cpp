#include <gtest/gtest.h>

#include <fstream>
#include <map>

#include "config/models/VeskMetaPaceConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/MetaEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "gameplay/scene/GameplayScene.h"
#include "outside/LocalService.h"
#include "playtest/Player.h"
#include "playtest/Solver.h"
#include "scenarios/FairPlayer.h"
#include "scenarios/Scatterbrain.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

/// Servers on whom nobody can rely: an answer may come late, be yesterday's, or not come at all, and each night they
/// think again about what they send. The host of the packs is no better.
class MoodyServers {
 public:
  MoodyServers(Player& player, std::uint64_t seed) : player_(player), dice_(seed) {
    player.Servers().OnTheWay = [this](const ServiceRequest& request, ServiceAnswer& answer) {
      Spoil(request.Path, answer);
    };
  }

  /// Of what they send. Each is a whole change: some values belong together.
  struct Choice {
    const char* Key;
    std::vector<const char*> Values;
  };
  void ThinkAgain(const std::vector<Choice>& choices) {
    yesterday_ = today_;
    for (const Choice& choice : choices) {
      const char* value = choice.Values[std::size_t(dice_.Int(0, int(choice.Values.size())))];
      Log::Info("From now on the servers say of ", choice.Key, ": ", value);
      player_.SetRemote(choice.Key, value);
    }
    static constexpr std::pair<const char*, const char*> hosts[] = {
        {"", "0"}, {"", "10"}, {"Char2,Char4,Char6,season_pass_1", "0"}, {"Char3,Char5,Feature9", "3"}};
    const auto& [failing, speed] = hosts[std::size_t(dice_.Int(0, int(std::size(hosts))))];
    Log::Info("The packs' host fails for [", failing, "] and sends ", speed, " bytes a second");
    player_.SetSetting("content_failing", failing);
    player_.SetSetting("content_bytes_a_second", speed);
  }

 private:
  void Spoil(const std::string& path, ServiceAnswer& answer) {
    // What was asked, without the stamp of the last answer.
    std::string question = path;
    std::erase_if(question, [](unsigned char one) { return std::isdigit(one); });
    today_[question] = answer;
    const auto old = yesterday_.find(question);
    switch (dice_.Int(0, 6)) {
      case 0:
        answer.Arrives = Arrives::Nothing;
        break;
      case 1:
        answer = {503, "out of order"};
        break;
      case 2:
        if (old != yesterday_.end()) answer = old->second;
        break;
      case 3:
      case 4:
        answer.DelaySeconds = dice_.Float(0, 6);
        break;
      default:
        break;
    }
  }

  Player& player_;
  Random dice_;
  std::map<std::string, ServiceAnswer> today_, yesterday_;
};

/// What nobody may lose overnight.
struct Belongings {
  std::int32_t Level, Episode;
  Goods Owned;

  explicit Belongings(const Player& player)
      : Level(player.Level()), Episode(player.Game().MetaEntity->MetaLevel), Owned(Goods::InRecords(player.Game())) {}

  void ExpectNoLessThan(const Belongings& before) const {
    EXPECT_GE(Level, before.Level);
    EXPECT_GE(Episode, before.Episode);
    const Goods& had = before.Owned;
    const bool hasAll = Owned.Coins >= had.Coins && Owned.Stars >= had.Stars && Owned.Likes >= had.Likes &&
                        Owned.Gems >= had.Gems &&
                        std::ranges::equal(Owned.Boosters, had.Boosters, std::ranges::greater_equal());
    EXPECT_TRUE(hasAll) << "had " << had.Text() << "\nhas " << Owned.Text();
  }
};

/// He has been with his friend all evening, and goes to bed right after her last task.
void MakeFriendHappy(const Player& player) {
  MetaEntity& story = *player.Game().MetaEntity;
  for (const auto& task : VeskMetaPaceConfig::GetConfig()->MetaTaskData->MetaTasks) {
    if (task->Level == story.MetaLevel && !story.IsCompleted(*task))
      story.CompletedMetaTaskItemEntities.emplace_back(*task);
  }
  story.WaitingNewCharacter = true;
  SaveManager::SaveMetaEntity();
}

/// The board as he left it may be lost already. Then he fills the tray, and gets another.
void WinInTheEnd(Player& player) {
  player.EnterLevel();
  if (FindWayToWin(*GameplayScene::Instance()).empty()) {
    player.Lose();
    player.Tap("Others/Replay");
    player.EnterLevel();
  }
  player.Win();
}

class MoodyServersTest : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Seeds, MoodyServersTest, testing::Range(0, 4));

TEST_P(MoodyServersTest, KeepNobodyFromPlayingAndTakeNothingAway) {
  const auto seed = std::uint64_t(FirstSeed(1) + GetParam());
  SCOPED_TRACE(JoinText("QUILLON_SEED=", seed));
  constexpr std::int32_t levels[] = {6, 24, 49, 130};
  Player player({.Level = levels[seed % 4], .Coins = 500, .Stars = 20, .Episode = 1 + std::int32_t(seed % 3)});
  MoodyServers servers(player, seed);
  Scatterbrain scatterbrain(player, seed);
  scatterbrain.Restarts = false;
  player.Idle();
  const std::vector<MoodyServers::Choice> choices = {
      {"ql_main_config", {R"({"max_version":"9.0.0"})", R"({"max_version":"1.0.0"})"}},
      {"ql_level_config", {R"({"Group":"A"})", R"({"Group":"B"})", R"({"KillSaveEnable":false})"}},
      {"ql_firework_rain", {R"({"Disabled":true})", R"({"Disabled":false,"DownloadPriority":1})"}},
      {"ql_season_pass_config", {R"({"IsDefault":true})", R"({"IsDefault":false})"}},
      {"ql_streak_config", {R"({"IsDefault":true})", R"({"IsDefault":false,"Disabled":true})"}},
      {"ql_general_economy_config", {"[]", R"({"IsDefault":true})"}}};
  Random dice(seed);
  for (int day = 1; day <= (IsLongCheck() ? 60 : 8); day++) {
    SCOPED_TRACE(JoinText("day ", day));
    const std::int32_t level = player.Level();
    WinInTheEnd(player);
    player.Idle();
    EXPECT_EQ(player.Level(), level + 1);
    for (int deeds = 40; deeds > 0; deeds--) scatterbrain.Act();
    scatterbrain.LetGo();
    player.Idle();  // he may have ended the game, and begun it again

    if (dice.Int(0, 2) == 0) MakeFriendHappy(player);
    const Belongings before(player);
    servers.ThinkAgain(choices);
    player.SetNetwork(dice.Int(0, 4) > 0);
    player.Restart(dice.Float(0.2f, 2) * Player::Day);
    player.Idle();
    if (player.IsOpen("update_required")) player.Tap("Later");
    EXPECT_TRUE(player.Await([&] { return player.Game().FeaturesInitializedOnMeta; }));
    player.Idle();
    Belongings(player).ExpectNoLessThan(before);
    if (HasFailure() || !player.Errors().empty()) return;
  }
}

/// He holds every coin against the designers' lists, which stay as they are.
TEST_P(MoodyServersTest, CostAFairPlayerNothing) {
  const auto seed = std::uint64_t(FirstSeed(1) + GetParam());
  SCOPED_TRACE(JoinText("QUILLON_SEED=", seed));
  FairPlayer fair(seed);
  MoodyServers servers(fair.Hands(), seed);
  for (int day = 1; day <= (IsLongCheck() ? 20 : 3); day++) {
    SCOPED_TRACE(JoinText("day ", day));
    if (day > 1) {
      servers.ThinkAgain({});
      fair.Sleep(/*hasNetworkTomorrow=*/day % 3 != 0);
    }
    fair.BeginDay();
    for (int wins = 0; wins < 5; wins++) fair.WinLevel();
    fair.EndDay();
  }
}

}  // namespace
}  // namespace quillon
