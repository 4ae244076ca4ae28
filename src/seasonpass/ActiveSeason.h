#pragma once
#include <memory>

namespace quillon {

/// How far the player has come in a season.
struct SeasonPassItemEntity {
  bool IsFinished = false;

  static bool IsInsideInterval() { return false; }
};

/// The season that runs now. There is none yet.
struct ActiveSeason {
  bool Available = false;
  bool ShowEligible = false;  ///< only announced, since the player's level is too low
  std::shared_ptr<quillon::SeasonPassItemEntity> SeasonPassItemEntity;
};

}  // namespace quillon
