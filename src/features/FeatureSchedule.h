#pragma once
#include <cstdint>

#include "features/FeatureEntity.h"
#include "framework/utils/RecurringWindow.h"

// When a feature runs and for whom, as its schedule says. Times are seconds on the feature's clock.
namespace quillon {

struct FeatureVeskConfig;

/// That of a saved round, wherever the schedule has been moved since. One that the player has joined lasts longer by
/// its competition.
TimeWindow WindowOf(const FeatureVeskConfig& schedule, const FeatureEntity& saved);
/// The window that runs now, or else the next one. A round that has begun is the one that runs until its own end.
/// `saved` may be none.
TimeWindow WindowAt(const FeatureVeskConfig& schedule, std::int64_t now, const FeatureEntity* saved = nullptr);

/// From when the round that begins at `start` is announced; 0 if rounds aren't.
std::int64_t TeaserStart(const FeatureVeskConfig& schedule, std::int64_t start);

/// `Active`, `EligibleTeaser` or `NotEligible`.
FeatureState LevelGate(const FeatureVeskConfig& schedule, std::int32_t level);
/// `Finished`, `Active`, `TimeTeaser` or `NotTime`. Between two windows a round that was saved stays `Finished`.
FeatureState TimeGate(const FeatureVeskConfig& schedule, TimeWindow window, std::int64_t savedStart, std::int64_t now);

}  // namespace quillon
