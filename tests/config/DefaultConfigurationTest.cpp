#include <gtest/gtest.h>

#include <set>

#include "config/Features.h"
#include "config/models/VeskAdsConfigs.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskDailyChallengeConfig.h"
#include "config/models/VeskDynamicDifficultyConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/VeskGiftConfigs.h"
#include "config/models/VeskLeaderboardConfig.h"
#include "config/models/VeskMetaPaceConfig.h"
#include "config/models/VeskOfferPopupConfig.h"
#include "config/models/VeskPiggyBankConfig.h"
#include "config/models/VeskRewardedConfig.h"
#include "config/models/VeskSeasonPassConfig.h"
#include "config/models/VeskStreakConfig.h"
#include "config/models/VeskTutorialConfig.h"
#include "config/models/VeskUserProfileConfig.h"
#include "engine/core/Text.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"

namespace quillon {
namespace {

/// Reads a text as strictly as a designer would like it.
template <class T>
T Read(std::string_view json, std::string_view source) {
  T record;
  std::vector<std::string> problems;
  const JsonOptions options = {.Rules = JsonRules::Designed, .Source = source, .Problems = &problems};
  EXPECT_TRUE(ReadJson(json, record, options)) << source;
  for (const std::string& problem : problems) ADD_FAILURE() << problem;
  return record;
}
std::string FileOf(std::string_view name) {
  return ReadWholeFile(Folders::Assets() / "remote" / (std::string(name) + ".json")).value_or("");
}
template <class T>
T Shipped(std::string_view ending = "") {
  const std::string name = JoinText(T().DefaultResource(), ending);
  T record = Read<T>(FileOf(name), name);
  EXPECT_FALSE(record.IsDefault) << name;
  return record;
}

TEST(DefaultConfigurationTest, EveryFileIsReadWithoutAWord) {
  Shipped<VeskCosmeticConfig>();
  Shipped<VeskDailyGiftConfig>();
  Shipped<VeskLevelGiftConfig>();
  Shipped<VeskPiggyBankConfig>();
  Shipped<VeskDynamicDifficultyConfig>();
  Shipped<VeskFeatureTutorialConfig>();
  Shipped<VeskAutoPopupConfig>();
  Shipped<VeskOfferPopupConfig>();
  Shipped<VeskInterstitialConfig>();
  Shipped<VeskRewardedConfig>();
  Shipped<VeskAppsflyerConfig>();
  for (std::string_view game : {"", "_brastow"}) {
    EXPECT_FALSE(Shipped<VeskLevelChestConfig>(game).LevelChestList.empty());
    const auto shop = Shipped<VeskShopConfig>(game);
    std::set<std::string> products;
    auto isNew = [&](const auto& packages) {
      return std::ranges::all_of(packages,
                                 [&](const auto& one) { return products.insert(one.AndroidPackageID).second; });
    };
    EXPECT_TRUE(isNew(shop.ShopBasePackages) && isNew(shop.ShopCoinPackages) && isNew(shop.ShopBundlePackages) &&
                isNew(shop.ShopSpecialPackages))
        << "a product of the store sells two things";
  }
}

TEST(DefaultConfigurationTest, TheEconomyHasAnAnswerToEverythingThatIsAskedInALevel) {
  const auto economy = Shipped<VeskGeneralEconomyConfig>();
  for (LevelData::LevelType type : EnumValues<LevelData::LevelType>()) {
    EXPECT_GT(economy.GetLevelCoin(type), 0);
    EXPECT_GT(economy.GetLevelLikes(type, 60), 0);
  }
  for (GameplayBoosterType type : EnumValues<GameplayBoosterType>()) {
    const VeskGameplayBoosterItemModel* booster = economy.BoosterConfig.GetBoosterModel(type);
    ASSERT_TRUE(booster);
    EXPECT_GT(booster->CoinPrice, 0) << "gifts are drawn by their prices";
  }
  ASSERT_TRUE(economy.RateUsLevels);
  EXPECT_GE(economy.RateUsLevels->size(), 3u);
}

TEST(DefaultConfigurationTest, WhatBelongsTogetherFits) {
  const auto streak = Shipped<VeskStreakConfig>();
  EXPECT_EQ(streak.Checkpoints.size(), streak.Rewards.size());
  EXPECT_FALSE(streak.Disabled);

  const auto pace = Shipped<VeskMetaPaceConfig>();
  std::set<std::int32_t> episodes, chests;
  for (const auto& task : pace.MetaTaskData->MetaTasks) episodes.insert(task->Level);
  const auto rewards = Shipped<VeskEpisodeConfig>().EpisodeRewardData;
  for (const EpisodeRewardItemData& chest : rewards->EpisodeRewardList) chests.insert(chest.Episode);
  EXPECT_EQ(episodes, chests);

  const auto daily = Shipped<VeskDailyChallengeConfig>();
  ASSERT_EQ(daily.Chests.size(), 12u);
  for (const auto& month : daily.Chests) EXPECT_EQ(month.size(), 2u);

  const JsonValue live = Read<JsonValue>(FileOf("live_values"), "live_values");
  auto liveValue = [&]<class T>(T, std::string_view key) { return Read<T>(ToJson(live[key]), key); };
  EXPECT_FALSE(liveValue(FireworkRainVeskConfig(), Features::KeyFireworkRain).Disabled);
  const VeskSeasonPassItem season = liveValue(VeskSeasonPassConfig(), Features::KeySeasonPassConfig).SeasonPassItem;
  ASSERT_TRUE(season.JsonData);
  EXPECT_EQ(season.ID, season.JsonData->ID);
  for (std::int32_t i = 0; const SeasonPassPhaseData& phase : season.JsonData->Phases) EXPECT_EQ(phase.PhaseID, ++i);

  const auto names = Shipped<VeskLeaderboardConfig>().Names;
  const auto opponents = liveValue(VeskUserProfileConfig(), Features::KeyUserProfileConfig).FeatureModels;
  ASSERT_EQ(opponents.size(), 1u);
  EXPECT_GT(std::set(names.begin(), names.end()).size(), opponents[0].UserProfileModels.size() + 1)
      << "each opponent needs a name that nobody else has";
}

}  // namespace
}  // namespace quillon
