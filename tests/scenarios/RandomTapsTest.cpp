/*
 * Plays the game with random taps at a given level and checks that it stays in order. Each round a
 * Scatterbrain picks a point or a key, the Player runs some frames, and ExpectWholeTriples counts
 * the tiles. Three Heard listeners on the event bus count wins, collected tiles and pressed
 * buttons; they have to be registered again after a quit. At the end the player's belongings are
 * compared with what a restart reads back.
 */
#include <gtest/gtest.h>

#include <map>

#include "app/GameController.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"
#include "engine/system/Input.h"
#include "events/CoreEvents.h"
#include "framework/popups/PopupManager.h"
#include "framework/widgets/MorvelButton.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Player.h"
#include "support/Heard.h"

namespace quillon {
namespace {

/// Somebody who taps on tiles and buttons without a thought, sometimes beside them, and now and then goes back or pulls
/// at the window.
class Scatterbrain {
 public:
  explicit Scatterbrain(std::uint64_t seed) : dice_(seed) {}

  // One call in sixty presses Escape, and one in three hundred of the others resizes the window;
  // the rest tap with finger 0 or 1, as the upper bound of Int is left out.
  void Tap() {
    if (dice_.Int(0, 60) == 0) return Input::PressKey(Key::Escape);
    if (dice_.Int(0, 300) == 0) return View::SetScreen({dice_.Float(200, 2000), dice_.Float(200, 2000)});
    const Vec2 at = FindAim();
    const int finger = dice_.Int(0, 2);
    Input::Press(at, finger);
    Input::Release(at, finger);
  }
  int FramesBetweenTaps() { return dice_.Int(0, 4) == 0 ? dice_.Int(10, 60) : dice_.Int(1, 8); }

 private:
  Vec2 FindAim() {
    // A random point comes first, so the list is never empty and a tap can also land beside
    // everything.
    std::vector<Vec2> aims{{dice_.Float(0, View::ScreenSize().x), dice_.Float(0, View::ScreenSize().y)}};
    // One time in four he looks for buttons, otherwise for unlocked tiles; without a scene only
    // the random point is left.
    if (dice_.Int(0, 4) == 0) {
      for (const MorvelButton* button : World::FindAll<MorvelButton>()) {
        aims.push_back(View::ToScreen(button->Place().WorldCenter()));
      }
    } else if (const GameplayScene* scene = GameplayScene::Instance()) {
      for (const Ref<TileItem>& tile : scene->TilesInPlay()) {
        if (!tile->IsLocked) aims.push_back(View::ToScreen(tile->Place().Position().Flat()));
      }
    }
    return aims[std::size_t(dice_.Int(0, int(aims.size())))];
  }

  Random dice_;
};

/// Every face is there three, six or nine times, in the tray and on the board together, and no tile is in both.
void ExpectWholeTriples() {
  // A failed ASSERT only leaves this function, so the caller has to ask HasFatalFailure to stop
  // its loop.
  const GameplayScene* scene = GameplayScene::Instance();
  if (!scene || !*GameplayScene::IsStarted) return;
  std::map<std::int32_t, int> counts;
  std::set<const TileItem*> seen;
  for (const TileList* tiles : {&scene->TilesInPlay(), &scene->HeldTiles()}) {
    for (const Ref<TileItem>& tile : *tiles) {
      ASSERT_TRUE(seen.insert(tile.Get()).second) << "a tile is there twice";
      // Tiles that are matching are left out, which keeps the sum right only if three of a face
      // are marked together: six with three marked count as 3, but six with one marked count as 5
      // and fail.
      if (!tile->PreMatching && !tile->Matching) counts[tile->ItemId()]++;
    }
  }
  for (const auto& [face, count] : counts) ASSERT_EQ(count % 3, 0) << "face " << face;
}

/// What the player has, to compare and to read.
std::string Belongings(const GameController& game) {
  std::string text = JoinText("level ", game.UserEntity->Level, ", coins ", game.MainCurrencyEntity->Coins);
  for (GameplayBoosterType type : EnumValues<GameplayBoosterType>()) {
    const std::int32_t count = game.BoosterEntity->GetGameplayBoosterCount(type);
    // A count below zero fails the test here, so each call is a check as well as a text.
    EXPECT_GE(count, 0) << EnumName(type);
    text += JoinText(", ", EnumName(type), " ", count);
  }
  return text;
}

class RandomTapsTest : public testing::TestWithParam<std::int32_t> {};

TEST_P(RandomTapsTest, LeaveTheGameInOrder) {
  const std::int32_t level = GetParam();
  Player player({.Level = level, .Seed = std::uint64_t(level)});
  player.Idle();
  player.Restart();  // the second start still hands out something to begin with
  player.EnterLevel();
  // Declared outside the block, since it is compared after the listeners are gone.
  std::string left;
  {
    Heard<FirebaseEvents::LevelWin> wins;
    Heard<GameplayEvents::TileCollected> tiles;
    Heard<CoreEvents::MorvelButtonPressed> buttons;
    Scatterbrain scatterbrain{std::uint64_t(level)};
    for (int tap = 0; tap < 2000 && !HasFatalFailure(); tap++) {
      SCOPED_TRACE(tap);
      if (tap % 50 == 0) player.EnterLevel();  // home and its popups would keep him for long
      scatterbrain.Tap();
      // A quit ends the wait early, because no frame may run before the restart below.
      for (int frames = scatterbrain.FramesBetweenTaps(); frames > 0 && !player.HasQuit(); frames--) player.Frame();
      if (player.HasQuit()) {
        player.Restart();
        EventBus<FirebaseEvents::LevelWin>::Register(wins);  // a new run knows nobody who listened
        EventBus<GameplayEvents::TileCollected>::Register(tiles);
        EventBus<CoreEvents::MorvelButtonPressed>::Register(buttons);
        // Idling comes after the registrations, or what happens in those frames would go unheard.
        player.Idle();
      }
      ExpectWholeTriples();
    }
    EXPECT_GT(tiles.Events.size(), 50u) << "his taps land on tiles";
    EXPECT_GT(buttons.Events.size(), 10u) << "and on buttons";

    player.ClosePopups();
    left = Belongings(player.Game());
    // Each win must raise the level by exactly one: from 7 with four wins heard, he stands at 11.
    EXPECT_EQ(player.Level(), level + std::int32_t(wins.Events.size()));
    EXPECT_GE(player.Coins(), 0);
  }
  // The new run has only what was saved, so a difference from the text before means something was
  // lost or added.
  player.Restart();
  player.Idle();
  EXPECT_EQ(Belongings(player.Game()), left);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Levels, RandomTapsTest, testing::Values(1, 7, 18, 120, 1000));

}  // namespace
}  // namespace quillon
