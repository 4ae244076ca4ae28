/*
 * Plays the early levels through a simulated player and checks what the screen and the records
 * show afterwards. The tests build a Player from a chosen start, then enter levels, win, lose or
 * tap, and let the game settle with Idle, Wait or AwaitPopup before they compare. The board is
 * read through GameplayScene::Instance() once EnterLevel has run. Where something has to last,
 * Restart or Kill comes between the deed and the check.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "engine/core/Text.h"
#include "engine/draw/View.h"
#include "engine/system/Input.h"
#include "engine/ui/DoubleClickGuard.h"
#include "events/FirebaseEvents.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/boosters/GameplayBoosters.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Player.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

TEST(FirstLevels, ANewPlayerWinsAndFindsItAllAgainTomorrow) {
  Player player;
  player.Idle();
  EXPECT_EQ(player.Screen(), "level");
  const std::int32_t first = player.Coins();
  EXPECT_GT(first, 0) << "a new player has some";

  player.Win();
  player.Idle();
  EXPECT_EQ(player.Level(), 2);
  const std::int32_t coins = player.Coins();
  EXPECT_GT(coins, first) << "a win pays";

  player.Restart(Player::Day);
  player.Idle();
  EXPECT_EQ(player.Level(), 2);
  // Equal, not just enough: a day away neither loses the coins nor adds any by itself.
  EXPECT_EQ(player.Coins(), coins);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

// Mouse clicks pass a DoubleClickGuard that can hold back the repeated one; a finger goes straight
// to Input, and the guard is not asked.
TEST(FirstLevels, ADoubleClickTakesOneTileOfAPile) {
  struct Case {
    std::uint32_t Milliseconds;  ///< from the end of the first click to the second
    int Finger;
    std::size_t Taken;
  };
  // With the mouse, 60 and 150 ms are too short and one tile goes, while after 400 ms the second
  // click counts, too. Finger 1 takes two even at 60 ms.
  for (const Case& c : {Case{60, Input::MouseFinger, 1}, Case{150, Input::MouseFinger, 1},
                        Case{400, Input::MouseFinger, 2}, Case{60, 1, 2}}) {
    SCOPED_TRACE(JoinText(c.Milliseconds, " ms, finger ", c.Finger));
    Player player(AtQuietHome(30));
    player.EnterLevel();
    const TileList tiles = GameplayScene::Instance()->TilesInPlay();
    // A free tile with another exactly beneath it that has no other parent. Once the top is gone,
    // a second press at the same point can take the lower one.
    const auto top = std::ranges::find_if(tiles, [&](const Ref<TileItem>& tile) {
      return !tile->IsLocked && std::ranges::any_of(tile->ChildTiles, [&](const Ref<TileItem>& below) {
        return below->ParentTiles.size() == 1 && below->TileInitialPosition.Flat() == tile->TileInitialPosition.Flat();
      });
    });
    ASSERT_NE(top, tiles.end());

    const Vec2 place = View::ToScreen((*top)->TileInitialPosition.Flat());
    DoubleClickGuard guard;  // as the window has it
    std::uint32_t time = 1000;
    for (const auto click : {DoubleClickGuard::Click::First, DoubleClickGuard::Click::Repeated}) {
      if (c.Finger != Input::MouseFinger || guard.Admits(place, click, time)) Input::Press(place, c.Finger);
      player.Frame();
      // The guard hears of the release before the time moves on, also when the press was held
      // back. With 60 ms, the first release is at 1000 and the second click at 1060.
      guard.Release(place, time);
      Input::Release(place, c.Finger);
      player.Wait(c.Milliseconds / 1000.);
      time += c.Milliseconds;
    }
    player.Wait(1);
    EXPECT_EQ(GameplayScene::Instance()->TilesInPlay().size(), tiles.size() - c.Taken);
  }
}

TEST(FirstLevels, OneThatIsAskedForHasAllItsFaces) {
  Player player({.Level = 17});
  player.EnterLevel();
  std::set<std::int32_t> faces;
  for (const Ref<TileItem>& tile : GameplayScene::Instance()->TilesInPlay()) faces.insert(tile->ItemId());
  EXPECT_EQ(std::int32_t(faces.size()), (*GameplayScene::CurrentLevelData)->TotalItemCounts[0]);
}

TEST(FirstLevels, ANewBoosterIsPresentedOnceAlsoToThoseInAHurry) {
  Player player({.Level = 3, .Remote = {OnlyOpens({})}});
  const auto undos = [&] { return player.Game().BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::Undo); };
  player.EnterLevel();
  player.Win();
  player.Tap("PlayButton/Play");  // on level 4, which brings it
  player.Win();
  // The popup's name has a magnet in it, but the count that its claim raises is that of Undo.
  player.AwaitPopup("booster_unlock_magnet");
  const std::int32_t before = undos();
  player.Tap("Claim");
  player.Idle();
  EXPECT_EQ(undos(), before + 1);

  player.EnterLevel();
  player.Win();
  player.Idle();
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
}

// The hint is used on level 7 before its popup has been shown. Neither that, nor a kill right
// after the win, nor one with the popup open may lose the gift or give it twice.
TEST(FirstLevels, ANewBoosterWaitsForWhoeverUsesItFirstOrGoesAway) {
  for (const bool isAway : {false, true}) {
    SCOPED_TRACE(isAway);
    Player player({.Level = 6, .Remote = {OnlyOpens({})}});
    const auto hints = [&] { return player.Game().BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::Hint); };
    player.EnterLevel();
    player.Win();
    player.Tap("PlayButton/Play");  // on level 7, which brings it
    player.Tap("Hint/Button");
    player.Wait(2);
    player.Win();
    if (isAway) player.Kill();
    player.AwaitPopup("booster_unlock_lightbulb");
    player.Kill();  // before it is claimed
    player.AwaitPopup("booster_unlock_lightbulb");
    const std::int32_t before = hints();
    player.Tap("Claim");
    player.Restart();
    ComeHome(player);
    EXPECT_EQ(hints(), before + 1);
    player.Idle();
    EXPECT_EQ(player.Popups(), std::vector<std::string>());
  }
}

TEST(FirstLevels, TheButtonOfABoosterTellsHowManyAreLeftAndWhatTheNextCosts) {
  for (const std::int32_t level : {6, 7}) {  // the seventh brings the hint
    SCOPED_TRACE(level);
    PlayerStart start = AtQuietHome(level);
    start.Coins = 1000;
    Player player(start);
    player.EnterLevel();
    const GameplayScene& scene = *GameplayScene::Instance();
    const bool isLocked = scene.Owner().GetInChildren<HintBooster>()->LockImage->IsActive();
    ASSERT_EQ(isLocked, level == 6);
    if (isLocked) continue;

    const auto use = [&] { player.Tap("Hint/Button"), player.Wait(2); };
    // The badge is read before each use, so the three hints go 3, 2, 1 while the coins stay at
    // 1000.
    for (const char* left : {"3", "2", "1"}) {
      EXPECT_EQ(player.TextAt("Hint/Button/Badge/Count"), left);
      use();
    }
    EXPECT_EQ(player.Coins(), 1000);
    // Price and tiles are noted before the fourth use, the first to cost coins. It takes the price
    // shown off the 1000, and three tiles off the board.
    const std::string price = player.TextAt("Hint/Button/Price/Amount");
    const std::size_t tiles = scene.TilesInPlay().size();
    use();
    EXPECT_EQ(std::to_string(1000 - player.Coins()), price);
    EXPECT_EQ(scene.TilesInPlay().size(), tiles - 3);
  }
}

TEST(FirstLevels, ABoosterThatWasInUseIsNotNew) {
  struct Case {
    std::int32_t Level, Hints;
  };
  for (const auto& [level, hints] : {Case{8, 2}, Case{7, 1}}) {  // the hint comes with level 7
    SCOPED_TRACE(level);
    // An earlier version of the game has introduced none.
    Player player({.Level = level, .Arrange = [hints](Game& game) {
                     // With this list empty, nothing in it says that the hint was ever introduced,
                     // yet its popup must stay away.
                     game.TutorialEntity->IntroducedGameplayBoosterTypes.clear();
                     game.BoosterEntity->GotGameplayBoosterVeskDefaultStartCount = true;
                     game.BoosterEntity->GotPlusOneBoosterVeskDefaultStartCount = true;
                     for (auto& row : game.BoosterEntity->GameplayBoosterEntities) {
                       if (row.GameplayBoosterType == GameplayBoosterType::Hint) row.Quantity = hints;
                     }
                   }});
    // One look is not enough, as the popup could stand behind others. Each round closes what is
    // open and gives the next its chance.
    for (int popups = 0; popups < 4; popups++) {
      player.Idle();
      player.Wait(2);
      ASSERT_FALSE(player.IsOpen("booster_unlock_lightbulb"));
      player.ClosePopups();
    }
  }
}

TEST(FirstLevels, AFullTrayCanBePlayedOnForCoins) {
  Player player({.Level = 12, .Coins = 5000});
  player.EnterLevel();
  player.Lose();
  player.AwaitPopup("level_fail");
  EXPECT_EQ(player.CutTexts(), std::vector<std::string>());

  player.Tap("PlayOnCoin");
  player.Idle();
  EXPECT_LT(player.Coins(), 5000);
  player.Win();
  player.Idle();
  EXPECT_EQ(player.Level(), 13);
}

// Each further payment for the same board costs 200 more: 600, 800, 1000, so 5000 coins go down to
// 4400, 3600 and 2600. The rise has to outlast a visit home and a restart, just as the tiles do.
TEST(FirstLevels, ABoardThatWasPaidForWaitsForThePlayer) {
  auto tiles = [] {
    const GameplayScene& scene = *GameplayScene::Instance();
    return std::pair(scene.TilesInPlay().size(), scene.HeldTiles().size());
  };
  Player player({.Level = 12, .Coins = 5000});
  auto playOn = [&] {
    player.Lose();
    player.AwaitPopup("level_fail");
    const std::int32_t coins = player.Coins();
    // Set up before the tap, so that it hears the payment, and anew in each call, so that the
    // first event is this call's own.
    Heard<FirebaseEvents::CoinSpend> spent;
    player.Tap("PlayOnCoin");
    player.Idle();
    EXPECT_EQ(spent.Events.at(0).Trigger, "leo_1");
    return coins - player.Coins();
  };
  player.EnterLevel();
  EXPECT_EQ(playOn(), 600);
  const auto left = tiles();
  // With nothing held, the comparisons below would say nothing about the tray.
  ASSERT_GT(left.second, 0u);

  player.Tap("TopView/Back");
  player.Idle();
  player.EnterLevel();
  EXPECT_EQ(tiles(), left) << "after a visit at home";
  EXPECT_EQ(playOn(), 800);

  const auto leftThen = tiles();
  player.Restart(Player::Hour);
  player.EnterLevel();
  EXPECT_EQ(tiles(), leftThen) << "after the window was closed";
  EXPECT_EQ(playOn(), 1000);
  player.Win();
  player.Idle();
  EXPECT_EQ(player.Level(), 13);
}

}  // namespace
}  // namespace quillon
