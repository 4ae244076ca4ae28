#include <gtest/gtest.h>

#include <cstdlib>

#include "playtest/Player.h"

namespace quillon {
namespace {

/// Four levels a day, with a loss now and then. In eight days everything is unlocked.
TEST(MonthOfPlay, ANewPlayerComesThroughAllThatUnlocks) {
  const int days = std::getenv("QUILLON_LONG") ? 30 : 8;
  Player player;
  for (int day = 0; day < days; day++) {
    for (int round = 0; round < 4; round++) {
      const std::int32_t level = day * 4 + round + 1;
      SCOPED_TRACE(level);
      player.EnterLevel();
      if (level % 9 == 0) {
        player.Lose();
        player.AwaitPopup("level_fail");
        player.EnterLevel();
      }
      player.Win();
      player.Idle();
      ASSERT_EQ(player.Level(), level + 1);
      EXPECT_EQ(player.CutTexts(), std::vector<std::string>());
    }
    player.ClosePopups();
    const std::int32_t coins = player.Coins(), stars = player.Stars();
    player.Restart(Player::Day);
    player.Idle();
    EXPECT_GE(player.Coins(), coins) << "on day " << day;
    EXPECT_EQ(player.Stars(), stars) << "on day " << day;
  }
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

}  // namespace
}  // namespace quillon
