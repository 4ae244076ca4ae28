#pragma once
#include <cstdint>
#include <vector>

#include "data/records/BoosterTypes.h"
#include "data/records/CurrencyType.h"
#include "engine/core/Fields.h"

namespace quillon {

struct FeatureCurrencyModel {
  CurrencyType Type{};
  std::int32_t Quantity = 0;

  using Members = Fields<Field<&FeatureCurrencyModel::Type>, Field<&FeatureCurrencyModel::Quantity>>;
};

struct FeatureGameplayBoosterModel {
  GameplayBoosterType Type{};
  std::int32_t Quantity = 0;

  using Members = Fields<Field<&FeatureGameplayBoosterModel::Type>, Field<&FeatureGameplayBoosterModel::Quantity>>;
};

/// What one step of a feature gives. Only fixed currencies and boosters for use in a level are known yet.
struct FeatureRewardModel {
  std::vector<FeatureCurrencyModel> Currencies;
  std::vector<FeatureGameplayBoosterModel> GameplayBoosters;

  using Members = Fields<Field<&FeatureRewardModel::Currencies>, Field<&FeatureRewardModel::GameplayBoosters>>;

  const std::vector<FeatureCurrencyModel>& GetCurrencyRewards() const { return Currencies; }
  const std::vector<FeatureGameplayBoosterModel>& GetGameplayBoosterRewards() const { return GameplayBoosters; }
};

}  // namespace quillon
