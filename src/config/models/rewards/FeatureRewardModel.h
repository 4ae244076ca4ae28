#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/records/Limits.h"
#include "data/records/RewardAmount.h"
#include "engine/core/types/KindField.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

using FeatureCurrencyModel = RewardAmount<CurrencyType>;
using FeatureGameplayBoosterModel = RewardAmount<GameplayBoosterType>;
using FeaturePreBoosterModel = RewardAmount<PreBoosterType>;

/// A booster that works for a time.
struct FeatureTimedBoosterModel {
  TimedBoosterType Type{};
  std::int32_t DurationSeconds = 0;

  using Members =
      Fields<KindField<&FeatureTimedBoosterModel::Type>, SecondsField<&FeatureTimedBoosterModel::DurationSeconds>>;
};

struct VeskBoosterConfig;

/// What a reward is drawn from, and what came out. The cheaper something is in coins, the likelier it is. A draw holds
/// until it is reset, or the run ends. In this game nothing draws boosters for the start of a level, nor such that work
/// for a time.
struct FeatureProbabilisticRewardModel {
  bool PickOneReward = false;  ///< boosters or a currency, not both
  // How many different boosters.
  std::int32_t GameplayBoosterTypeCount = 0;
  std::int32_t PreBoosterTypeCount = 0;
  std::int32_t TimedBoosterTypeCount = 0;
  // Amounts of currencies, of which one is drawn.
  std::vector<std::int32_t> CoinCountOptions;
  std::vector<std::int32_t> LikeCountOptions;
  std::vector<std::int32_t> CosmeticCurrencyCountOptions;
  // How much of each booster.
  std::int32_t GameplayBoosterRewardCount = 0;
  std::int32_t PreBoosterRewardCount = 0;
  std::int32_t TimedBoosterRewardSeconds = 0;
  // The result.
  std::vector<FeatureCurrencyModel> Currencies;
  std::vector<FeatureGameplayBoosterModel> GameplayBoosters;
  std::vector<FeaturePreBoosterModel> PreBoosters;
  std::vector<FeatureTimedBoosterModel> TimedBoosters;
  bool RewardsAreSet = false;

  using Self = FeatureProbabilisticRewardModel;
  using Members = Fields<Field<&Self::PickOneReward>, CountField<&Self::GameplayBoosterTypeCount>,
                         CountField<&Self::PreBoosterTypeCount>, CountField<&Self::TimedBoosterTypeCount>,
                         CountField<&Self::CoinCountOptions>, CountField<&Self::LikeCountOptions>,
                         CountField<&Self::CosmeticCurrencyCountOptions>, CountField<&Self::GameplayBoosterRewardCount>,
                         CountField<&Self::PreBoosterRewardCount>, SecondsField<&Self::TimedBoosterRewardSeconds>,
                         Field<&Self::Currencies>, Field<&Self::GameplayBoosters>, Field<&Self::PreBoosters>,
                         Field<&Self::TimedBoosters>, Field<&Self::RewardsAreSet>>;

  /// Draws boosters for a level and a currency. Nothing is drawn before the economy is known.
  void SetNewRewards();
  void ResetReward();

  // The single draws; each adds to the result.
  /// False if the economy has too few boosters.
  bool CheckGameplayBoosterRewards(const VeskBoosterConfig& boosters);
  void CheckPreBoosterRewards(const VeskBoosterConfig& boosters);
  void CheckTimedBoosterRewards(const VeskBoosterConfig& boosters);
  void CheckCurrencyRewards(std::int32_t likeCoinValue, std::int32_t cosmeticCurrencyCoinValue);
  void AddOrCombineCurrency(const FeatureCurrencyModel& currency);
};

/// What one step of a feature gives, or a chest, or a gift: fixed lists, or a draw. Nobody reads `RequiredPoints`
/// and `IsChest`.
struct FeatureRewardModel {
  /// A reward as analytics is told of it.
  struct FeatureRewardFirebaseModel {
    std::string coin = "0", like = "0", b1 = "0", b2 = "0", b3 = "0", b4 = "0", b5 = "0";

    using Self = FeatureRewardFirebaseModel;
    using Members = Fields<Field<&Self::coin>, Field<&Self::like>, Field<&Self::b1>, Field<&Self::b2>, Field<&Self::b3>,
                           Field<&Self::b4>, Field<&Self::b5>>;

    void Initialize(const std::vector<FeatureCurrencyModel>& currencies,
                    const std::vector<FeatureGameplayBoosterModel>& boosters);
    std::string ToString() const;
  };

  std::int32_t ID = 0;  ///< the step's number
  std::int32_t RequiredPoints = 0;
  bool IsProbabilistic = false;  ///< drawn from `ProbabilisticReward`, not taken from the lists
  bool IsChest = false;
  std::int32_t ChestIndex = 0;  ///< which picture its chest has
  /// Copies share it, so that what one of them books is what another shows.
  std::shared_ptr<FeatureProbabilisticRewardModel> ProbabilisticReward;
  std::vector<FeatureCurrencyModel> Currencies;
  std::vector<FeatureGameplayBoosterModel> GameplayBoosters;
  std::vector<FeaturePreBoosterModel> PreBoosters;
  std::vector<FeatureTimedBoosterModel> TimedBoosters;

  using Members = Fields<Field<&FeatureRewardModel::ID>, CountField<&FeatureRewardModel::RequiredPoints>,
                         Field<&FeatureRewardModel::IsProbabilistic>, Field<&FeatureRewardModel::IsChest>,
                         Field<&FeatureRewardModel::ChestIndex>, Field<&FeatureRewardModel::ProbabilisticReward>,
                         Field<&FeatureRewardModel::Currencies>, Field<&FeatureRewardModel::GameplayBoosters>,
                         Field<&FeatureRewardModel::PreBoosters>, Field<&FeatureRewardModel::TimedBoosters>>;

  // A reward that is drawn is drawn by the first of these.
  const std::vector<FeatureCurrencyModel>& GetCurrencyRewards() const;
  const std::vector<FeatureGameplayBoosterModel>& GetGameplayBoosterRewards() const;
  const std::vector<FeaturePreBoosterModel>& GetPreBoosterRewards() const;
  const std::vector<FeatureTimedBoosterModel>& GetTimedBoosterRewards() const;
  FeatureRewardFirebaseModel FirebaseModel() const;

  /// Books its currencies and its boosters for a level, but no others, and leaves the counters to its animation.
  /// One that a win gives is delayed: its likes show later, and the win itself tells the leaderboard. Answers what
  /// analytics is told of it.
  std::string AddRewardsToEntity(const std::string& trigger, bool isDelayed) const;

 private:
  /// None for a fixed reward.
  const FeatureProbabilisticRewardModel* Drawn() const;
};

}  // namespace quillon
