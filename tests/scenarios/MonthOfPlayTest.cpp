/*
 * Lets simulated people play for days or weeks, and holds the outcome against the tables in
 * docs/economy.md and against fixed limits. FairPlayer plays and keeps a Ledger. MonthOfPlay goes
 * day by day, checks the warnings after each day played and reads the book at the end; OtherMonths
 * gives less regular players thirty days and judges their losses and their coins for a win. A
 * short check takes only the first entry of People and of Strangers, so their order matters.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <iostream>
#include <span>
#include <sstream>

#include "engine/core/Text.h"
#include "engine/system/Folders.h"
#include "outside/ranks/SimulatedPlayers.h"
#include "scenarios/FairPlayer.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

using Row = std::vector<std::string>;

// The name is also the key into the page's table "who", so it must equal the cell there letter for
// letter.
struct Person {
  const char* Name;
  Habits Habits;
};
// gtest finds this by its name and shows the person's name in its messages in place of raw bytes.
void PrintTo(const Person& person, std::ostream* out) { *out << person.Name; }
/// As the page names them.
const Person People[] = {
    {"with a gold pass", {.Pays = true}},
    {"ten minutes a day", {}},
    {"half an hour a day", {.Minutes = {30, 30, 30, 30, 30, 30, 30}}},
    {"an hour a day at weekends", {.Minutes = {0, 0, 0, 0, 0, 60, 60}}},
    {"half an hour a day but clumsy", {.Minutes = {30, 30, 30, 30, 30, 30, 30}, .MovesToASlip = 4}},
};

// One day alone and two in a row. A short check of eight days meets only day 6.
bool HasNetworkOn(int day) { return day != 6 && day != 16 && day != 17; }

/// The rows of a table in docs/economy.md, by the heading of its first column.
std::vector<Row> TableOfThePage(std::string_view heading) {
  std::ifstream page(Folders::Assets() / "../docs/economy.md");
  std::string line;
  while (std::getline(page, line) && !line.starts_with(JoinText("| ", heading, " |"))) continue;
  std::getline(page, line);  // its dashes
  std::vector<Row> rows;
  while (std::getline(page, line) && line.starts_with('|')) {
    // Otherwise std::stod would read "12,500" as 12. Names lose their commas too, so a name that
    // is looked up must have none.
    std::erase(line, ',');
    std::istringstream cells(line.substr(1));
    Row& row = rows.emplace_back();
    // The line "| a | 5 |" gives the cells " a " and " 5 ", and cutting one character off each end
    // leaves "a" and "5". An empty cell still needs a space between its bars, since substr(1)
    // throws on an empty string.
    for (std::string cell; std::getline(cells, cell, '|');) row.push_back(cell.substr(1, cell.size() - 2));
  }
  // A page that can't be opened ends here too: each getline fails and no row is collected.
  EXPECT_FALSE(rows.empty()) << "the page has no table of " << heading;
  return rows;
}

/// Deals and gifts are drawn, so no two months are alike.
void ExpectAsInRow(const Row& row, FairPlayer& fair) {
  const Goods earned = fair.Book().Sum(Ledger::Kind::Earned);
  // The order is that of the page's columns after the name, for the loop below matches them by
  // position alone.
  const struct {
    const char* Name;
    double Measured, Share, Spare;
  } columns[] = {{"level", double(fair.Hands().Level()), 0.15, 0},
                 {"lost boards", double(fair.Losses()), 0.5, 5},
                 {"most lost boards of one level", double(fair.MostLossesOfALevel()), 0.5, 3},
                 {"coins earned", double(earned.Coins), 0.2, 0},
                 {"coins left", double(fair.Book().Balance().Coins), 0.5, 10000},
                 {"boosters earned", double(earned.AllBoosters()), 0.25, 0},
                 {"boosters left", double(fair.Book().Balance().AllBoosters()), 0.5, 25}};
  std::string measured = "| " + row[0];
  for (std::size_t i = 1; const auto& column : columns) {
    const double said = std::stod(row.at(i++));
    // The spare keeps small numbers from being held too tightly: if the page says 20 lost boards,
    // 20 * 0.5 + 5 = 15 allows anything from 5 to 35.
    EXPECT_NEAR(column.Measured, said, said * column.Share + column.Spare) << column.Name;
    measured += JoinText(" | ", int(column.Measured));
  }
  std::cout << measured << " |" << std::endl;
}

void ExpectUnlocksAsThePageSays(const FairPlayer& fair) {
  // The keys are the page's own words in the second column of its table, and the paths are where
  // each thing first shows.
  const std::map<std::string, std::string> pathOf = {
      {"home and the shop", "Tabs/ShopTab"},
      {"undo", "Undo/Button/Badge/Count"},
      {"level chests; coins for an ad in the shop of a level", "LevelChestIcon/Inner/Count"},
      {"hint", "Hint/Button/Badge/Count"},
      {"the daily gift", "DailyGiftIcon/Inner"},
      {"shuffle", "Shuffle/Button/Badge/Count"},
      {"the daily challenge", "DailyChallenge/Challenge"},
      {"coins for an ad at home", "RewardedVideoIcon/Inner"},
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
  // These rest on some days, so that he may pass the level before they come.
  for (const char* event : {"the streak", "fireworks"}) {
    // Up to 14 levels late counts as on time: with 25 on the page, 39 passes for 25, but 40 stays
    // as it is and fails below, as does anything early.
    if (seen[event] > said[event] && seen[event] < said[event] + 15) seen[event] = said[event];
  }
  // Comparing whole maps also catches a name that stands only on the page or only in the list
  // above.
  EXPECT_EQ(seen, said);
}

/// A start without a network says that its requests failed. Nothing else is ever worth a warning.
void ExpectNoWarningsSince(std::size_t earlier, const Player& player, bool hasNetwork) {
  std::vector<std::string> warnings = player.Warnings();
  // The count must come from this same list at an earlier time; a larger one would put the
  // iterator past the end.
  warnings.erase(warnings.begin(), warnings.begin() + std::ptrdiff_t(earlier));
  std::erase_if(warnings, [&](const std::string& line) {
    return !hasNetwork && (line.find("no network") != line.npos || line.ends_with("ProcessRemoteConfig not started"));
  });
  EXPECT_EQ(warnings, std::vector<std::string>());
}

/// The ranks go by levels, and show the likes beside them.
void ExpectAsManyLikesAsOthersOfTheLevel(const Player& player) {
  const auto& world = SimulatedWorld();
  // This takes the first whose level is not above the player's, which is the nearest only if the
  // world runs from high levels to low.
  const auto peer = std::ranges::find_if(world, [&](const auto& one) { return one.Level <= player.Level(); });
  ASSERT_NE(peer, world.end());
  EXPECT_NEAR(player.Likes(), peer->Likes, 0.2 * peer->Likes);
}

/// Others play as well as the first five, but each in his own way.
struct Stranger {
  const char* Name;
  Habits Habits;
  int DaysToTheNext = 1;  ///< on which he plays
  int DaysAway = 0;       ///< after his first week
};
void PrintTo(const Stranger& stranger, std::ostream* out) { *out << stranger.Name; }
constexpr std::array<int, 7> TwentyMinutes{20, 20, 20, 20, 20, 20, 20};
// The numbers after the habits are DaysToTheNext and DaysAway.
const Stranger Strangers[] = {
    {"one level every third day", {.MostLevels = 1}, 3},
    {"away for three weeks", {.Minutes = TwentyMinutes}, 1, 21},
    {"spends all at once", {.Minutes = TwentyMinutes, .MostBoosters = 1000, .Saves = false}},
    {"no boosters and no events", {.Minutes = TwentyMinutes, .MostBoosters = 0, .TakesPart = false}},
};

class MonthOfPlay : public testing::TestWithParam<Person> {};
INSTANTIATE_TEST_SUITE_P(Person, MonthOfPlay,
                         testing::ValuesIn(std::span(People).first(IsLongCheck() ? std::size(People) : 1)));

/// In eight days the first of them has met nearly everything, and seen a week end.
TEST_P(MonthOfPlay, GivesAndTakesWhatTheEconomySays) {
  // This compares pointers, not letters. It works because the parameter is a copy of an entry in
  // People and keeps its pointer.
  const bool isFirst = GetParam().Name == People[0].Name;
  const int days = IsLongCheck() ? 30 : 8;
  const Habits& habits = GetParam().Habits;
  FairPlayer fair(std::uint64_t(FirstSeed(1)), habits);
  Player& player = fair.Hands();
  int nights = 0;
  for (int day = 1; day <= days; day++, nights++) {
    // The loop still counts the night of a skipped day. Who plays only at weekends comes to day 6
    // with five nights to sleep at once, and to day 7 with one.
    if (habits.Minutes.at(std::size_t(day - 1) % 7) == 0) continue;
    SCOPED_TRACE(JoinText("day ", day));
    // Counted before the sleep, so that warnings of the new start belong to this day. Day 1 counts
    // from zero and so includes those of the very first start.
    const std::size_t warnings = day == 1 ? 0 : player.Warnings().size();
    if (nights > 0) fair.Sleep(HasNetworkOn(day), std::exchange(nights, 0));
    if (day % 5 == 3) fair.ExpectACall();
    fair.PlayDay();
    ExpectNoWarningsSince(warnings, player, HasNetworkOn(day));
  }
  std::cout << fair.Book().Text();
  EXPECT_LE(fair.MostPopupsInARow(), 3) << "after one win";
  EXPECT_LE(fair.MostOffersOfADay(), 3);
  ExpectAsManyLikesAsOthersOfTheLevel(player);

  // The page's table speaks of a whole month, so the short check has nothing to compare with it.
  if (days == 30) {
    const std::vector<Row> table = TableOfThePage("who");
    const auto row = std::ranges::find(table, GetParam().Name, [](const Row& one) { return one.at(0); });
    ASSERT_NE(row, table.end());
    ExpectAsInRow(*row, fair);
  }
  if (!isFirst) return;
  ExpectUnlocksAsThePageSays(fair);
  std::vector<std::string> met{"daily gifts",  "daily challenge", "streak",        "season", "fireworks",
                               "weekly ranks", "episodes",        "boosters used", "bundle", "gold pass"};
  if (days > 8) met.insert(met.end(), {"calendar chest", "piggy bank", "playing on", "tile sets"});
  // Each name must be spelled as the cause under which FairPlayer writes it into the book.
  for (const std::string& cause : met) EXPECT_TRUE(fair.Book().Knows(cause)) << cause;
}

class OtherMonths : public testing::TestWithParam<Stranger> {};
INSTANTIATE_TEST_SUITE_P(Stranger, OtherMonths,
                         testing::ValuesIn(std::span(Strangers).first(IsLongCheck() ? std::size(Strangers) : 1)));

TEST_P(OtherMonths, LeaveNobodyStuckNorPoorNorRich) {
  const Stranger& stranger = GetParam();
  FairPlayer fair(std::uint64_t(FirstSeed(1)), stranger.Habits);
  for (int day = 1, nights = 0; day <= 30; day += nights) {
    if (nights > 0) fair.Sleep(/*hasNetworkThen=*/true, nights);
    fair.PlayDay();
    // Every third day means days 1, 4, 7 and so on. Who goes away sleeps 1 + 21 = 22 nights after
    // day 7 and plays again on days 29 and 30. The absence is lost if the rhythm never lands on
    // day 7.
    nights = stranger.DaysToTheNext + (day == 7 ? stranger.DaysAway : 0);
  }
  std::cout << fair.Book().Text();
  EXPECT_LE(fair.MostLossesOfALevel(), 8);
  EXPECT_LE(fair.MostPopupsInARow(), 3) << "after one win";
  const std::int32_t startingCoins = 1000, wins = fair.Hands().Level() - 1;
  // The starting coins are no pay for winning, so they come off first: 9000 earned in 80 wins make
  // 8000 / 80 = 100 for each.
  const std::int32_t coinsOfAWin = (fair.Book().Sum(Ledger::Kind::Earned).Coins - startingCoins) / wins;
  std::cout << stranger.Name << ": " << wins << " wins, " << coinsOfAWin << " coins each, " << fair.MostLossesOfALevel()
            << " losses of one level" << std::endl;
  EXPECT_GE(coinsOfAWin, 50);
  EXPECT_LE(coinsOfAWin, 150);
}

}  // namespace
}  // namespace quillon
