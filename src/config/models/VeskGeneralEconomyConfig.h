#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/levels/LevelData.h"
#include "data/records/Limits.h"
#include "engine/core/types/KindField.h"
#include "events/kinds/BoosterTypes.h"

namespace quillon {

/// A booster as it is sold.
struct VeskBoosterItemModel {
  std::string BoosterNameKey;
  std::string BoosterDescriptionKey;
  std::int32_t CoinPrice = 0;             ///< of one purchase
  std::int32_t DefaultPurchaseCount = 0;  ///< how many one buys at once
  std::int32_t UnlockLevel = 0;
  std::int32_t BoosterUseType = 0;  ///< a `GameplayBooster::BoosterUseTypeEnum`

  /// One without a price isn't given away, and nobody pays for none.
  bool IsForSale() const { return CoinPrice > 0 && DefaultPurchaseCount > 0; }

  using Members =
      Fields<Field<&VeskBoosterItemModel::BoosterNameKey>, Field<&VeskBoosterItemModel::BoosterDescriptionKey>,
             CountField<&VeskBoosterItemModel::CoinPrice>, CountField<&VeskBoosterItemModel::DefaultPurchaseCount>,
             CountField<&VeskBoosterItemModel::UnlockLevel>, Field<&VeskBoosterItemModel::BoosterUseType>>;
};
struct VeskGameplayBoosterItemModel : VeskBoosterItemModel {
  quillon::GameplayBoosterType GameplayBoosterType{};
  std::int32_t DefaultStartAmount = 0;  ///< what a new player has of it

  using Members = Fields<VeskBoosterItemModel::Members, KindField<&VeskGameplayBoosterItemModel::GameplayBoosterType>,
                         CountField<&VeskGameplayBoosterItemModel::DefaultStartAmount>>;
};
struct VeskPreBoosterItemModel : VeskBoosterItemModel {
  quillon::PreBoosterType PreBoosterType{};

  using Members = Fields<VeskBoosterItemModel::Members, KindField<&VeskPreBoosterItemModel::PreBoosterType>>;
};
struct VeskTimedBoosterItemModel : VeskBoosterItemModel {
  quillon::TimedBoosterType TimedBoosterType{};

  using Members = Fields<VeskBoosterItemModel::Members, KindField<&VeskTimedBoosterItemModel::TimedBoosterType>>;
};

/// What boosters cost, and from which level on each is there.
struct VeskBoosterConfig {
  std::vector<VeskGameplayBoosterItemModel> GameplayBoosterModels;
  std::vector<VeskPreBoosterItemModel> PreBoosterModels;
  std::vector<VeskTimedBoosterItemModel> TimedBoosterModels;

  using Members = Fields<Field<&VeskBoosterConfig::GameplayBoosterModels>, Field<&VeskBoosterConfig::PreBoosterModels>,
                         Field<&VeskBoosterConfig::TimedBoosterModels>>;

  // None if the type isn't listed.
  const VeskGameplayBoosterItemModel* GetBoosterModel(GameplayBoosterType type) const;
  const VeskPreBoosterItemModel* GetBoosterModel(PreBoosterType type) const;
  const VeskTimedBoosterItemModel* GetBoosterModel(TimedBoosterType type) const;
};

/// What a win gives, by the type of the level.
struct VeskLevelRewardModel {
  LevelData::LevelType LevelType{};
  std::int32_t CoinReward = 0;
  float LikeMultiplier = 0;  ///< likes for each tile

  using Members = Fields<KindField<&VeskLevelRewardModel::LevelType>, CountField<&VeskLevelRewardModel::CoinReward>,
                         FactorField<&VeskLevelRewardModel::LikeMultiplier>>;
};

/// What a new player has, what a win gives, and what boosters cost.
struct VeskGeneralEconomyConfig {
  bool IsDefault = false;
  std::int32_t StartingCoin = 0;
  std::int32_t StartingCosmeticCurrency = 0;
  std::int32_t LikeCoinValue = 0;  ///< what one is worth in coins, for gifts that are drawn; so is the next
  std::int32_t CosmeticCurrencyCoinValue = 0;
  std::int32_t FirstLevelLikeReward = 0;
  std::optional<std::vector<std::int32_t>> RateUsLevels;  ///< none: as the designers' own list says
  std::vector<VeskLevelRewardModel> LevelRewardList;
  VeskBoosterConfig BoosterConfig;

  using Members =
      Fields<Field<&VeskGeneralEconomyConfig::IsDefault>, CountField<&VeskGeneralEconomyConfig::StartingCoin>,
             CountField<&VeskGeneralEconomyConfig::StartingCosmeticCurrency>,
             CountField<&VeskGeneralEconomyConfig::LikeCoinValue>,
             CountField<&VeskGeneralEconomyConfig::CosmeticCurrencyCoinValue>,
             CountField<&VeskGeneralEconomyConfig::FirstLevelLikeReward>,
             Field<&VeskGeneralEconomyConfig::RateUsLevels>, Field<&VeskGeneralEconomyConfig::LevelRewardList>,
             Field<&VeskGeneralEconomyConfig::BoosterConfig>>;
  std::string_view DefaultResource() const { return "default_general_economy_config"; }

  static std::shared_ptr<VeskGeneralEconomyConfig> GetConfig();
  // 0 for a type that isn't listed.
  std::int32_t GetLevelCoin(LevelData::LevelType type) const;
  std::int32_t GetLevelLikes(LevelData::LevelType type, std::int32_t tileCount) const;
};

}  // namespace quillon
