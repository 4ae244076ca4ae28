#pragma once
#include <cstdint>
#include <memory>

#include "config/models/SeasonPassJsonData.h"

namespace quillon {

/// How far the player has come in a season.
struct SeasonPassItemEntity {
  bool IsFinished = false;
  std::int32_t Point = 0;

  static bool IsInsideInterval() { return false; }
  /// Home has yet to show them.
  void AddWaitingPoint(std::int32_t /*count*/) {}
};

/// The season that runs now. There is none yet.
struct ActiveSeason {
  bool Available = false;
  bool ShowEligible = false;  ///< only announced, since the player's level is too low
  std::shared_ptr<quillon::SeasonPassItemEntity> SeasonPassItemEntity;
  std::shared_ptr<SeasonPassJsonData> ActiveSeasonJsonData;
};

}  // namespace quillon
