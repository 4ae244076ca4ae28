/*
 * Describes the chests of the episodes as plain records: one list of items, each with its
 * episode's number and four lists of rewards by kind. An empty list means that the chest has
 * nothing of that kind. `Members` names the fields of each record and marks quantities as counts
 * and times as seconds.
 */
#pragma once
#include <cstdint>
#include <vector>

#include "data/records/Limits.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

struct CurrencyEpisodeReward {
  CurrencyType Type{};
  std::int32_t Quantity = 0;

  using Members = Fields<Field<&CurrencyEpisodeReward::Type>, CountField<&CurrencyEpisodeReward::Quantity>>;
};
struct GameplayBoosterEpisodeReward {
  GameplayBoosterType Type{};
  std::int32_t Quantity = 0;

  using Members =
      Fields<Field<&GameplayBoosterEpisodeReward::Type>, CountField<&GameplayBoosterEpisodeReward::Quantity>>;
};
struct PreBoosterEpisodeReward {
  PreBoosterType Type{};
  std::int32_t Quantity = 0;

  using Members = Fields<Field<&PreBoosterEpisodeReward::Type>, CountField<&PreBoosterEpisodeReward::Quantity>>;
};
// The time has 64 bits here but 32 in `FeatureTimedBoosterModel`, so a value above 2147483647
// wouldn't fit when carried over.
struct TimedBoosterEpisodeReward {
  TimedBoosterType Type{};
  std::int64_t Seconds = 0;

  using Members = Fields<Field<&TimedBoosterEpisodeReward::Type>, SecondsField<&TimedBoosterEpisodeReward::Seconds>>;
};

/// What lies in the chest at the end of an episode.
struct EpisodeRewardItemData {
  // The default 0 belongs to no episode, as they are counted from 1.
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
  std::vector<EpisodeRewardItemData> EpisodeRewardList;

  using Members = Fields<Field<&MetaEpisodeRewardData::EpisodeRewardList>>;
};

}  // namespace quillon
