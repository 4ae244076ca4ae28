#pragma once
#include <cstdint>

#include "features/FeatureEntity.h"

// When a feature runs and for whom, as its schedule says. Times are seconds on the feature's clock.
namespace quillon {

struct FeatureVeskConfig;

/// The time of one round.
struct FeatureWindow {
  std::int64_t Start = 0;
  std::int64_t End = 0;
  bool operator==(const FeatureWindow&) const = default;
};

/// The window that runs now, or else the next one. A round that the player has joined lasts longer by its competition,
/// and stays the one that runs until then. `saved` may be none.
FeatureWindow WindowAt(const FeatureVeskConfig& schedule, std::int64_t now, const FeatureEntity* saved = nullptr);

/// From when the round that begins at `start` is announced; 0 if rounds aren't.
std::int64_t TeaserStart(const FeatureVeskConfig& schedule, std::int64_t start);

/// `Active`, `EligibleTeaser` or `NotEligible`.
FeatureState LevelGate(const FeatureVeskConfig& schedule, std::int32_t level);
/// `Finished`, `Active`, `TimeTeaser` or `NotTime`. Between two windows a round that was saved stays `Finished`.
FeatureState TimeGate(const FeatureVeskConfig& schedule, FeatureWindow window, std::int64_t savedStart,
                      std::int64_t now);

}  // namespace quillon
