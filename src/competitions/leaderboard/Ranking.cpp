/*
 * Places the player's own row in leaderboards already held on the device. Each list is sorted from
 * best to worst, older copies of his row are dropped, and the fresh one goes in front of the first
 * row it beats. Rows and rank are changed in place.
 */
#include "competitions/leaderboard/Ranking.h"

#include "framework/core/LogManager.h"
#include "framework/utils/StableSort.h"

namespace quillon {

void SortAndUpdateRanking(LeaderboardRows& rows, std::int32_t& rank, const ApiModels::LeaderboardItem& own,
                          RankingRule rule) {
  // Nothing is compared with an empty or single-row list, and the rank stays as it was.
  if (rows.size() <= 1) return;
  const auto key = rule.IsWeekly ? &ApiModels::LeaderboardItem::score : &ApiModels::LeaderboardItem::level;
  StableSort(rows, std::greater(), key);
  std::erase_if(rows,
                [&](const auto& row) { return row.GetId() == own.GetId() || row.display_name == own.display_name; });

  // With scores 90, 70, 70, 40 and an own 70, the first beaten row is the 40, so the rank becomes
  // 4.
  const auto beaten = std::ranges::find_if(rows, [&](const auto& row) { return row.*key < own.*key; });
  if (rows.empty() || beaten != rows.end()) {
    rank = std::int32_t(beaten - rows.begin()) + 1;
    rows.insert(beaten, own);
  } else if (rule.IsWeekly) {
    rank = rule.Size;
    rows.insert(rows.begin() + std::min<std::ptrdiff_t>(std::ssize(rows), rule.Size - 1), own);
  } else if (own.*key == rows.back().*key) {
    rank = rule.Size + 1;
  }

  if (std::ssize(rows) <= rule.Size) return;
  LogManager::Log("Leaderboard remove extra items");
  rows.resize(std::size_t(rule.Size));
}

void UpdateRankings(LeaderboardEntity& account, std::int32_t level, std::int32_t likes, std::int32_t groupSize) {
  const auto own = ApiModels::LeaderboardItem::Self(account, level, likes);
  if (account.leaderboard_items) SortAndUpdateRanking(*account.leaderboard_items, account.rank, own, {});
  if (account.country_leaderboard_items)
    SortAndUpdateRanking(*account.country_leaderboard_items, account.rank_country, own, {});
  // The score fills both number fields.
  const std::int32_t score = account.DisplayScore();
  SortAndUpdateRanking(account.weekly_leaderboard_items, account.rank_weekly,
                       ApiModels::LeaderboardItem::Self(account, score, score), {.IsWeekly = true, .Size = groupSize});
}

}  // namespace quillon
