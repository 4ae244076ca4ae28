#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "config/models/events/FeverData.h"
#include "data/records/RewardMechanicEntity.h"
#include "framework/utils/RecurringWindow.h"

namespace quillon {

/// A player's way up the ladder of fame, within one window.
struct LadderClimb {
  std::shared_ptr<const LadderOfFameData> Data;
  std::shared_ptr<LadderOfFameEntity> Entity;
  std::int64_t StartMs = 0;

  /// The player's record in the window that runs now, or comes next. Windows open at the same hour in every time zone.
  static LadderClimb Now();

  bool IsClaimed(std::int32_t step) const { return std::ranges::count(Entity->ClaimedCheckpoints, step) > 0; }
  bool IsAllClaimed() const;
  /// The steps of the checkpoints that are reached and not taken.
  std::vector<std::int32_t> ClaimableSteps() const;
  /// From this one on.
  RecurringWindow Rounds() const { return {StartMs, Data->DurationSeconds * 1000, Data->IntervalSeconds * 1000}; }
  bool IsOver() const;

  /// The two checkpoints between which a step lies; the ground counts as one, and the top as the end of the last way.
  struct Stretch {
    std::int32_t From = 0, To = 0;

    std::int32_t PercentAt(std::int32_t step) const { return To == From ? 0 : (step - From) * 100 / (To - From); }
  };
  Stretch StretchOf(std::int32_t step) const;

  /// Strikes a checkpoint from the record and pays it. Its rewards wait for their flight home.
  void Claim(const LadderOfFameCheckpoint& checkpoint) const;
};

}  // namespace quillon
