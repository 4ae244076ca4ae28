/*
 * Plain data without logic: a list of episode chests, each holding separate lists of currencies,
 * boosters for use in a level or before it, and timed boosters.
 */
#pragma once
#include <cstdint>
#include <vector>

#include "data/records/Limits.h"
#include "data/records/RewardAmount.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

using CurrencyEpisodeReward = RewardAmount<CurrencyType>;
using GameplayBoosterEpisodeReward = RewardAmount<GameplayBoosterType>;
using PreBoosterEpisodeReward = RewardAmount<PreBoosterType>;

/// A booster that works for a time.
struct TimedBoosterEpisodeReward {
  TimedBoosterType Type{};
  // 64 bits wide, unlike the 32-bit DurationSeconds of FeatureTimedBoosterModel, so copying it
  // there narrows the value.
  std::int64_t Seconds = 0;

  using Members = Fields<Field<&TimedBoosterEpisodeReward::Type>, SecondsField<&TimedBoosterEpisodeReward::Seconds>>;
};

/// What lies in the chest at the end of an episode.
struct EpisodeRewardItemData {
  std::int32_t Episode = 0;  ///< from 1
  std::vector<CurrencyEpisodeReward> CurrencyRewards;
  std::vector<GameplayBoosterEpisodeReward> GameplayBoosterRewards;
  std::vector<PreBoosterEpisodeReward> PreBoosterRewards;
  std::vector<TimedBoosterEpisodeReward> TimedBoosterRewards;

  using Members =
      Fields<Field<&EpisodeRewardItemData::Episode>, Field<&EpisodeRewardItemData::CurrencyRewards>,
             Field<&EpisodeRewardItemData::GameplayBoosterRewards>, Field<&EpisodeRewardItemData::PreBoosterRewards>,
             Field<&EpisodeRewardItemData::TimedBoosterRewards>>;
};

/// The chests of all episodes.
struct MetaEpisodeRewardData {
  // Nothing here keeps the list sorted, complete or free of duplicates. Episodes count from 1 but
  // positions from 0, so find a chest by its Episode, not by its index.
  std::vector<EpisodeRewardItemData> EpisodeRewardList;

  using Members = Fields<Field<&MetaEpisodeRewardData::EpisodeRewardList>>;
};

}  // namespace quillon
