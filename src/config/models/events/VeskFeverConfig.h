#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "config/models/events/FeverCheckpoint.h"
#include "data/records/Limits.h"
#include "events/kinds/FeverType.h"

namespace quillon {

/// When a fever runs, and what it gives. No service sends one yet.
struct VeskFeverConfig {
  bool IsDefault = false;
  quillon::FeverType FeverType{};
  std::int32_t UnlockLevel = 0;
  std::int64_t StartTimeStampUnixSeconds = 0;
  std::int64_t DurationSeconds = 0;
  std::int64_t IntervalSeconds = 0;
  std::vector<std::int32_t> InactiveLevels;
  std::vector<FeverCheckpoint> Checkpoints;
  std::vector<FeverSlotProbability> FeverSlotProbabilityList;

  using Members =
      Fields<Field<&VeskFeverConfig::IsDefault>, Field<&VeskFeverConfig::FeverType>,
             CountField<&VeskFeverConfig::UnlockLevel>, MomentField<&VeskFeverConfig::StartTimeStampUnixSeconds>,
             SecondsField<&VeskFeverConfig::DurationSeconds>, SecondsField<&VeskFeverConfig::IntervalSeconds>,
             Field<&VeskFeverConfig::InactiveLevels>, CountField<&VeskFeverConfig::Checkpoints>,
             Field<&VeskFeverConfig::FeverSlotProbabilityList>>;
  std::string_view DefaultResource() const {
    return FeverType == quillon::FeverType::Bubble ? "default_bubble_config" : "default_balloon_config";
  }

  /// Draws the slot of the tray for a token, among those from `tileIndex` on.
  std::int32_t GetBubbleSlot(std::int32_t tileIndex, const std::vector<std::int32_t>& excludedIndexes,
                             bool plusOne) const;
};

}  // namespace quillon
