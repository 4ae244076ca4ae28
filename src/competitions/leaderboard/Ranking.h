#pragma once
#include <cstdint>

#include "data/records/LeaderboardEntity.h"

namespace quillon {

/// Rows of the world's list, and of a country's.
inline constexpr std::int32_t NUM_LEADERBOARD_ITEMS = 100;

/// By what a list is sorted, and how long it may be.
struct RankingRule {
  bool IsWeekly = false;  ///< by likes, and with a place for everybody; else by levels
  std::int32_t Size = NUM_LEADERBOARD_ITEMS;
};

/// Sorts a list, puts the player's own row behind all that are as good, and sets his rank. Whoever is no better than
/// the last row is last of a weekly group, and not in any other list.
void SortAndUpdateRanking(LeaderboardRows& rows, std::int32_t& rank, const ApiModels::LeaderboardItem& own,
                          RankingRule rule);

/// The same for all three lists of the record, with what the device knows of the player.
void UpdateRankings(LeaderboardEntity& account, std::int32_t level, std::int32_t likes, std::int32_t groupSize);

}  // namespace quillon
