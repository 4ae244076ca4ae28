/*
 * Acts like a careless player: each call to Act draws one habit by weight, carries it out and lets
 * some frames pass. Input goes to the game through the same touches, keys and window sizes a
 * device would send, and the buttons to aim at come from what Sight finds on the screen. Habits
 * share the player, the dice, a count of taps for each button and the state of one held finger.
 * Frames run through Pass, which starts the game again if it quits, so a habit can't rely on the
 * screen it began with. Note logs the deeds, so that a failing journey can be followed.
 */
#include "scenarios/Scatterbrain.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/draw/Screen.h"
#include "engine/draw/View.h"
#include "engine/draw/pixels/Bitmap.h"
#include "engine/system/Input.h"
#include "gameplay/scene/GameplayScene.h"
#include "outside/LocalService.h"
#include "playtest/Player.h"
#include "playtest/Sight.h"
#include "playtest/Solver.h"

namespace quillon {
namespace {

// TapTwoButtons uses fingers 0 and 1, so this one can stay down meanwhile.
constexpr int HoldingFinger = 2;

// Needs at least one thing. The result refers into the list, so the list must outlive it.
template <class Things>
const auto& AnyOf(const Things& things, Random& dice) {
  return things[std::size_t(dice.Int(0, int(std::size(things))))];
}

/// Each is as likely as it weighs.
template <class Things, class Weigh>
const auto& AnyOf(const Things& things, Random& dice, const Weigh& weigh) {
  float sum = 0;
  for (const auto& thing : things) sum += weigh(thing);
  // With weights 1, 3 and 1 and a draw of 2.5, the first leaves 1.5 and the second -1.5, so the
  // second is taken. A weight of zero can't bring the rest below zero and is never taken here.
  float left = dice.Float(0, sum);
  for (const auto& thing : things) {
    if ((left -= weigh(thing)) < 0) return thing;
  }
  // Reached when rounding leaves a rest or when the weights are all zero.
  return *std::begin(things);
}

bool IsBoardInFront(const Player& player) {
  return player.Screen() == "level" && *GameplayScene::IsStarted && player.Popups().empty();
}

Vec2 PointOf(const TileItem& tile) { return View::ToScreen(tile.Place().Position().Flat()); }

}  // namespace

void Scatterbrain::Act() {
  struct Habit {
    void (Scatterbrain::*Deed)();
    float OnTheBoard, Elsewhere;
  };
  // The first number is the weight with the board in front, the second anywhere else. PlayWell
  // uses the scene without asking for it, so its second weight must stay 0. TapButton stands first
  // because AnyOf falls back on the first entry, and it works on any screen.
  static constexpr Habit habits[] = {
      {&Scatterbrain::TapButton, 150, 600}, {&Scatterbrain::TapTwoButtons, 20, 60},
      {&Scatterbrain::TapAnywhere, 50, 70}, {&Scatterbrain::TapTile, 150, 10},
      {&Scatterbrain::PlayWell, 300, 0},    {&Scatterbrain::PlayBadly, 15, 0},
      {&Scatterbrain::Hold, 20, 20},        {&Scatterbrain::Drag, 20, 60},
      {&Scatterbrain::TurnWheel, 2, 20},    {&Scatterbrain::Type, 2, 15},
      {&Scatterbrain::GoBack, 20, 50},      {&Scatterbrain::Resize, 6, 6},
      {&Scatterbrain::Look, 1, 1},          {&Scatterbrain::Pause, 10, 10},
      {&Scatterbrain::Restart, 3, 3},       {&Scatterbrain::TurnClock, 3, 3},
      {&Scatterbrain::SwitchNetwork, 8, 8}, {&Scatterbrain::SlowServersDown, 4, 4},
  };
  // Judged before the choice, as the deed itself may change the screen.
  const bool isOnTheBoard = IsBoardInFront(player_);
  const Habit& habit = AnyOf(habits, dice_, [&](const Habit& h) { return isOnTheBoard ? h.OnTheBoard : h.Elsewhere; });
  (this->*habit.Deed)();
  // One time in three he waits 10 to 89 frames, otherwise 1 to 9.
  Pass(dice_.Int(0, 3) == 0 ? dice_.Int(10, 90) : dice_.Int(1, 10));
}

void Scatterbrain::LetGo() {
  // The exchange clears the flag, so a second call releases nothing. Two frames follow for the
  // game to take it in.
  if (std::exchange(isHolding_, false)) Input::Release(heldAt_, HoldingFinger);
  Pass(2);
}

void Scatterbrain::Note(const std::string& deed) const {
  std::string where = player_.Screen();
  for (const std::string& popup : player_.Popups()) where += " > " + popup;
  Log::Info("Scatterbrain, frame ", Time::Frame(), ", ", where, player_.IsBlocked() ? " (blocked): " : ": ", deed);
}

void Scatterbrain::Pass(int frames) {
  for (; frames > 0; frames--) {
    player_.Frame();
    // After a quit the game starts again and the frames still owed are run in the new one.
    if (!player_.HasQuit()) continue;
    Note("starts the game again");
    player_.Restart(AnyWhile());
  }
}

/// From a second to four days, each order of magnitude as often.
double Scatterbrain::AnyWhile() { return std::round(std::pow(4 * Player::Day, dice_.Float())); }

// Fingers and keys.

Vec2 Scatterbrain::Anywhere() { return {dice_.Float(0, View::ScreenSize().x), dice_.Float(0, View::ScreenSize().y)}; }

// Only the end of the path counts: a button called "Play" weighs 4, something inside it 1.
float Scatterbrain::LikesToPlay(const std::string& path) {
  return path.ends_with("/Play") ? 4 : path.ends_with("/Quit") ? 0.2f : 1;
}

Vec2 Scatterbrain::ChooseButton() {
  const std::vector<Sight::Target> targets = Sight::Targets();
  // AnyOf can't choose from an empty list.
  if (targets.empty()) return Anywhere();
  const Sight::Target& target = AnyOf(targets, dice_, [&](const Sight::Target& one) {
    // Buttons lose weight as they are tapped, so he gets around: a taste of 12 after three taps is
    // 12 / 2 = 6.
    return Taste(one.Path) / std::sqrt(1.f + float(taps_[one.Path]));
  });
  // A target whose Answers is zero keeps its weight.
  taps_[target.Path] += target.Answers;
  Note("aims at " + target.Path);
  return target.Point;
}

// No frame passes between the two, so the game meets both at once.
void Scatterbrain::Touch(Vec2 at, int finger) {
  Input::Press(at, finger);
  Input::Release(at, finger);
}

void Scatterbrain::TapButton() {
  const Vec2 at = ChooseButton();
  Touch(at);
  // One time in eight he taps the same point again 2 to 11 frames later, whatever is there by
  // then.
  if (dice_.Int(0, 8) > 0) return;
  Pass(dice_.Int(2, 12));
  Note("taps there again");
  Touch(at);
}

void Scatterbrain::TapTwoButtons() {
  // Both touches come before the next frame, and both may hit the same button.
  Touch(ChooseButton(), 0);
  Touch(ChooseButton(), 1);
}

void Scatterbrain::TapAnywhere() {
  Note("taps anywhere");
  Touch(Anywhere());
}

void Scatterbrain::TapTile() {
  // The screen is asked first, so that the scene is used only in a level.
  if (player_.Screen() != "level" || GameplayScene::Instance()->TilesInPlay().empty()) return;
  TileList tiles = GameplayScene::Instance()->TilesInPlay();
  Note("taps a tile");
  // Locked tiles are tried now and then: beside one free tile, a locked one is chosen about once
  // in 51 times.
  Touch(PointOf(*AnyOf(tiles, dice_, [](const Ref<TileItem>& tile) { return tile->IsLocked ? 0.02f : 1.f; })));
}

/// Without some luck he would never see what comes after a win.
void Scatterbrain::PlayWell() {
  TileList way = FindWayToWin(*GameplayScene::Instance());
  // Follows at most 5 to 79 steps of the way, so he often stops before the win.
  way.resize(std::min(way.size(), std::size_t(dice_.Int(5, 80))));
  Note(JoinText("taps ", way.size(), " good tiles"));
  for (const Ref<TileItem>& tile : way) {
    // Asked before each tap, since the frames in between may have removed the tile, opened a popup
    // or ended the level.
    if (!tile || tile->IsLocked || !IsBoardInFront(player_)) return;
    Touch(PointOf(*tile));
    Pass(dice_.Int(2, 8));
    // A tile still in play means the tap didn't take it, and the later steps build on it, so the
    // rest of the way is given up.
    if (tile && player_.Screen() == "level" && std::ranges::count(GameplayScene::Instance()->TilesInPlay(), tile))
      return;
  }
}

void Scatterbrain::PlayBadly() {
  for (int taps = dice_.Int(3, 12); taps > 0; taps--) {
    // TapTile looks at the screen itself, so the loop may go on after the level has ended.
    TapTile();
    Pass(dice_.Int(1, 5));
  }
}

/// One finger stays down while the others go on.
void Scatterbrain::Hold() {
  Note(isHolding_ ? "lets go" : "holds a finger down");
  isHolding_ = !isHolding_;
  // The point is kept while pressing, so that the finger is later released where it went down.
  isHolding_ ? Input::Press(heldAt_ = ChooseButton(), HoldingFinger) : Input::Release(heldAt_, HoldingFinger);
}

void Scatterbrain::Drag() {
  const Vec2 from = dice_.Int(0, 2) == 0 ? Anywhere() : ChooseButton(), to = Anywhere();
  const int steps = dice_.Int(2, 20);
  Note("drags");
  Input::Press(from);
  for (int step = 1; step <= steps; step++) {
    Pass(1);
    // Runs one frame before each move so that the game sees the way: four steps from 0 to 100 go
    // to 25, 50, 75 and 100. The last is the point of the release.
    Input::Move(from + (to - from) * (float(step) / float(steps)));
  }
  Input::Release(to);
}

void Scatterbrain::TurnWheel() {
  Note("turns the wheel");
  // The mouse moves first, so that the wheel turns over a random place.
  Input::MoveMouse(Anywhere());
  Input::TurnWheel({0, float(dice_.Int(-12, 12))});
}

void Scatterbrain::Type() {
  // Short, blank and very long words, markup with a placeholder, and letters beyond ASCII, to try
  // the text fields.
  static constexpr std::string_view words[] = {"Mia",  "a",      " ",  "<b>{0}",
                                               "지우", "さくら", "🙂", "Wolfeschlegelsteinhausen"};
  static constexpr Key keys[] = {Key::Enter, Key::Tab, Key::Backspace, Key::Delete,
                                 Key::Left,  Key::End, Key::SelectAll};
  Note("types");
  const Key key = AnyOf(keys, dice_);
  Input::Type(AnyOf(words, dice_));
  Input::PressKey(key);
  Input::ReleaseKey(key);
}

void Scatterbrain::GoBack() {
  Note("goes back");
  Input::PressKey(Key::Escape);
  Input::ReleaseKey(Key::Escape);
}

// The device.

void Scatterbrain::Resize() {
  // Width and height are drawn apart, so the window can be tall, wide or nearly square.
  const Vec2 size{float(dice_.Int(300, 2000)), float(dice_.Int(300, 2000))};
  Note(JoinText("makes the window ", size.x, " x ", size.y));
  View::SetScreen(size);
}

/// Nothing else draws in a journey, and drawing can go wrong too.
void Scatterbrain::Look() {
  Note("looks");
  Bitmap picture(int(View::ScreenSize().x), int(View::ScreenSize().y));
  Screen().Draw(TargetOf(picture));
}

void Scatterbrain::Pause() {
  const double seconds = AnyWhile();
  Note(JoinText("is away for ", seconds, " s"));
  player_.Away(seconds);
  // The game may end while he is away. It starts again at once, as his absence is already over.
  if (player_.HasQuit()) player_.Restart();
}

void Scatterbrain::Restart() {
  // Whoever owns him can turn this habit off; starts after a quit still happen.
  if (!Restarts) return;
  const double seconds = AnyWhile();
  Note(JoinText("ends the game for ", seconds, " s"));
  player_.Restart(seconds);
}

void Scatterbrain::TurnClock() {
  // Backwards as often as forwards, by 8 seconds up to 32 days.
  const double seconds = AnyWhile() * (dice_.Int(0, 2) == 0 ? -8 : 8);
  Note(JoinText("turns the clock by ", seconds, " s"));
  player_.TurnClock(seconds);
}

/// It is there more often than not.
void Scatterbrain::SwitchNetwork() {
  // A missing network always comes back at the next switch, and one that is there stays two times
  // in three.
  hasNetwork_ = !hasNetwork_ || dice_.Int(0, 3) > 0;
  Note(hasNetwork_ ? "has a network" : "has no network");
  player_.SetNetwork(hasNetwork_);
}

/// Or they are quick again.
void Scatterbrain::SlowServersDown() {
  // Half of the time there is no delay, otherwise half a second to five.
  const double seconds = dice_.Int(0, 2) == 0 ? 0 : dice_.Float(0.5f, 5);
  Note(JoinText("has servers that take ", seconds, " s to answer"));
  player_.Servers().SetDelay(seconds);
}

}  // namespace quillon
