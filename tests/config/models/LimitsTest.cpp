/*
 * Checks that numbers in remote configs are brought into a permitted range while they are read, so
 * negative or extreme values never reach the code that calculates with them.
 */
#include <gtest/gtest.h>

#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "config/vesk/features/Feature.h"
#include "engine/core/Log.h"

namespace quillon {
namespace {

TEST(RemoteNumbers, AreBroughtWithinTheirLimitsWhereTheyAreRead) {
  LogCapture log;
  const auto economy = Feature::Make<VeskGeneralEconomyConfig>(R"({"StartingCoin": -1, "FirstLevelLikeReward": 7,
      "LevelRewardList": [{"LevelType": 0, "CoinReward": "-5000", "LikeMultiplier": 1e30}]})",
                                                               "economy");
  EXPECT_EQ(economy->StartingCoin, 0);
  EXPECT_EQ(economy->FirstLevelLikeReward, 7);
  EXPECT_EQ(economy->GetLevelCoin(LevelType::Default), 0);
  // The multiplier of 1e30 acts as 1000 here, as 300 times 1000 is 300'000.
  EXPECT_EQ(economy->GetLevelLikes(LevelType::Default, 300), 300'000);
  // One warning for each number that was changed: -1, -5000 and 1e30. The 7 is within its limits
  // and gives none.
  EXPECT_EQ(log.Warnings().size(), 3u);

  EXPECT_EQ(Feature::Make<VeskPiggyBankConfig>(R"({"CoinRewardConsecutive": [5, -5, 2147483647]})", "bank")
                ->CoinRewardConsecutive,
            (std::vector{5, 0, 1'000'000}));
  const auto streak =
      Feature::Make<VeskStreakConfig>(R"({"DurationSeconds": 9223372036854775807, "StartSeconds": -3})", "streak");
  // The limit is 3650 days, or 315'360'000 seconds.
  EXPECT_EQ(streak->DurationSeconds, 3650 * 86'400);
  EXPECT_EQ(streak->StartSeconds, 0);
}

}  // namespace
}  // namespace quillon
