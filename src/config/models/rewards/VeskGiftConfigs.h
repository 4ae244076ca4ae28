#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "config/models/rewards/FeatureRewardModel.h"
#include "data/records/Amount.h"
#include "data/records/Limits.h"

namespace quillon {

/// A present for reaching a level.
struct GiftModel {
  std::int32_t Level = 0;  ///< the gift comes when this level begins
  FeatureRewardModel Reward;

  using Members = Fields<Field<&GiftModel::Level>, Field<&GiftModel::Reward>>;

  /// All that it can give; 0 if there are none.
  std::int32_t Coins() const {
    std::int32_t coins = 0;
    for (const FeatureCurrencyModel& part : Reward.GetCurrencyRewards()) {
      if (part.Type == CurrencyType::Coin) coins = ChangedAmount(coins, part.Quantity);
    }
    return coins;
  }
};

/// Gifts on the way through the levels.
struct VeskLevelGiftConfig {
  bool IsDefault = false;
  std::vector<GiftModel> GiftList;

  using Members = Fields<Field<&VeskLevelGiftConfig::IsDefault>, Field<&VeskLevelGiftConfig::GiftList>>;
  std::string_view DefaultResource() const { return "default_level_gift_config"; }
};

/// The gift of the day.
struct VeskDailyGiftConfig {
  bool IsDefault = false;
  std::int32_t ShowLevel = 0;
  FeatureRewardModel DailyGiftReward;

  using Members = Fields<Field<&VeskDailyGiftConfig::IsDefault>, CountField<&VeskDailyGiftConfig::ShowLevel>,
                         Field<&VeskDailyGiftConfig::DailyGiftReward>>;
  std::string_view DefaultResource() const { return "default_daily_gift_config"; }
};

}  // namespace quillon
