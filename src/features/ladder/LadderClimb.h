#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "config/models/events/FeverData.h"
#include "data/records/RewardMechanicEntity.h"
#include "framework/utils/RecurringWindow.h"

namespace quillon {

/// A player's way up the ladder of fame, within one round. The event sleeps.
struct LadderClimb {
  std::shared_ptr<const LadderOfFameData> Data;
  std::shared_ptr<LadderOfFameEntity> Entity;
  TimeWindow Round;

  /// Puts the player's record into the round that runs now, or comes next; whoever reads or writes it begins here.
  /// Rounds open at the same hour in every time zone. Nothing changes while the ladder sleeps.
  static LadderClimb Now();

  bool IsClaimed(std::int32_t step) const { return std::ranges::count(Entity->ClaimedCheckpoints, step) > 0; }
  bool IsAllClaimed() const;
  /// The steps of the checkpoints that are reached and not taken.
  std::vector<std::int32_t> ClaimableSteps() const;
  /// And the player takes part.
  bool IsRunning() const;
  /// The record has gone on to another round, or is about to.
  bool IsOver() const;

  /// The two checkpoints between which a step lies; the ground counts as one, and the top as the end of the last way.
  struct Stretch {
    std::int32_t From = 0, To = 0;

    std::int32_t PercentAt(std::int32_t step) const { return To == From ? 0 : (step - From) * 100 / (To - From); }
  };
  Stretch StretchOf(std::int32_t step) const;

  /// Strikes a checkpoint from the record and pays it. Its rewards wait for their flight home. False if there is
  /// nothing to claim.
  bool Claim(const LadderOfFameCheckpoint& checkpoint) const;
};

}  // namespace quillon
