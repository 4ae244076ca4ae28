#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "engine/core/Math.h"
#include "engine/core/Random.h"

namespace quillon {

class Player;

/// Somebody who plays without a thought and waits for nothing. He taps on all that he can reach, most gladly on what he
/// has not tried yet, with several fingers at once, and beside it. He pulls at the window, puts the game away, sets the
/// clock and walks out of the network's reach. All that he does stands in the log, and the same seed makes him do it
/// again.
class Scatterbrain {
 public:
  Scatterbrain(Player& player, std::uint64_t seed) : player_(player), dice_(seed) {}

  /// Does one thing, and lets a moment pass.
  void Act();
  /// Takes all fingers off the screen.
  void LetGo();

  /// Whether he ends the game and starts it again; where the game ends itself, he always does.
  bool Restarts = true;
  /// How much more than others he likes a button, by its path. By itself he likes to play, and not to quit.
  std::function<float(const std::string&)> Taste = LikesToPlay;

 private:
  void TapButton();
  void TapTwoButtons();
  void TapAnywhere();
  void TapTile();
  void PlayWell();
  void PlayBadly();
  void Hold();
  void Drag();
  void TurnWheel();
  void Type();
  void GoBack();
  void Resize();
  void Look();
  void Pause();
  void Restart();
  void TurnClock();
  void SwitchNetwork();
  void SlowServersDown();

  static float LikesToPlay(const std::string& path);
  Vec2 ChooseButton();
  Vec2 Anywhere();
  double AnyWhile();
  void Touch(Vec2 at, int finger = 0);
  void Pass(int frames);
  void Note(const std::string& deed) const;

  Player& player_;
  Random dice_;
  std::map<std::string, int> taps_;  ///< by path
  bool isHolding_ = false;
  Vec2 heldAt_;
  bool hasNetwork_ = true;
};

}  // namespace quillon
