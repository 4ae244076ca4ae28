#pragma once
#include <stdexcept>

#include "DrawnBoard.h"
#include "app/GameComponents.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Folders.h"
#include "engine/system/Window.h"

namespace quillon {

/// The whole game as it is shipped, with a new player who is at a late level.
class GameInWindow {
 public:
  GameInWindow() : window_("bench", {DrawnBoard::Width, DrawnBoard::Height}), run_(Surroundings()) {
    RegisterGameComponents();
    Scenes::SetList({"LevelBridge", "", "Combined"});
    Scenes::Load(0, SceneMode::Alone);
  }

  void ShowFrame() {
    window_.Poll();
    run_.SetTarget(window_.Target());
    run_.Step(1 / 60.);
    window_.Show(run_.Changed());
  }
  template <class Condition>
  void ShowUntil(const Condition& condition) {
    constexpr int longest = 100'000;
    for (int frame = 0; !condition(); ++frame) {
      if (frame == longest) throw std::runtime_error("the game doesn't get on:\n" + log_.Text());
      ShowFrame();
    }
  }

 private:
  static RunSurroundings Surroundings() {
    RunSurroundings surroundings;
    surroundings.Clock = std::make_shared<HandClock>();
    surroundings.Assets = Folders::Assets();
    surroundings.Built = Folders::Built();
    surroundings.ScreenSize = {DrawnBoard::Width, DrawnBoard::Height};
    surroundings.Seed = 1;
    surroundings.Values.Set("level", "1000");
    return surroundings;
  }

  LogCapture log_;
  Window window_;
  Run run_;
};

}  // namespace quillon
