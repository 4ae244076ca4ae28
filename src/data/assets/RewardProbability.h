#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/scene/Assets.h"

namespace quillon {

/// Rewards to draw from, and how likely each is. Nothing in this game draws so: a `FeatureRewardModel` does it.
struct GenericRewardProbability {
  struct GenericProbabilityItem {
    std::int64_t Value = 0;
    float Percentage = 0;  ///< a share, from 0 to 1

    using Members = Fields<Field<&GenericProbabilityItem::Value>, Field<&GenericProbabilityItem::Percentage>>;
  };

  std::string Name;
  std::string Notes;  ///< among designers
  std::vector<GenericProbabilityItem> GenericProbabilityList;

  using Members = Fields<Field<&GenericRewardProbability::Name>, Field<&GenericRewardProbability::Notes>,
                         Field<&GenericRewardProbability::GenericProbabilityList>>;

  /// 0 from an empty list.
  std::int32_t PickValueByProbability() const;
};

/// Such rewards in tiers, and at which levels they come. Nobody reads them.
struct ProbabilityRewardMechanicData {
  std::int32_t ShowLevel = 0;
  std::int32_t FirstRewardLevel = 0;
  std::int32_t RewardLevelInterval = 0;
  std::vector<GenericRewardProbability> ProbabilityTierList;

  using Members =
      Fields<Field<&ProbabilityRewardMechanicData::ShowLevel>, Field<&ProbabilityRewardMechanicData::FirstRewardLevel>,
             Field<&ProbabilityRewardMechanicData::RewardLevelInterval>,
             Field<&ProbabilityRewardMechanicData::ProbabilityTierList>>;
};

}  // namespace quillon
