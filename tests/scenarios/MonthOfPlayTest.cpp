#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Text.h"
#include "scenarios/FairPlayer.h"

namespace quillon {
namespace {

/// How many levels he wins on each day, a week a line. It begins on a Monday.
constexpr int WinsOfDay[] = {7, 5, 4, 6, 5, 2, 3,  //
                             3, 4, 3, 9, 3, 2, 4,  //
                             4, 3, 3, 2, 8, 5, 3,  //
                             4, 3, 2, 9, 3, 2, 3,  //
                             3, 3};

TEST(MonthOfPlay, GivesAndTakesWhatTheEconomySays) {
  const int days = std::getenv("QUILLON_LONG") ? 30 : 8;
  const char* seed = std::getenv("QUILLON_SEED");
  FairPlayer fair(seed ? std::strtoull(seed, nullptr, 10) : 1);
  Player& player = fair.Hands();
  try {
  for (int day = 1; day <= days && !HasFailure(); day++) {
    SCOPED_TRACE(JoinText("day ", day));
    if (day > 1) fair.Sleep(/*hasNetworkTomorrow=*/day != 6 && day != 16 && day != 17);
    fair.BeginDay();
    if (day % 5 == 3) fair.ExpectACall();
    if (day == 5) fair.WishForGoldPass();
    if (day == 7) fair.BuyBundle(21);
    if (day == 10) fair.WishForPiggyBank();
    for (int win = 0; win < WinsOfDay[day - 1] && !HasFailure(); win++) {
      fair.WinLevel();
      const Ledger& book = fair.Book();
      using K = Ledger::Kind;
      if (player.Level() % 10 == 1) std::cout << "ROW " << player.Level() - 1 << " day " << day << " earned " << book.Sum(K::Earned).Text() << " | boosters " << book.Sum(K::Earned).AllBoosters() << " | has " << book.Balance().Coins << "/" << book.Balance().AllBoosters() << " losses " << fair.Losses() << " episodes " << fair.EpisodesEnded() << std::endl;
    }
    fair.WinDailyChallenge();
    fair.EndDay();
  }
  } catch (const std::exception& e) { ADD_FAILURE() << e.what(); }
  if (HasFailure()) player.Shot("/tmp/month/month.png");
  std::cout << fair.Book().Text() << "popups " << fair.MostPopupsInARow() << " seconds " << player.SecondsPlayed() << "\n";
  if (std::getenv("TRACE")) for (auto& [b, l] : fair.FirstSeen()) std::cout << "SEEN " << l << " " << b << "\n";
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

}  // namespace
}  // namespace quillon
