/*
 * Describes what the steps of a feature give, as plain records without logic of their own. A
 * reward carries four lists of fixed entries, one for each kind, and beside them the terms for a
 * drawn reward. Each record names its fields in `Members`, where amounts are marked as counts and
 * durations as seconds, apart from plain fields. A field that is added to a record needs its entry
 * there too.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "data/records/Limits.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

// An entry made by default has a quantity of 0, so it stands for no currency at all.
struct FeatureCurrencyModel {
  CurrencyType Type{};
  std::int32_t Quantity = 0;

  using Members = Fields<Field<&FeatureCurrencyModel::Type>, CountField<&FeatureCurrencyModel::Quantity>>;
};
struct FeatureGameplayBoosterModel {
  GameplayBoosterType Type{};
  std::int32_t Quantity = 0;

  using Members = Fields<Field<&FeatureGameplayBoosterModel::Type>, CountField<&FeatureGameplayBoosterModel::Quantity>>;
};
struct FeaturePreBoosterModel {
  PreBoosterType Type{};
  std::int32_t Quantity = 0;

  using Members = Fields<Field<&FeaturePreBoosterModel::Type>, CountField<&FeaturePreBoosterModel::Quantity>>;
};
// Its amount is a time, not a number of pieces: 1800 means half an hour of the booster.
struct FeatureTimedBoosterModel {
  TimedBoosterType Type{};
  std::int32_t DurationSeconds = 0;

  using Members =
      Fields<Field<&FeatureTimedBoosterModel::Type>, SecondsField<&FeatureTimedBoosterModel::DurationSeconds>>;
};

/// What a reward is drawn from. Nothing is drawn yet.
struct FeatureProbabilisticRewardModel {
  bool PickOneReward = false;  ///< boosters or a currency, not both
  std::int32_t GameplayBoosterTypeCount = 0;
  std::int32_t PreBoosterTypeCount = 0;
  std::int32_t TimedBoosterTypeCount = 0;
  // These three hold several amounts each, where the boosters have a single number. They are
  // marked as counts all the same.
  std::vector<std::int32_t> CoinCountOptions;
  std::vector<std::int32_t> LikeCountOptions;
  std::vector<std::int32_t> CosmeticCurrencyCountOptions;
  std::int32_t GameplayBoosterRewardCount = 0;
  std::int32_t PreBoosterRewardCount = 0;
  // In seconds, unlike the two reward counts above it.
  std::int32_t TimedBoosterRewardSeconds = 0;

  using Members = Fields<Field<&FeatureProbabilisticRewardModel::PickOneReward>,
                         CountField<&FeatureProbabilisticRewardModel::GameplayBoosterTypeCount>,
                         CountField<&FeatureProbabilisticRewardModel::PreBoosterTypeCount>,
                         CountField<&FeatureProbabilisticRewardModel::TimedBoosterTypeCount>,
                         CountField<&FeatureProbabilisticRewardModel::CoinCountOptions>,
                         CountField<&FeatureProbabilisticRewardModel::LikeCountOptions>,
                         CountField<&FeatureProbabilisticRewardModel::CosmeticCurrencyCountOptions>,
                         CountField<&FeatureProbabilisticRewardModel::GameplayBoosterRewardCount>,
                         CountField<&FeatureProbabilisticRewardModel::PreBoosterRewardCount>,
                         SecondsField<&FeatureProbabilisticRewardModel::TimedBoosterRewardSeconds>>;
};

/// What one step of a feature gives. Only fixed rewards are known yet.
struct FeatureRewardModel {
  // A plain field, like `ChestIndex`: both are numbers that tell things apart, not amounts, so
  // they aren't marked as counts.
  std::int32_t ID = 0;  ///< the step's number
  std::int32_t RequiredPoints = 0;
  // Both sides are present in every record, whatever this says. Whoever reads a reward must look
  // here first, because the getters below don't.
  bool IsProbabilistic = false;  ///< drawn from `ProbabilisticReward`, not taken from the lists
  bool IsChest = false;
  // It is 0 by default also where there is no chest; only `IsChest` tells whether there is one.
  std::int32_t ChestIndex = 0;  ///< which picture its chest has
  FeatureProbabilisticRewardModel ProbabilisticReward;
  // Any of the four lists may be empty, which means that the step has no fixed reward of that
  // kind.
  std::vector<FeatureCurrencyModel> Currencies;
  std::vector<FeatureGameplayBoosterModel> GameplayBoosters;
  std::vector<FeaturePreBoosterModel> PreBoosters;
  std::vector<FeatureTimedBoosterModel> TimedBoosters;

  using Members = Fields<Field<&FeatureRewardModel::ID>, CountField<&FeatureRewardModel::RequiredPoints>,
                         Field<&FeatureRewardModel::IsProbabilistic>, Field<&FeatureRewardModel::IsChest>,
                         Field<&FeatureRewardModel::ChestIndex>, Field<&FeatureRewardModel::ProbabilisticReward>,
                         Field<&FeatureRewardModel::Currencies>, Field<&FeatureRewardModel::GameplayBoosters>,
                         Field<&FeatureRewardModel::PreBoosters>, Field<&FeatureRewardModel::TimedBoosters>>;

  /// Grants all of it, and describes it for analytics. It grants nothing yet.
  std::string AddRewardsToEntity(const std::string& /*trigger*/, bool /*isDelayed*/) const { return ""; }

  // The getters return the record's own lists, not copies. A reference is good only while the
  // record lives and must not be kept from a temporary one. They return the fixed entries even
  // when `IsProbabilistic` is set.
  const std::vector<FeatureCurrencyModel>& GetCurrencyRewards() const { return Currencies; }
  const std::vector<FeatureGameplayBoosterModel>& GetGameplayBoosterRewards() const { return GameplayBoosters; }
  const std::vector<FeaturePreBoosterModel>& GetPreBoosterRewards() const { return PreBoosters; }
  const std::vector<FeatureTimedBoosterModel>& GetTimedBoosterRewards() const { return TimedBoosters; }
};

}  // namespace quillon
