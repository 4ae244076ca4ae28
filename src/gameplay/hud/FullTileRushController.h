#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "config/models/events/VeskFullTileRushConfig.h"

namespace quillon {

struct LevelData;

/// Turns the time that is left of a level against the clock into stars. No level is played that way today.
class FullTileRushController {
 public:
  using Config = std::shared_ptr<const VeskFullTileRushConfig>;
  explicit FullTileRushController(const LevelData& levelData,
                                  const Config& config = VeskFullTileRushConfig::GetFullTileRushConfig());

  /// One for being in time, and one for each share of the time that is more than kept.
  std::int32_t GetResultStarCount() const;
  /// The most that the level can give.
  std::int32_t GetLevelStarCount() const { return std::int32_t(earnStarPercentages_.size()) + 1; }
  const std::vector<std::int32_t>& EarnStarPercentages() const { return earnStarPercentages_; }
  std::int32_t GetLevelEndOfferAddSeconds() const { return levelEndOfferAddSeconds_; }

  double RemainingDuration = 0;  ///< in seconds

 private:
  std::vector<std::int32_t> earnStarPercentages_;
  std::int32_t levelEndOfferAddSeconds_ = 0;
  float levelDuration_ = 0;
};

}  // namespace quillon
