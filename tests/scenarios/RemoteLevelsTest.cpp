/*
 * Checks what the game does with levels, daily boards and tasks sent from a remote configuration.
 * Each test starts a Player with remote values, lets him idle so they arrive, and restarts, since
 * bundles are used from the next start on. Boards of three tiles mark what was sent, so the number
 * of tiles tells whose level is played. Values that can't be used must give way to the game's own,
 * mostly with a warning about "own levels".
 */
#include <gtest/gtest.h>

#include "config/models/VeskLevelConfig.h"
#include "data/levels/Bundles.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Player.h"

namespace quillon {
namespace {

// One remote value to try, and the level at which the player meets it.
struct OddLevels {
  const char* Name;
  std::int32_t Level;
  const char* Key;
  std::string Value;
};

// GoogleTest finds this by its name and argument type and prints the short name instead of the
// whole value.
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
  // Winning and entering again shows that the replacement can be played and that the level after
  // it can be opened too.
  player.Win();
  player.EnterLevel();
  EXPECT_EQ(player.Level(), odd.Level + 1);
  // The test makes two runs and the value may first matter in the second, so one or two warnings
  // are right. None would mean it went unnoticed, three that a run repeats itself.
  const auto told = std::ranges::count_if(player.Warnings(),
                                          [](const std::string& line) { return line.find("own levels") != line.npos; });
  EXPECT_TRUE(told == 1 || told == 2) << "once a run, not " << told << " times in two";
}

// The first argument is left empty for no prefix. Each Name becomes part of a test's name, so it
// must be unique and made of letters, digits or underscores.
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

std::shared_ptr<LevelCreateData> OfThreeTiles(std::int32_t level) {
  LevelCreateData designed = LevelCreateData::Instantiate(level, 1, std::vector{1});
  for (std::int32_t tile = 0; tile < 3; tile++) {
    // The tiles lie side by side on one layer at X 4, 6 and 8.
    designed.AddTileItem(
        std::make_shared<TileItemData>(TileItemData{.GridData = {.X = 4 + tile * 2, .Y = 4}, .Layer = 1, .Phase = 1}));
  }
  designed.TotalItemCounts = {1};
  return std::make_shared<LevelCreateData>(designed);
}

/// As the level editor writes a new bundle: some levels, and empty places.
std::string EditorsBundle(std::int32_t number, std::int32_t first, std::int32_t last) {
  // The levels must belong to the bundle with this number: only their index is used, so one from
  // another bundle would land in a wrong place. An index beyond the list throws.
  LevelCreateBundleData bundle(UsualBundleSize);
  for (std::int32_t level = first; level <= last; level++) {
    const LevelPlace place = GetLevelBundleIndexes(level, UsualBundleSize);
    bundle.LevelCreateDataList.at(std::size_t(place.Index)) = OfThreeTiles(level);
  }
  return PackBundle(ToJson(bundle), number);
}

// Needs a scene, so call it only after a level has been entered.
std::size_t TilesOnTheBoard() { return GameplayScene::Instance()->TilesInPlay().size(); }

TEST(SentLevels, ReachAPlayerWhereverHeIs) {
  for (const std::int32_t level : {3, 120, 1599}) {
    SCOPED_TRACE(level);
    const std::int32_t bundle = GetLevelBundleIndexes(level, UsualBundleSize).Bundle;
    Player player(
        {.Level = level, .Remote = {{JoinText("ql_level_bundle_", bundle), EditorsBundle(bundle, level, level)}}});
    player.Idle();
    // The network goes after the bundle has come and before the restart, so the level can only be
    // played from what was stored.
    player.SetNetwork(false);
    player.Restart();
    player.EnterLevel();
    EXPECT_EQ(TilesOnTheBoard(), 3u);
    player.Win();
    player.EnterLevel();
    EXPECT_GT(TilesOnTheBoard(), 3u) << "the empty place behind it is the game's own";
  }
}

TEST(SentLevels, CanComeAloneWithoutAWordInTheLog) {
  LevelCreateBundleData bundle;
  // The only entry is level 121 in the first place of the list. Level 120 must not take it, so the
  // number in the data has to decide and not the place.
  bundle.LevelCreateDataList = {OfThreeTiles(121)};
  Player player({.Level = 120, .Remote = {{"ql_level_bundle_3", PackBundle(ToJson(bundle), 3)}}});
  player.Idle();
  player.Restart();
  player.EnterLevel();
  EXPECT_GT(TilesOnTheBoard(), 3u);
  player.Win();
  player.EnterLevel();
  EXPECT_EQ(TilesOnTheBoard(), 3u);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

TEST(RemoteDays, NeedABoardForEachDayAndNoMore) {
  // Seven boards fill the first places and the rest of the bundle stays empty, which must not
  // raise a warning.
  Player player({.Level = 12, .Remote = {{"ql_daily_challenge_bundle_0", EditorsBundle(0, 1, 7)}}});
  player.Idle();
  player.Restart();
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  player.EnterLevel();
  EXPECT_EQ(TilesOnTheBoard(), 3u);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

TEST(RemoteDays, WithoutBoardsGiveWayToTheGamesOwn) {
  // An empty list, ten boards without content, and a text that is not JSON.
  for (const char* bundle : {R"({"bl":[]})", R"({"bl":[{},{},{},{},{},{},{},{},{},{}]})", "no bundle"}) {
    SCOPED_TRACE(bundle);
    Player player({.Level = 12, .Remote = {{"ql_daily_challenge_bundle_0", PackBundle(bundle, 0)}}});
    player.Idle();
    player.Restart();
    player.ClosePopups();
    player.Tap("DailyChallenge/Challenge");
    // The board that steps in must also be one that can be won.
    player.Win();
    EXPECT_TRUE(std::ranges::any_of(player.Warnings(),
                                    [](const std::string& line) { return line.find("own levels") != line.npos; }));
  }
}

TEST(RemoteTasks, ThatDoNotComeAreTheGamesOwn) {
  constexpr std::string_view one =
      R"(,"MetaTaskData": {"MetaTasks": [null, {"Level":1,"TaskNo":1,"Precondition":1,"Cost":1}]})";
  for (const std::string_view tasks : {std::string_view(), one}) {
    SCOPED_TRACE(tasks);
    // The task text brings its own comma, so the JSON stays valid when it is empty.
    const std::string pace = JoinText(R"({"IsDefault": false, "MetaEditUnlockLevel": 2)", tasks, "}");
    Player player({.Level = 12, .Episode = 2, .Remote = {{"ql_meta_pace_config", pace}}});
    player.Idle();
    player.Restart();
    player.ClosePopups();
    player.Tap("EditIcon/Inner");
    player.Idle();
    // Six tasks must show in both cases; the sent list with a null and a single task may not
    // replace them.
    EXPECT_EQ(player.TextAt("Progress/Count"), "0/6");
  }
}

}  // namespace
}  // namespace quillon
