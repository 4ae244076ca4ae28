#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <utility>

#include "engine/Run.h"
#include "engine/core/Task.h"
#include "engine/system/Files.h"
#include "engine/tween/TweenPool.h"
#include "engine/ui/Typefaces.h"
#include "framework/core/MorvelBase.h"
#include "program/GameComponents.h"
#include "support/ShippedAssets.h"
#include "support/TemporaryFolder.h"

namespace quillon {

/// A run of the game with a clock and files of its own, stepped by hand.
///
/// It also watches over the player: a test fails when input is blocked although nothing runs that could still give it
/// back. Tests of scenes that nobody brings to life switch that off.
class GameTest : public testing::Test {
 protected:
  using Layout = std::pair<std::string, std::string>;  ///< name and text
  explicit GameTest(std::initializer_list<Layout> layouts = {}) : Game(Prepare(layouts)) {
    RegisterGameComponents();
    Typefaces::Close();  // each letter is a box
  }

  /// With the game's own layouts, texts and pictures.
  struct RealAssets {};
  explicit GameTest(RealAssets) : Game(WithShippedAssets(Prepare({}))) { RegisterGameComponents(); }

  void Frame(double seconds = 0.02) {
    Game.Step(seconds);
    if (!WatchesInput || !IsInputLost()) return;
    ADD_FAILURE() << "input is blocked, and nothing runs that would give it back";
    WatchesInput = false;
  }
  /// So many seconds of frames.
  void Play(double seconds) {
    for (double left = seconds; left > 1e-6; left -= 0.02) Frame(std::min(left, 0.02));
  }

  static bool IsInputLost() {
    MorvelBase* shell = MorvelBase::Instance();
    if (!shell || MorvelBase::IsInputActive() || shell->State() != MorvelBase::GameState::Active) return false;
    return Tasks::Waiting() == 0 && !TweenPool::WillAnyEnd();
  }

  TemporaryFolder Folder;
  std::shared_ptr<HandClock> Clock = std::make_shared<HandClock>();
  quillon::Run Game;
  bool WatchesInput = true;

 private:
  RunSurroundings Prepare(std::initializer_list<Layout> layouts) const {
    std::filesystem::create_directory(Folder / "layouts");
    for (const auto& [name, text] : layouts) WriteWholeFile(Folder / "layouts" / (name + ".json"), text);
    RunSurroundings surroundings;
    surroundings.Clock = Clock;
    surroundings.IsStepped = true;
    surroundings.Assets = Folder.Path();
    return surroundings;
  }
};

}  // namespace quillon
