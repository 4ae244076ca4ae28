#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>

#include "config/models/events/FeverCheckpoint.h"
#include "config/models/events/VeskFeverConfig.h"
#include "data/records/RewardMechanicEntity.h"
#include "events/kinds/FeverType.h"
#include "framework/utils/RecurringWindow.h"

namespace quillon {

/// A player's way up the steps of a fever, within one round. The event sleeps.
struct FeverClimb {
  quillon::FeverType Type{};
  std::shared_ptr<const VeskFeverConfig> Config;
  std::shared_ptr<FeverEntity> Entity;
  TimeWindow Round;

  /// Puts the player's record into the round that runs now, or comes next; whoever reads or writes it begins here.
  /// Without a configuration, by the designers' data.
  static FeverClimb Now(quillon::FeverType type, std::shared_ptr<const VeskFeverConfig> config = nullptr);

  /// And the player takes part.
  bool IsRunning() const;
  /// The record has gone on to another round, or is about to.
  bool IsOver() const;

  /// How far it is to a checkpoint.
  struct Goal {
    FeverCheckpoint Checkpoint;
    std::int32_t Progress = 0;

    std::int32_t Points() const { return Checkpoint.RequiredPoints; }
    std::int32_t Percent() const { return Points() > 0 ? std::min(Progress, Points()) * 100 / Points() : 0; }
  };
  /// The checkpoint of the step that the player is on; none if there is none so low.
  std::optional<Goal> CurrentGoal() const;
  /// The one that was next when the player had so many points; there must be checkpoints.
  Goal GoalAt(std::int64_t points) const;
  bool IsLast(const FeverCheckpoint& checkpoint) const { return checkpoint.Step == Config->Checkpoints.back().Step; }
  bool IsClaimed(std::int32_t step) const { return std::ranges::count(Entity->ClaimedCheckpoints, step) > 0; }
  /// And nothing waits to be shown.
  bool IsAllClaimed() const;

  /// What a won level has brought, doubled if it was, for the round that runs now. Each checkpoint that is reached pays
  /// at once, and waits in the record to be shown.
  void Collect(std::int32_t points) const;
};

}  // namespace quillon
