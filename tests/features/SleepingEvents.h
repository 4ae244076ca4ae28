/*
 * Drives a played home in which the bubble fever, the ladder and the treasure stay asleep until a
 * Wake method feeds them. The constructor settles home first, so a test starts without popups. The
 * Win methods mark the level as won, write the progress into the record and then have the icon
 * show it, in that order. Coins are therefore in the record before the counter shows them, and
 * ExpectCoins waits before it compares both. A test that restarts the player has to wake its
 * events again, and TearDown fails it on any warning.
 */
#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "config/UtilsVesk.h"
#include "config/models/events/VeskEndlessConfig.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/scene/Assets.h"
#include "engine/scene/World.h"
#include "features/fever/FeverPanelOuter.h"
#include "features/ladder/LadderOfFameIcon.h"
#include "features/treasure/EndlessTreasureIcon.h"
#include "playtest/Player.h"
#include "rewards/RewardMechanicController.h"
#include "support/QuietHome.h"

namespace quillon {

using Lines = std::vector<std::string>;

/// Plays at a home that wakes the sleeping events when it is told to. It is ten o'clock on the Monday on which the
/// bubbles and the treasure open a window, and the ladder's has 62 hours to go.
class SleepingEvents : public testing::Test {
 protected:
  SleepingEvents() : player(AtQuietHome(40)) { Settle(); }
  void TearDown() override { EXPECT_EQ(player.Warnings(), Lines()); }

  void Settle() {
    player.Idle();
    player.ClosePopups();
  }
  void Look(const std::string& name) {
    player.Wait(0.8);
    EXPECT_EQ(player.CutTexts(), Lines()) << name;
  }
  RewardMechanicController& LastLevel() { return *player.Game().RewardMechanicController; }
  void ExpectCoins(std::int32_t coins) {
    player.Idle();
    player.Wait(2);
    EXPECT_EQ(player.Coins(), coins);
    EXPECT_EQ(ShownCoins(), std::to_string(coins));
  }
  // The counter groups its digits, so "1,050" becomes "1050" and can be compared with
  // std::to_string.
  std::string ShownCoins() {
    std::string shown = player.TextAt("Coins/Counter/Amount");
    std::erase(shown, ',');
    return shown;
  }

  FeverPanelOuter& Fever() { return *World::FindAll<FeverPanelOuter>().at(0); }
  void WakeFever() {
    Fever().Feed(FeverClimb::Now(FeverType::Bubble));
    player.Wait(0.1);
  }
  // Doesn't wait for the show, so that the caller can look at it halfway.
  void WinFever(std::int32_t points) {
    LastLevel().SetLevelWon(true);
    Fever().Climb().Collect(points);
    Fever().ShowWin();
  }

  LadderOfFameIconOuter& Ladder() { return *World::FindAll<LadderOfFameIconOuter>().at(0); }
  LadderOfFameEntity& Climb() { return player.Game().RewardMechanicEntity->LadderOfFame; }
  void WakeLadder() {
    *UtilsVesk::LadderSwitch = true;
    Ladder().FindWindow();
  }
  // Each pass begins and wins one level, which makes one step; only the last result is shown.
  void WinLadder(int levels) {
    LastLevel().SetLevelWon(true);
    for (; levels > 0; levels--) {
      Climb().SetPreLose();
      Climb().SetWin();
    }
    Ladder().ShowWin();
    player.Idle();
  }

  void WakeAll() {
    WakeLadder();
    WakeTreasure();
    WakeFever();
  }

  EndlessTreasureIconOuter& Treasure() { return *World::FindAll<EndlessTreasureIconOuter>().at(0); }
  void WakeTreasure() { Treasure().Feed(*Assets::Find<VeskEndlessConfig>("EndlessTreasureData")); }
  std::int32_t Head() { return player.Game().ShopEntity->EndlessTreasureIndex; }
  // With a count of 0 it just opens and closes the popup.
  void TakeFreeOffers(int count) {
    player.Tap("EndlessTreasureIcon/Inner");
    for (; count > 0; count--) {
      player.Tap("Slot1/EndlessOfferWide/Buy");
      player.Idle();
    }
    player.ClosePopups();
    player.Idle();
  }

  Player player;
};

}  // namespace quillon
