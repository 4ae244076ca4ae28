/*
 * Walks a simulated player through the game and checks what he can read and hear. MainScreens
 * opens screens and popups once for each language and inspects the texts after each step, while
 * MainRoad counts the sounds that each act sets off. Both are one continuous walk, so a step
 * relies on the screen that the steps before it have left.
 */
#include <gtest/gtest.h>

#include "events/SoundEvents.h"
#include "playtest/Player.h"
#include "support/Heard.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

/// All texts are whole, and none is a key or has a place left that was to be filled in.
void Read(Player& player, std::string_view screen) {
  SCOPED_TRACE(screen);
  player.Idle();
  EXPECT_FALSE(player.Texts().empty());
  EXPECT_EQ(player.CutTexts(), std::vector<std::string>());
  EXPECT_FALSE(player.Sees("key_") || player.Sees("{0}"));
}

void Visit(Player& player, std::string_view button) {
  player.Tap(button);
  Read(player, button);
}

class MainScreens : public testing::TestWithParam<const char*> {};

TEST_P(MainScreens, CutNoText) {
  PlayerStart start = AtQuietHome(50);
  start.Episode = 3;
  start.Stars = 5;
  start.Language = GetParam();
  Player player(start);
  player.ClosePopups();
  Read(player, "home");

  for (const char* button : {"Settings/Button", "DailyGiftIcon/Inner", "TileSets/Button", "Profile/Avatar"}) {
    Visit(player, button);
    // The next button is tapped on the home screen, so what this one opened has to go first.
    player.ClosePopups();
  }
  for (const char* button : {"VisitTab", "ShopTab", "HomeTab", "EditIcon/Inner", "TasksPlace/Tasks"}) {
    Visit(player, button);
  }

  player.EnterLevel();
  Read(player, "the board");
  // This rests on the start at level 50: if the words were empty, the Read above would not have
  // checked them.
  EXPECT_NE(player.TextAt("Level/SuperHard/Words"), "");
  Visit(player, "Settings/Button");
  player.ClosePopups();
  player.Lose();
  player.AwaitPopup("level_fail");
  Read(player, "a full tray");
}

// The prefix is empty and the language names the case, as in MainScreens.CutNoText/ko.
INSTANTIATE_TEST_SUITE_P(, MainScreens, testing::Values("en", "ko", "ja"),
                         [](const auto& language) { return language.param; });

TEST(MainRoad, EachMomentIsHeard) {
  Player player(AtQuietHome(3));
  player.ClosePopups();
  auto sounds = [&player](Sounds sound, auto act) {
    // The listener is new for each act, so earlier sounds don't count; idling before the count
    // lets late ones in.
    Heard<SoundEvents::PlayOneShot> heard;
    act();
    player.Idle();
    return std::ranges::count(heard.Events, sound, &SoundEvents::PlayOneShot::Sound);
  };
  EXPECT_EQ(sounds(Sounds::PopupOpen, [&] { player.Tap("Settings/Button"); }), 1);
  EXPECT_EQ(sounds(Sounds::SettingsToggle, [&] { player.Tap("Switches/Music"); }), 1);
  EXPECT_EQ(sounds(Sounds::LevelStart, [&] { player.EnterLevel(); }), 1);
  EXPECT_EQ(sounds(Sounds::Refusal, [&] { player.Tap("Hint/Button"); }), 1) << "it is still locked";
  EXPECT_GT(sounds(Sounds::TileArrival, [&] { player.Win(); }), 0);
}

}  // namespace
}  // namespace quillon
