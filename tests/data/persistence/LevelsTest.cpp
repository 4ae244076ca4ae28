// How levels get into the game: bundles from the remote configuration, from the game's own files, and the loop behind
// the last level.
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/PlayerTest.h"
#include "engine/system/web/ContentPacks.h"
#include "events/MetaEvents.h"

namespace quillon {
namespace {

/// A bundle whose levels have this many coins, and three tiles in each of their two phases.
std::string Bundle(std::int32_t coins, std::int32_t number = 1) {
  LevelCreateBundleData bundle;
  // Level numbers follow from the bundle's number: with 50 levels to a bundle, the third begins at
  // (3 - 1) * 50 + 1 = 101.
  for (std::int32_t place = 1; place <= UsualBundleSize; place++) {
    auto level = LevelCreateData::Instantiate((number - 1) * UsualBundleSize + place, 2, std::vector{1, 1});
    // Tiles 0 to 2 go to phase 1 and 3 to 5 to phase 2, at x 4, 6 and 8. Two units apart they do
    // not overlap, and three tiles serve the one face that each phase asks for.
    for (std::int32_t tile = 0; tile < 6; tile++) {
      level.AddTileItem(std::make_shared<TileItemData>(
          TileItemData{.GridData = {.X = 4 + tile % 3 * 2, .Y = 4}, .Layer = 1, .Phase = 1 + tile / 3}));
    }
    level.TotalItemCounts = {1, 1};
    level.LevelData->LevelCoin = coins;
    bundle.LevelCreateDataList.push_back(std::make_shared<LevelCreateData>(level));
  }
  return ToJson(bundle);
}

// Puts bundles 1 and 3 and a variant of 3 for group B into a content pack. There is no bundle 2,
// which the case of level 60 relies on.
class LevelsTest : public PlayerTest {
 protected:
  LevelsTest() {
    // The coins are the length of the file name, so a result shows its source: 12 for the plain
    // bundles, 14 for LevelBundle3_B. Bundles from the configuration use 7 or 9.
    for (const char* name : {"LevelBundle1", "LevelBundle3", "LevelBundle3_B"}) {
      WriteWholeFile(Folder / "packs/levels" / name, Bundle(std::string(name).size()));
    }
    WriteWholeFile(Folder / "packs/catalog.json", R"({
      "LevelBundle1": {"Pack": "levels", "File": "LevelBundle1"}, "LevelBundle3": {"Pack": "levels", "File": "LevelBundle3"},
      "LevelBundle3_B": {"Pack": "levels", "File": "LevelBundle3_B"}})");
    Game.ContentPacks().Initialize();
  }
  // Fields other than the bundles and the group keep their local defaults.
  static void SetBundles(std::vector<VeskLevelBundleModel> bundles, std::string group = "A") {
    VeskLevelConfig config = VeskLevelConfig::LocalDefault();
    config.LevelBundles = std::move(bundles);
    config.Group = std::move(group);
    Configure<VeskLevelConfig>(Features::KeyLevelConfig, ToJson(config));
  }
  /// The coins of a level once its bundle is there, or -1.
  std::int32_t CoinsOf(std::int32_t level) {
    *SaveManager::LoadedBundleData = nullptr;
    // The loaded bundle has just been reset, so one left by an earlier call cannot pass for the
    // result of this one.
    SaveManager::LoadLevelBundle({.Level = level});
    Task<bool> loaded = Controller->SaveManager->LoadGameplayDataAsync({.Level = level});
    for (int i = 0; i < 5; i++) Frame();
    // Sets a load that is still running after five frames apart from one that ended without a
    // bundle.
    if (!loaded.IsDone()) return -2;
    return *SaveManager::LoadedBundleData ? Controller->SaveManager->LoadedData.LevelCreateData->LevelData->LevelCoin
                                          : -1;
  }

  Heard<MetaEvents::LevelBundleLoaded> Loaded;
};

TEST_F(LevelsTest, TheGamesOwnBundleStandsInForWhatTheServiceLacks) {
  const std::string good = UtilsData::GzipCompress(Bundle(7)), third = UtilsData::GzipCompress(Bundle(7, 3));
  const struct {
    std::vector<VeskLevelBundleModel> Bundles;
    std::int32_t Level, Coins;
  } cases[] = {
      {{{1, good}, {2, good}, {3, third}}, 120, 7},
      {{{3, third}}, 120, 7},
      {{{1, good}, {2, good}}, 120, 12},
      {{{1, good}, {2, good}, {4, good}}, 120, 12},
      {{{1, "no Base64!"}}, 1, 12},
      {{{1, "AAAA"}}, 1, 12},
      {{{1, UtilsData::GzipCompress("[1")}}, 1, 12},
      {{{1, UtilsData::GzipCompress("null")}}, 1, 12},
      {{{1, ""}}, 1, 12},
      {{{1, good}}, 60, -1},
  };
  // Bundles are found by their number, not their place: the third alone is enough for level 120,
  // and a fourth does not stand in for it. Damaged, empty or null content falls back to the game's
  // own file with 12 coins. Level 60 needs bundle 2, which neither side has, hence -1.
  for (const auto& [bundles, level, coins] : cases) {
    SetBundles(bundles);
    Loaded.Events.clear();
    EXPECT_EQ(CoinsOf(level), coins) << ToJson(bundles).substr(0, 60);
    // The event comes once for each load, even when no bundle was found, so listeners are not left
    // waiting.
    EXPECT_EQ(Loaded.Events.size(), 1u);
  }

  SetBundles({{1, good}});
  // With this preference set, the game's own bundle wins although the configured one is good.
  UtilsData::SaveInt("UseLocalLevels", 1);
  EXPECT_EQ(CoinsOf(1), 12);
}

TEST_F(LevelsTest, GroupsHaveBundlesOfTheirOwn) {
  SetBundles({}, "B");
  // Level 120 lies in bundle 3, which has a variant for B. Level 1 does not, so the plain bundle
  // is used, and so it is for a group name with a path in it.
  EXPECT_EQ(CoinsOf(120), 14);
  EXPECT_EQ(CoinsOf(1), 12) << "but not all";
  SetBundles({}, "../B");
  EXPECT_EQ(CoinsOf(120), 12);
}

TEST_F(LevelsTest, ALevelIsPlayedWithItsLastPhase) {
  Object::Make("services").Add<SDKController>();
  Heard<CommonEvents::DataLoaded> heard;
  CoinsOf(1);
  EXPECT_EQ(Controller->SaveManager->LoadedData.LevelCreateData->GetTotalPhaseCount(), 1);
  // The bundle still has both phases, so the level that is played was cut down as a copy.
  EXPECT_EQ((*SaveManager::LoadedBundleData)->LevelCreateDataList[0]->GetTotalPhaseCount(), 2);
  ASSERT_EQ(heard.Events.size(), 1u);

  (*SaveManager::LoadedBundleData)->LevelCreateDataList.resize(10);
  // Level 75 has place 24 in its bundle, beyond the ten levels left. The load returns false and
  // raises no further event.
  EXPECT_FALSE(Controller->SaveManager->LoadGameplayData({.Level = 75}));
  EXPECT_EQ(heard.Events.size(), 1u);
}

TEST_F(LevelsTest, TheDailyChallengeHasBundlesOfItsOwn) {
  VeskDailyChallengeConfig days;
  days.DailyChallengeBundles = {{1, UtilsData::GzipCompress(Bundle(9))}, {2, "damaged"}};
  Configure<VeskDailyChallengeConfig>(Features::KeyDailyChallengeConfig, ToJson(days));
  // The argument counts from 0: 1 is the damaged bundle, 2 lies past the end, and 0 is the good
  // one.
  EXPECT_FALSE(SaveManager::LoadDailyChallengeLevelBundle(1));
  EXPECT_FALSE(SaveManager::LoadDailyChallengeLevelBundle(2));
  EXPECT_FALSE(SaveManager::LoadDailyChallengeLevelBundle(-1));
  ASSERT_TRUE(SaveManager::LoadDailyChallengeLevelBundle(0));
  EXPECT_TRUE(Controller->SaveManager->LoadGameplayData({.Level = 31, .Bundle = SaveManager::Bundle::DailyChallenge}));
  // The daily level has its own slot, separate from the LoadedData of the usual levels.
  EXPECT_EQ(Controller->SaveManager->LoadedDailyChallengeData.LevelCreateData->LevelData->LevelCoin, 9);
}

TEST_F(LevelsTest, ADesignedLevelTakesThePlaceOfTheMadeOne) {
  auto level = std::make_shared<LevelCreateData>(LevelCreateData::Instantiate(120, 1, std::vector{1}));
  level->AddTileItem(std::make_shared<TileItemData>(TileItemData{.Layer = 1, .Phase = 1}));
  level->LevelData->LevelCoin = 99;
  SaveManager::SaveCreatorData(level, "");
  // Saving goes on over several frames, so it is given time before the level is read back.
  for (int i = 0; i < 5; i++) Frame();
  *SaveManager::LoadedBundleDataDebug = nullptr;
  Task<std::shared_ptr<LevelCreateData>> saved = SaveManager::LoadDebugGameplayData(120, "");
  // Level 121 shares the bundle with 120 and shows that saving one level keeps its neighbours.
  // Level 1000 has no bundle, and its task ends as failed.
  Task<std::shared_ptr<LevelCreateData>> beside = SaveManager::LoadDebugGameplayData(121, "");
  Task<std::shared_ptr<LevelCreateData>> beyond = SaveManager::LoadDebugGameplayData(1000, "");
  for (int i = 0; i < 5; i++) Frame();
  ASSERT_TRUE(saved.IsDone() && beside.IsDone());
  EXPECT_EQ(saved.Result()->LevelData->LevelCoin, 99);
  EXPECT_EQ(beside.Result()->LevelData->LevelCoin, 12) << "the rest is as it came with the game";
  EXPECT_TRUE(beyond.HasFailed());
  EXPECT_EQ(CoinsOf(120), 99) << "for players too";

  SaveManager::TileGroups groups;
  groups["first"] = {"1_1_0", "1_1_1"};
  SaveManager::SaveLevelCreatorGroups(groups, 120);
  // Saving empty groups for 121 must not touch those of 120. A level with nothing saved, such as
  // 7, gives an empty result.
  SaveManager::SaveLevelCreatorGroups({}, 121);
  EXPECT_EQ(ToJson(SaveManager::LoadLevelCreatorSpecificLevelGroup(120)), R"({"first":["1_1_0","1_1_1"]})");
  EXPECT_EQ(SaveManager::LoadLevelCreatorSpecificLevelGroup(7).Count(), 0);
}

TEST_F(LevelsTest, WhatIsDesignedForOneGroupHidesNothingOfTheOthers) {
  // Coins are 90 plus the level number: 95 for level 5, designed for A, and 96 for level 6,
  // designed for B.
  for (const auto& [number, group] : {std::pair(5, "A"), {6, "B"}}) {
    auto level = std::make_shared<LevelCreateData>(LevelCreateData::Instantiate(number, 1, std::vector{1}));
    level->AddTileItem(std::make_shared<TileItemData>(TileItemData{.Layer = 1, .Phase = 1}));
    level->LevelData->LevelCoin = 90 + number;
    SaveManager::SaveCreatorData(level, group);
    for (int i = 0; i < 5; i++) Frame();
  }
  // What is saved for A shows in the other groups as well, while B's level 6 shows only in B. B
  // also still sees level 5, so its own design does not hide the one for A.
  for (const auto& [group, coins] :
       {std::pair("A", std::vector{12, 95, 12}), {"B", std::vector{12, 95, 96}}, {"C", std::vector{12, 95, 12}}}) {
    SetBundles({}, group);
    EXPECT_EQ((std::vector{CoinsOf(4), CoinsOf(5), CoinsOf(6)}), coins) << group;
  }
}

TEST_F(LevelsTest, TheNextBundleIsLoadedInTime) {
  SetBundles({});
  // The numbers are levels before the advance. Going from 49 to 50 reaches the last level of
  // bundle 1, so the next bundle is loaded ahead; 51 is the first level of bundle 2 and loads
  // again. After 1600 the loop leads to 601, the first level of another bundle.
  for (const auto& [level, isLoaded] : std::initializer_list<std::pair<std::int32_t, bool>>{
           {48, false}, {49, true}, {50, true}, {51, false}, {1600, true}}) {
    Controller->UserEntity->Level = level;
    Loaded.Events.clear();
    Controller->UserEntity->AdvanceLevel();
    for (int i = 0; i < 5; i++) Frame();
    EXPECT_EQ(Loaded.Events.size(), std::size_t(isLoaded)) << level;
  }
  EXPECT_EQ(Controller->UserEntity->GetLoopLevel(), 601);
}

}  // namespace
}  // namespace quillon
