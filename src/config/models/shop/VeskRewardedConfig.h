#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"
#include "events/kinds/InterstitialTriggerType.h"

namespace quillon {

/// What the player gets for watching an ad.
struct VeskRewardedConfig {
  /// To go on with a lost level.
  struct LevelFailOfferModel {
    bool IsEnabled = false;
    std::int32_t ShowLimitPerLevel = 0;

    using Members = Fields<Field<&LevelFailOfferModel::IsEnabled>, CountField<&LevelFailOfferModel::ShowLimitPerLevel>>;
  };
  /// Coins, after a won level or in the shop.
  struct LevelWinOfferModel {
    bool IsEnabled = false;
    std::int32_t RewardCoinAmount = 0;
    std::int32_t UnlockLevel = 0;
    std::int32_t ShowLevelInterval = 0;

    using Members =
        Fields<Field<&LevelWinOfferModel::IsEnabled>, CountField<&LevelWinOfferModel::RewardCoinAmount>,
               CountField<&LevelWinOfferModel::UnlockLevel>, CountField<&LevelWinOfferModel::ShowLevelInterval>>;
  };
  using ShopOfferModel = LevelWinOfferModel;

  bool IsDefault = false;
  std::vector<InterstitialTriggerType> ConnectedInterstitials;  ///< whose waits begin anew after such an ad
  LevelFailOfferModel LevelFailOffer;
  LevelWinOfferModel LevelWinOffer;
  ShopOfferModel ShopOffer;

  using Members = Fields<Field<&VeskRewardedConfig::IsDefault>, Field<&VeskRewardedConfig::ConnectedInterstitials>,
                         Field<&VeskRewardedConfig::LevelFailOffer>, Field<&VeskRewardedConfig::LevelWinOffer>,
                         Field<&VeskRewardedConfig::ShopOffer>>;
  std::string_view DefaultResource() const { return "default_rewarded_config"; }

  /// None before the remote configuration has begun.
  static std::shared_ptr<VeskRewardedConfig> GetRewardedConfig();
};

}  // namespace quillon
