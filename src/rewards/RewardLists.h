#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "config/models/rewards/MetaEpisodeRewardData.h"
#include "rewards/Giving.h"

namespace quillon {

struct FeatureRewardModel;
struct FeverCheckpoint;
struct GenericRewardProbability;
struct RewardOfferData;
struct RewardQueueing;

/// What springs out of a chest, kind by kind. Each source of chests has its own way to fill the lists, and some book or
/// queue the rewards as they go.
struct RewardLists {
  std::vector<CurrencyEpisodeReward> Currencies;
  std::vector<GameplayBoosterEpisodeReward> GameplayBoosters;
  std::vector<PreBoosterEpisodeReward> PreBoosters;
  std::vector<TimedBoosterEpisodeReward> TimedBoosters;

  std::int32_t Count() const;

  // More of a type that is listed only makes its entry larger.
  void AddOrCombine(const CurrencyEpisodeReward& reward);
  void AddOrCombine(const GameplayBoosterEpisodeReward& reward);
  void AddOrCombine(const PreBoosterEpisodeReward& reward);
  void AddOrCombine(const TimedBoosterEpisodeReward& reward);

  /// Gives all of it to the player.
  void Give(const std::string& trigger, Arrival arrival = Arrival::ByFlight) const;
  /// Lets all of it wait for its flight home. It is booked already.
  void Queue(const RewardQueueing& queueing) const;

  // Entry by entry, and nothing else happens.
  static RewardLists Of(const FeatureRewardModel& reward);
  static RewardLists Of(const RewardOfferData& reward);
  /// Of its currencies only the first counts, and as coins.
  static RewardLists Of(const FeverCheckpoint& checkpoint);

  /// Books all of it. Likes aren't listed: the reveal has counted them.
  static RewardLists GetEpisodeRewards(const EpisodeRewardItemData& item);

  // Of their currencies only the first counts, and as coins.
  /// Also puts it on the waiting list.
  static RewardLists GetStreakChestReward(const FeatureRewardModel& reward);
  static RewardLists GetFeverChestReward(const FeverCheckpoint& checkpoint);

  /// Draws a level chest and books it. The tables are, in this order: how many rewards; their kinds (0 coins, 1 a
  /// booster for before a level or for a time, 2 one for in a level); the share of those for before a level; minutes;
  /// coins; the type of the booster of kind 1; that of kind 2.
  enum class Showing { InChest, AlsoOnWaitingList };
  /// Nothing in this game calls it.
  static RewardLists GetProbabilisticRewards(const std::vector<GenericRewardProbability>& tables, Showing showing);
};

}  // namespace quillon
