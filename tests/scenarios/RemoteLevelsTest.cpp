#include <gtest/gtest.h>

#include "config/models/VeskLevelConfig.h"
#include "data/levels/Bundles.h"
#include "engine/core/json/Json.h"
#include "playtest/Player.h"

namespace quillon {
namespace {

struct OddLevels {
  const char* Name;
  std::int32_t Level;
  const char* Key;
  std::string Value;
};

void PrintTo(const OddLevels& odd, std::ostream* text) { *text << odd.Name; }

std::string Levels(std::int32_t bundleSize, std::int32_t last, std::int32_t loopStart) {
  return ToJson(VeskLevelConfig{
      .Group = "A", .LevelBundleSize = bundleSize, .CurrentMaxLevel = last, .LoopStartLevel = loopStart});
}

class RemoteLevels : public testing::TestWithParam<OddLevels> {};

TEST_P(RemoteLevels, ThatLeadNowhereGiveWayToTheGamesOwn) {
  const OddLevels& odd = GetParam();
  Player player({.Level = odd.Level, .Remote = {{odd.Key, odd.Value}}});
  player.Idle();
  player.Restart();  // bundles that have come are used from the next start on
  player.EnterLevel();
  player.Win();
  player.EnterLevel();
  EXPECT_EQ(player.Level(), odd.Level + 1);
  const auto told = std::ranges::count_if(player.Warnings(),
                                          [](const std::string& line) { return line.find("own levels") != line.npos; });
  EXPECT_TRUE(told == 1 || told == 2) << "once a run, not " << told << " times in two";
}

INSTANTIATE_TEST_SUITE_P(
    , RemoteLevels,
    testing::Values(OddLevels{"EmptyBundle", 3, "ql_level_bundle_1", PackBundle(R"({"bl":[]})", 1)},
                    OddLevels{"EmptyLevels", 3, "ql_level_bundle_1", PackBundle(R"({"bl":[{},{},{}]})", 1)},
                    OddLevels{"NullLevels", 3, "ql_level_bundle_1", PackBundle(R"({"bl":[null,null,null]})", 1)},
                    OddLevels{"BundlesOfOne", 3, "ql_level_config", Levels(1, 1600, 600)},
                    OddLevels{"BundlesOfAHundred", 50, "ql_level_config", Levels(100, 1600, 600)},
                    OddLevels{"MoreThanThereAre", 1701, "ql_level_config", Levels(50, 2000, 600)},
                    OddLevels{"NoLastLevel", 1701, "ql_level_config", Levels(50, 0, 0)}),
    [](const auto& tried) { return tried.param.Name; });

TEST(RemoteDays, WithoutBoardsGiveWayToTheGamesOwn) {
  for (const char* bundle : {R"({"bl":[]})", R"({"bl":[{},{},{},{},{},{},{},{},{},{}]})", "no bundle"}) {
    SCOPED_TRACE(bundle);
    Player player({.Level = 12, .Remote = {{"ql_daily_challenge_bundle_0", PackBundle(bundle, 0)}}});
    player.Idle();
    player.Restart();
    player.ClosePopups();
    player.Tap("DailyChallenge/Challenge");
    player.Win();
    EXPECT_TRUE(std::ranges::any_of(player.Warnings(),
                                    [](const std::string& line) { return line.find("own levels") != line.npos; }));
  }
}

TEST(RemoteTasks, ThatDoNotComeAreTheGamesOwn) {
  Player player(
      {.Level = 12, .Remote = {{"ql_meta_pace_config", R"({"IsDefault": false, "MetaEditUnlockLevel": 2})"}}});
  player.Idle();
  player.Restart();
  player.ClosePopups();
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_TRUE(player.CanTap("EditIcon/Inner"));
}

}  // namespace
}  // namespace quillon
