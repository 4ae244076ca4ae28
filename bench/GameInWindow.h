#pragma once
#include <stdexcept>

#include "DrawnBoard.h"
#include "config/Features.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/system/Window.h"
#include "events/MetaEvents.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/EventBus.h"
#include "outside/MakersServers.h"
#include "program/GameStart.h"
#include "program/ProgramOptions.h"

namespace quillon {

/// The whole game as it is shipped, with a new player who is at a late level.
class GameInWindow {
 public:
  explicit GameInWindow(std::int32_t level = 1000) : surroundings_(Surroundings(level)) {
    servers_.SetRemoteValue(std::string(Features::KeyAutoPopupConfig),
                            JsonValue::Object());  // nobody is there to close them
    StartGame(servers_);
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
  /// What a tap on the play button does, as soon as home is there.
  void LeaveHome() {
    ShowUntil(IsPlayable);
    EventBus<MetaEvents::StartGameplay>::Raise({.LevelEnterFromFeature = FeatureID::None});
  }

 private:
  static RunSurroundings Surroundings(std::int32_t level) {
    ProgramOptions options{.Headless = true, .Size = Size, .Seed = 1, .Data = "", .Level = level};
    RunSurroundings surroundings = Surround(options);
    surroundings.IsStepped = false;  // no frame waits for the workers
    return surroundings;
  }
  static constexpr Vec2 Size{DrawnBoard::Width, DrawnBoard::Height};

  LogCapture log_;
  Window window_{"bench", Size};
  RunSurroundings surroundings_;
  MakersServers servers_{surroundings_};
  Run run_{surroundings_};
};

}  // namespace quillon
