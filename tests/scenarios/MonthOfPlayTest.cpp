#include <gtest/gtest.h>

#include <fstream>
#include <iostream>
#include <sstream>

#include "engine/core/Text.h"
#include "engine/system/Folders.h"
#include "scenarios/FairPlayer.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

using Row = std::vector<std::string>;

/// How many levels he wins on each day, a week a line. It begins on a Monday.
constexpr int WinsOfDay[] = {7, 5, 4, 6, 4, 2, 3,  //
                             3, 4, 3, 9, 3, 2, 4,  //
                             4, 3, 3, 2, 8, 5, 3,  //
                             4, 3, 2, 9, 3, 2, 4,  //
                             3, 3};
bool HasNetworkOn(int day) { return day != 6 && day != 16 && day != 17; }

/// The rows of a table in docs/economy.md, by the heading of its first column.
std::vector<Row> TableOfThePage(std::string_view heading) {
  std::ifstream page(Folders::Assets() / "../docs/economy.md");
  std::string line;
  while (std::getline(page, line) && !line.starts_with(JoinText("| ", heading, " |"))) continue;
  std::getline(page, line);  // its dashes
  std::vector<Row> rows;
  while (std::getline(page, line) && line.starts_with('|')) {
    std::erase(line, ',');
    std::istringstream cells(line.substr(1));
    Row& row = rows.emplace_back();
    for (std::string cell; std::getline(cells, cell, '|');) row.push_back(cell.substr(1, cell.size() - 2));
  }
  EXPECT_FALSE(rows.empty()) << "the page has no table of " << heading;
  return rows;
}

/// Deals and gifts are drawn, so only some of the figures are the same in every month.
void ExpectAsInRow(const Row& row, FairPlayer& fair, int day) {
  const Goods earned = fair.Book().Sum(Ledger::Kind::Earned);
  const struct {
    const char* Name;
    double Measured, Share, Spare;
  } columns[] = {{"day", double(day), 0, 0},
                 {"coins", double(earned.Coins), 0.12, 250},
                 {"boosters", double(earned.AllBoosters()), 0.2, 3},
                 {"stars", double(earned.Stars), 0, 0},
                 {"likes", double(earned.Likes), 0.05, 0},
                 {"losses", double(fair.Losses()), 0.6, 5},
                 {"episodes", double(fair.EpisodesEnded()), 0, 0}};
  std::string measured = "| " + row[0];
  for (std::size_t i = 1; const auto& column : columns) {
    const double said = std::stod(row.at(i++));
    EXPECT_NEAR(column.Measured, said, said * column.Share + column.Spare) << column.Name << " after level " << row[0];
    measured += JoinText(" | ", int(column.Measured));
  }
  std::cout << measured << " |" << std::endl;
}

void ExpectUnlocksAsThePageSays(const FairPlayer& fair) {
  const std::map<std::string, std::string> pathOf = {
      {"home and the shop", "Tabs/ShopTab"},
      {"undo", "Undo/Button/Badge/Count"},
      {"level chests", "LevelChestIcon/Inner/Count"},
      {"hint", "Hint/Button/Badge/Count"},
      {"the daily gift", "DailyGiftIcon/Inner"},
      {"shuffle", "Shuffle/Button/Badge/Count"},
      {"the daily challenge", "DailyChallenge/Challenge"},
      {"coins for an ad", "RewardedVideoIcon/Inner"},
      {"the extra slot", "ExtraSlot/Button/Badge/Count"},
      {"the season", "SeasonIcon/Inner"},
      {"the streak", "StreakIcon/Inner/Plate/Label"},
      {"the piggy bank", "PiggyBankIcon/Inner"},
      {"ranks", "LeaderboardIcon/Inner"},
      {"fireworks", "FireworkRainIcon/Inner"},
      {"tile sets", "TileSets/Button"},
  };
  std::map<std::string, std::int32_t> said, seen;
  for (const Row& row : TableOfThePage("at level")) said[row.at(1)] = std::stoi(row[0]);
  for (const auto& [name, path] : pathOf) seen[name] = fair.LevelOfFirstSight(path);
  EXPECT_EQ(seen, said);
}

/// A start without a network says that its requests failed. Nothing else is ever worth a warning.
void ExpectNoWarningsSince(std::size_t earlier, const Player& player, bool hasNetwork) {
  std::vector<std::string> warnings = player.Warnings();
  warnings.erase(warnings.begin(), warnings.begin() + std::ptrdiff_t(earlier));
  std::erase_if(warnings, [&](const std::string& line) {
    return !hasNetwork && (line.find("no network") != line.npos || line.ends_with("ProcessRemoteConfig not started"));
  });
  EXPECT_EQ(warnings, std::vector<std::string>());
}

/// In eight days he has met everything once, and seen a week end.
TEST(MonthOfPlay, GivesAndTakesWhatTheEconomySays) {
  const int days = IsLongCheck() ? int(std::size(WinsOfDay)) : 8;
  const std::vector<Row> table = TableOfThePage("after level");
  FairPlayer fair(std::uint64_t(FirstSeed(1)));
  Player& player = fair.Hands();
  for (int day = 1; day <= days; day++) {
    SCOPED_TRACE(JoinText("day ", day));
    const std::size_t warnings = day == 1 ? 0 : player.Warnings().size();
    if (day > 1) fair.Sleep(HasNetworkOn(day));
    fair.BeginDay();
    if (day % 5 == 3) fair.ExpectACall();
    if (day == 7) fair.BuyBundle(21);
    if (day == 8) fair.WishForGoldPass();
    if (day == 10) fair.WishForPiggyBank();
    for (int win = 0; win < WinsOfDay[day - 1]; win++) {
      fair.WinLevel();
      for (const Row& row : table) {
        if (std::stoi(row.at(0)) == player.Level() - 1) ExpectAsInRow(row, fair, day);
      }
    }
    fair.WinDailyChallenge();
    fair.EndDay();
    ExpectNoWarningsSince(warnings, player, HasNetworkOn(day));
  }
  std::cout << fair.Book().Text();

  ExpectUnlocksAsThePageSays(fair);
  EXPECT_LE(fair.MostPopupsInARow(), 3) << "after one win";
  std::vector<std::string> met{"daily gifts",  "daily challenge", "streak",        "season", "fireworks",
                               "weekly ranks", "episodes",        "boosters used", "bundle", "gold pass"};
  if (days > 8) met.insert(met.end(), {"calendar chest", "piggy bank", "playing on", "tile set"});
  for (const std::string& cause : met) EXPECT_TRUE(fair.Book().Knows(cause)) << cause;
}

}  // namespace
}  // namespace quillon
