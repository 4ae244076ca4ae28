#pragma once
#include <cstdint>
#include <vector>

#include "config/models/events/FeverCheckpoint.h"
#include "data/records/CheckpointEntity.h"
#include "data/records/Limits.h"

namespace quillon {

/// A fever as designers make it: when it runs, its steps, and where its tokens lie in the tray. Both fevers sleep.
struct FeverData {
  using FeverCheckpoint = quillon::FeverCheckpoint;
  using FeverSlotProbability = quillon::FeverSlotProbability;

  std::int32_t UnlockLevel = 0;
  std::int64_t StartTimeStampUnixSeconds = 0;
  std::int64_t DurationSeconds = 0;
  std::int64_t IntervalSeconds = 0;  ///< between the end of a window and the next one
  std::vector<std::int32_t> InactiveLevels;
  std::vector<FeverCheckpoint> Checkpoints;  ///< by their steps
  std::vector<FeverSlotProbability> FeverSlotProbabilityList;

  using Members = Fields<CountField<&FeverData::UnlockLevel>, MomentField<&FeverData::StartTimeStampUnixSeconds>,
                         SecondsField<&FeverData::DurationSeconds>, SecondsField<&FeverData::IntervalSeconds>,
                         Field<&FeverData::InactiveLevels>, Field<&FeverData::Checkpoints>,
                         Field<&FeverData::FeverSlotProbabilityList>>;

  /// Draws the slot of the tray for a token, among those from `tileIndex` on. The last one is the extra slot's.
  std::int32_t GetBubbleSlot(std::int32_t tileIndex, const std::vector<std::int32_t>& excludedIndexes,
                             bool plusOne) const;
};

/// A step of the ladder of fame that gives something.
struct LadderOfFameCheckpoint {
  std::int32_t Step = 0;
  quillon::RewardType RewardType{};
  std::int32_t ChestIndex = 0;
  std::vector<CurrencyEpisodeReward> CurrencyRewards;
  std::vector<GameplayBoosterEpisodeReward> GameplayBoosterRewards;
  std::vector<PreBoosterEpisodeReward> PreBoosterRewards;
  std::vector<FeverCheckpoint::TimedBoosterReward> TimedBoosterRewards;

  using Self = LadderOfFameCheckpoint;
  using Members =
      Fields<CountField<&Self::Step>, Field<&Self::RewardType>, Field<&Self::ChestIndex>, Field<&Self::CurrencyRewards>,
             Field<&Self::GameplayBoosterRewards>, Field<&Self::PreBoosterRewards>, Field<&Self::TimedBoosterRewards>>;
};

/// The ladder of fame as designers make it. The event sleeps.
struct LadderOfFameData {
  using LadderOfFameCheckpoint = quillon::LadderOfFameCheckpoint;

  std::int32_t UnlockLevel = 0;
  std::int64_t StartTimeStampUnixSeconds = 0;  ///< as the clock on the player's wall shows it
  std::int64_t DurationSeconds = 0;
  std::int64_t IntervalSeconds = 0;
  std::vector<LadderOfFameCheckpoint> Checkpoints;  ///< by their steps; the last one is the top

  using Self = LadderOfFameData;
  using Members =
      Fields<CountField<&Self::UnlockLevel>, MomentField<&Self::StartTimeStampUnixSeconds>,
             SecondsField<&Self::DurationSeconds>, SecondsField<&Self::IntervalSeconds>, Field<&Self::Checkpoints>>;
};

/// A checkpoint of either event as it is saved, or the other way round. The points that a fever asks for aren't
/// carried.
template <class To, class From>
To CopyCheckpoint(const From& from) {
  To to;
  to.Step = from.Step;
  to.RewardType = from.RewardType;
  to.ChestIndex = from.ChestIndex;
  auto copy = [](const auto& rows, auto& copies) {
    for (const auto& [type, amount] : rows) copies.push_back({type, amount});
  };
  copy(from.CurrencyRewards, to.CurrencyRewards);
  copy(from.GameplayBoosterRewards, to.GameplayBoosterRewards);
  copy(from.PreBoosterRewards, to.PreBoosterRewards);
  copy(from.TimedBoosterRewards, to.TimedBoosterRewards);
  return to;
}

}  // namespace quillon
