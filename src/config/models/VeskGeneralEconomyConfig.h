#pragma once
#include <cstdint>
#include <vector>

#include "data/records/BoosterTypes.h"
#include "engine/core/Fields.h"

namespace quillon {

struct VeskGameplayBoosterItemModel {
  quillon::GameplayBoosterType GameplayBoosterType{};
  std::int32_t UnlockLevel = 0;
  std::int32_t DefaultStartAmount = 0;  ///< what a new player has of it

  using Members = Fields<Field<&VeskGameplayBoosterItemModel::GameplayBoosterType>,
                         Field<&VeskGameplayBoosterItemModel::UnlockLevel>,
                         Field<&VeskGameplayBoosterItemModel::DefaultStartAmount>>;
};
struct VeskPreBoosterItemModel {
  quillon::PreBoosterType PreBoosterType{};
  std::int32_t UnlockLevel = 0;

  using Members = Fields<Field<&VeskPreBoosterItemModel::PreBoosterType>, Field<&VeskPreBoosterItemModel::UnlockLevel>>;
};
struct VeskTimedBoosterItemModel {
  quillon::TimedBoosterType TimedBoosterType{};
  std::int32_t UnlockLevel = 0;

  using Members =
      Fields<Field<&VeskTimedBoosterItemModel::TimedBoosterType>, Field<&VeskTimedBoosterItemModel::UnlockLevel>>;
};

/// From which level on each booster is there.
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

/// What things cost and give. Only the boosters are known yet.
struct VeskGeneralEconomyConfig {
  VeskBoosterConfig BoosterConfig;

  using Members = Fields<Field<&VeskGeneralEconomyConfig::BoosterConfig>>;
};

}  // namespace quillon
