/*
 * Brings rewards from feature models, offers, fever checkpoints, finished episodes and drawn
 * chests into one form, four lists of typed entries. The Of functions only copy and convert, while
 * the Get functions build on them or on the draw, and some of these book or queue the result
 * before they return it. Booking and queueing both run through ForEach, which flattens the lists
 * into pairs of kind and amount. That amount is seconds for a timed booster and a quantity for
 * everything else, so minutes must be converted while a list is filled.
 */
#include "rewards/RewardLists.h"

#include <algorithm>
#include <functional>
#include <iterator>

#include "config/models/events/FeverCheckpoint.h"
#include "config/models/rewards/FeatureRewardModel.h"
#include "config/models/rewards/RewardOfferData.h"
#include "data/Game.h"
#include "data/assets/BoosterController.h"
#include "data/assets/RewardProbability.h"
#include "data/records/Amount.h"
#include "data/records/MetaEntity.h"
#include "engine/core/Random.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/utils/StableSort.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

// Counts entries, not quantities: one entry of 500 coins and one of 3 boosters make 2.
std::int32_t RewardLists::Count() const {
  return std::int32_t(Currencies.size() + GameplayBoosters.size() + PreBoosters.size() + TimedBoosters.size());
}

// Looks for the first entry of the same type and makes it larger, or appends a copy if there is
// none. Whether Seconds or Quantity grows is settled at compile time by the members of the entry
// type, so a new entry type needs one of the two. For a timed booster, 1800 seconds and another
// 600 become one entry of 2400.
template <class Entry>
static void Combine(std::vector<Entry>& list, const Entry& entry) {
  const auto same = std::ranges::find(list, entry.Type, &Entry::Type);
  if (same == list.end()) {
    list.push_back(entry);
  } else if constexpr (requires { entry.Seconds; }) {
    same->Seconds += entry.Seconds;
  } else {
    same->Quantity = ChangedAmount(same->Quantity, entry.Quantity);
  }
}

void RewardLists::AddOrCombine(const CurrencyEpisodeReward& reward) { Combine(Currencies, reward); }
void RewardLists::AddOrCombine(const GameplayBoosterEpisodeReward& reward) { Combine(GameplayBoosters, reward); }
void RewardLists::AddOrCombine(const PreBoosterEpisodeReward& reward) { Combine(PreBoosters, reward); }
void RewardLists::AddOrCombine(const TimedBoosterEpisodeReward& reward) { Combine(TimedBoosters, reward); }

// Timed boosters go in without conversion here, unlike in the two overloads below. Entries of the
// same type stay separate, since nothing is combined.
RewardLists RewardLists::Of(const FeatureRewardModel& reward) {
  RewardLists lists{.Currencies = reward.GetCurrencyRewards(),
                    .GameplayBoosters = reward.GetGameplayBoosterRewards(),
                    .PreBoosters = reward.GetPreBoosterRewards()};
  for (const auto& [type, seconds] : reward.GetTimedBoosterRewards()) lists.TimedBoosters.push_back({type, seconds});
  return lists;
}

RewardLists RewardLists::Of(const RewardOfferData& reward) {
  RewardLists lists;
  for (const auto& line : reward.Currencies) lists.Currencies.push_back({line.Type, line.Quantity});
  for (const auto& line : reward.GameplayBoosters) lists.GameplayBoosters.push_back({line.Type, line.Quantity});
  for (const auto& line : reward.PreBoosters) lists.PreBoosters.push_back({line.Type, line.Quantity});
  // The factor is 64 bits wide, so the product is too. A duration of 30 becomes 1800 seconds.
  for (const auto& line : reward.TimedBoosters)
    lists.TimedBoosters.push_back({line.Type, line.Duration * std::int64_t(60)});
  return lists;
}

RewardLists RewardLists::Of(const FeverCheckpoint& checkpoint) {
  RewardLists lists{.GameplayBoosters = checkpoint.GameplayBoosterRewards, .PreBoosters = checkpoint.PreBoosterRewards};
  // The check is needed because front() on an empty vector is undefined. The type of that first
  // entry isn't looked at.
  if (!checkpoint.CurrencyRewards.empty())
    lists.Currencies.push_back({CurrencyType::Coin, checkpoint.CurrencyRewards.front().Quantity});
  // Minutes become seconds here, so 15 is listed as 900.
  for (const auto& [type, minutes] : checkpoint.TimedBoosterRewards)
    lists.TimedBoosters.push_back({type, minutes * 60});
  return lists;
}

// Booking, and the waiting list.

template <class Action>
static void ForEach(const RewardLists& lists, const Action& action) {
  // The lambda is generic because the four lists hold different types. The binding needs entries
  // with exactly two members, the type first and the amount second; a third member would no longer
  // compile.
  auto all = [&](const auto& list) {
    for (const auto& [type, amount] : list) action(type, amount);
  };
  all(lists.Currencies);
  all(lists.GameplayBoosters);
  all(lists.PreBoosters);
  all(lists.TimedBoosters);
}

// Makes one call for each entry, so two entries of one type that were not combined are given one
// after the other.
void RewardLists::Give(const std::string& trigger, Arrival arrival) const {
  ForEach(*this,
          [&](const RewardKind& reward, std::int64_t amount) { GiveToPlayer(reward, amount, trigger, arrival); });
}

// Only passes the entries on to the animation controller and gives nothing itself, so the caller
// must see to it that the player gets them.
void RewardLists::Queue(const RewardQueueing& queueing) const {
  ForEach(*this, [&](const RewardKind& reward, std::int64_t amount) {
    PlayedGame().RewardAnimationController->AddToWaitingList(reward, amount, queueing);
  });
}

RewardLists RewardLists::GetEpisodeRewards(const EpisodeRewardItemData& item) {
  const auto& meta = PlayedGame().MetaEntity;
  RewardLists lists{.GameplayBoosters = item.GameplayBoosterRewards,
                    .PreBoosters = item.PreBoosterRewards,
                    .TimedBoosters = item.TimedBoosterRewards};
  // Other currencies are dropped before the booking, so they are neither given nor returned.
  std::ranges::copy_if(item.CurrencyRewards, std::back_inserter(lists.Currencies), [](const auto& currency) {
    return currency.Type == CurrencyType::Coin || currency.Type == CurrencyType::Like;
  });
  // Likes must still be listed at this point, or they would not be booked. The trigger carries the
  // meta level if there is a meta entity, and is the bare prefix otherwise.
  lists.Give(meta ? JoinText(TriggerPrefix::Episode, "_", meta->MetaLevel) : TriggerPrefix::Episode, Arrival::Later);
  std::erase_if(lists.Currencies, [](const auto& currency) { return currency.Type == CurrencyType::Like; });
  return lists;
}

// The chests of features.

static RewardLists AsCheckpointChest(const RewardLists& given) {
  // Builds new lists instead of changing the given ones, so that boosters listed twice under one
  // type end up as a single entry.
  RewardLists lists;
  if (!given.Currencies.empty()) lists.Currencies.push_back({CurrencyType::Coin, given.Currencies.front().Quantity});
  for (const auto& booster : given.GameplayBoosters) lists.AddOrCombine(booster);
  for (const auto& booster : given.PreBoosters) lists.AddOrCombine(booster);
  for (const auto& booster : given.TimedBoosters) {
    if (!PlayedGame().BoosterController->GetBoosterData(booster.Type)) break;
    lists.AddOrCombine(booster);
  }
  return lists;
}

RewardLists RewardLists::GetStreakChestReward(const FeatureRewardModel& reward) {
  RewardLists lists = AsCheckpointChest(Of(reward));
  // The reduced lists are queued, not the model's own, so what flies later matches what the caller
  // gets to show. An empty chest queues nothing.
  if (lists.Count() > 0) lists.Queue({});
  return lists;
}

// Neither books nor queues; that is left to the caller.
RewardLists RewardLists::GetFeverChestReward(const FeverCheckpoint& checkpoint) {
  return AsCheckpointChest(Of(checkpoint));
}

// A chest that is drawn.

namespace {

// The numbers are data: the values of the kinds table are cast straight to this enum, so its order
// can't change without the tables.
enum class DrawnKind : std::int32_t { Coin, PreOrTimedBooster, GameplayBooster };
// Positions in the vector of tables. The enum is unscoped so that its names convert to an index by
// themselves. Access goes through at(), which throws if a table is absent.
enum Table : std::size_t { Counts, Kinds, PreBoosterShare, Minutes, Coins, PreOrTimedTypes, GameplayTypes };

/// So many different ones, the certain ones first.
std::vector<DrawnKind> GetProbabilisticRewardTypes(const GenericRewardProbability& table, std::int32_t count) {
  using Item = GenericRewardProbability::GenericProbabilityItem;
  // A copy, because each item that is taken gets erased, so that no item is drawn twice.
  std::vector<Item> left = table.GenericProbabilityList;
  // Largest share first, which puts the certain items, those of 1 or more, at the front where the
  // loop looks for them.
  StableSort(left, std::greater(), &Item::Percentage);
  std::vector<DrawnKind> kinds;
  // Certain items are taken even beyond the count: with two of them and a count of 1, both come.
  // After that the loop draws until the count is reached or nothing is left.
  while (!left.empty() && (left.front().Percentage >= 1 || std::ssize(kinds) < count)) {
    auto taken = left.begin();
    if (taken->Percentage < 1) {
      const float draw = Random::Shared().Float();
      // Adds up shares until the sum reaches the draw. The shares aren't scaled up after items
      // have gone, so the last item takes what is missing to 1. With 0.5 and 0.3 left, a draw of
      // 0.4 takes the first; a draw of 0.9 passes 0.5, reaches the end at 0.8 and takes the
      // second.
      for (float sum = taken->Percentage; sum < draw && taken + 1 != left.end();) sum += (++taken)->Percentage;
    }
    kinds.push_back(DrawnKind(taken->Value));
    left.erase(taken);
  }
  return kinds;
}

void CheckProbabilisticPreBoosterReward(const std::vector<GenericRewardProbability>& tables, RewardLists& lists) {
  // The first item holds the share of boosters for before a level. With 0.7, a draw of 0.8 makes a
  // timed one and a draw of 0.6 does not.
  const bool isTimed = Random::Shared().Float() > tables.at(PreBoosterShare).GenericProbabilityList.at(0).Percentage;
  // One table serves both cases, so each of its values must make sense as a TimedBoosterType and
  // as a PreBoosterType.
  const std::int32_t type = tables.at(PreOrTimedTypes).PickValueByProbability();
  if (isTimed) {
    const std::int64_t minutes = tables.at(Minutes).PickValueByProbability();
    lists.AddOrCombine(TimedBoosterEpisodeReward{TimedBoosterType(type), minutes * 60});
  } else {
    lists.AddOrCombine(PreBoosterEpisodeReward{PreBoosterType(type), 1});
  }
}

}  // namespace

RewardLists RewardLists::GetProbabilisticRewards(const std::vector<GenericRewardProbability>& tables, Showing showing) {
  RewardLists lists;
  // The number of rewards is drawn first, then that many kinds. A kind outside the enum matches no
  // branch and adds nothing.
  for (DrawnKind kind : GetProbabilisticRewardTypes(tables.at(Kinds), tables.at(Counts).PickValueByProbability())) {
    if (kind == DrawnKind::Coin) {
      lists.AddOrCombine(CurrencyEpisodeReward{CurrencyType::Coin, tables.at(Coins).PickValueByProbability()});
    } else if (kind == DrawnKind::PreOrTimedBooster) {
      CheckProbabilisticPreBoosterReward(tables, lists);
    } else if (kind == DrawnKind::GameplayBooster) {
      const auto type = GameplayBoosterType(tables.at(GameplayTypes).PickValueByProbability());
      lists.AddOrCombine(GameplayBoosterEpisodeReward{type, 1});
    }
  }
  // Booked once, after all draws, so that each combined entry is given in one go.
  lists.Give(TriggerPrefix::LevelChest, showing == Showing::InChest ? Arrival::Later : Arrival::ByFlight);
  return lists;
}

}  // namespace quillon
