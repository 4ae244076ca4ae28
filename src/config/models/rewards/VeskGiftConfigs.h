#pragma once
#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

#include "config/models/rewards/FeatureRewardModel.h"
#include "data/records/Limits.h"

namespace quillon {

/// A present for reaching a level.
struct GiftModel {
  std::int32_t Level = 0;  ///< the gift comes when this level begins
  FeatureRewardModel Reward;

  using Members = Fields<Field<&GiftModel::Level>, Field<&GiftModel::Reward>>;

  /// All that it can give; 0 if there are none.
  std::int32_t Coins() const {
    const std::vector<FeatureCurrencyModel>& currencies = Reward.GetCurrencyRewards();
    const auto coins = std::ranges::find(currencies, CurrencyType::Coin, &FeatureCurrencyModel::Type);
    return coins == currencies.end() ? 0 : coins->Quantity;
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
