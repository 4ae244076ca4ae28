#pragma once
#include <cstdint>

#include "data/records/Limits.h"
#include "engine/core/types/KindField.h"
#include "events/kinds/BoosterTypes.h"

namespace quillon {

/// One kind of booster in a bundle: for use before a level, for a time, or else for use in a level.
struct BundleBoosterExtra {
  quillon::GameplayBoosterType GameplayBoosterType{};
  quillon::PreBoosterType PreBoosterType{};
  quillon::TimedBoosterType TimedBoosterType{};
  std::int32_t Amount = 0;
  std::int64_t DurationMs = 0;  ///< of one that works for a time
  bool IsPreBooster = false;
  bool IsTimedBooster = false;

  using Members =
      Fields<KindField<&BundleBoosterExtra::GameplayBoosterType>, KindField<&BundleBoosterExtra::PreBoosterType>,
             KindField<&BundleBoosterExtra::TimedBoosterType>, CountField<&BundleBoosterExtra::Amount>,
             Bounded<&BundleBoosterExtra::DurationMs, 0, 3650LL * 24 * 60 * 60 * 1000>,
             Field<&BundleBoosterExtra::IsPreBooster>, Field<&BundleBoosterExtra::IsTimedBooster>>;
};

}  // namespace quillon
