#include <algorithm>

#include "Fuzz.h"
#include "competitions/leaderboard/LeaderboardClient.h"
#include "competitions/leaderboard/Ranking.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"

namespace quillon {

static void DemandPlain(const std::string& name) {
  const auto isMarkupOrControl = [](unsigned char letter) { return letter < ' ' || letter == '<' || letter == '>'; };
  Demand(name.size() <= 32 * 4 && name == ToValidUtf8(name) && std::ranges::none_of(name, isMarkupOrControl));
}

/// Whatever the rows say, the player's is where his rank points, and the list is no longer than its popup expects.
static void PlaceAmong(LeaderboardRows rows, RankingRule rule) {
  for (const ApiModels::LeaderboardItem& row : rows) DemandPlain(row.display_name);
  if (rows.size() < 2) return;
  const ApiModels::LeaderboardItem own{.id = "me", .display_name = "Me", .level = 20, .score = 20};
  std::int32_t rank = 0;
  SortAndUpdateRanking(rows, rank, own, rule);
  Demand(std::ssize(rows) <= rule.Size);
  const auto listed = std::ranges::find(rows, own.id, &ApiModels::LeaderboardItem::GetId);
  if (listed == rows.end()) return;
  const bool isLastOfGroup = rule.IsWeekly && listed + 1 == rows.end() && rank == rule.Size;
  Demand(isLastOfGroup || listed - rows.begin() == rank - 1);
}

/// What the backend answers about an account, a list and a weekly group, in both of its generations.
void TryText(std::string_view text) {
  static Run run{RunSurroundings()};
  const WebAnswer answer = WebAnswer::From(200, std::string(text));

  LeaderboardEntity account("me", "password");
  if (const auto login = FromJson<ApiModels::LoginResponse>(text)) account.UpdateUser(*login, /*updateRanks=*/true);
  if (const auto profile = FromJson<ApiModels::ProfileResponse>(text)) account.SetLeaderboardProfile(*profile);
  DemandPlain(account.display_name);
  DemandPlain(account.country);
  Demand(account.GetActiveToken().find_first_of("\r\n") == std::string::npos);

  if (auto rows = LeaderboardClient::ReadList(answer, "GetLeaderboard")) {
    if (account.SetLeaderboard(std::move(*rows), 20, 20)) PlaceAmong(*account.leaderboard_items, {.Size = 3});
  }
  for (const auto backend : {LeaderboardClient::Backend::Old, LeaderboardClient::Backend::New}) {
    if (const auto week = LeaderboardClient::ReadWeek(answer, backend, "w1"))
      PlaceAmong(week->items, {.IsWeekly = true, .Size = 3});
  }

  // The record must come back from the disk as it was.
  const std::string stored = ToJson(account);
  Demand(ToJson(FromJson<LeaderboardEntity>(stored).value()) == stored);
}

}  // namespace quillon
