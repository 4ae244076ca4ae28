#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "app/GameComponents.h"
#include "app/GameController.h"
#include "engine/Run.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "outside/MakersServers.h"

namespace quillon {

/// The whole game as it is shipped, from its start on, without a window.
class WholeGame {
 public:
  /// `level` is the one to go on with; 0 leaves that to the player's data.
  explicit WholeGame(const std::filesystem::path& data, std::int32_t level = 0, std::uint64_t seed = 1)
      : surroundings_(Surround(data, level, seed)),
        servers_(surroundings_.Values, surroundings_.Assets),
        run_(surroundings_) {
    servers_.Connect(run_.Web());
    RegisterGameComponents();
    Scenes::SetList({"LevelBridge", "", "Combined"});
    Scenes::Load(0, SceneMode::Alone);
  }

  void Frame(double seconds = 1.0 / 60) { run_.Step(seconds); }

  /// Plays until something is so; false if that takes too long.
  template <class Condition>
  bool Await(const Condition& condition) {
    for (int frame = 0; frame < 60 * 20 && !condition(); ++frame) Frame();
    return condition();
  }

  static GameController& Controller() { return *GameController::Instance(); }

 private:
  static RunSurroundings Surround(const std::filesystem::path& data, std::int32_t level, std::uint64_t seed) {
    RunSurroundings surroundings;
    surroundings.Clock = std::make_shared<HandClock>();
    surroundings.IsStepped = true;
    surroundings.Assets = Folders::Assets();
    surroundings.Built = Folders::Built();
    surroundings.Data = data;
    surroundings.Seed = seed;
    surroundings.Values.Read(ReadWholeFile(surroundings.Assets / "settings.json").value(), "settings.json");
    if (level > 0) surroundings.Values.Set("level", std::to_string(level));
    return surroundings;
  }

  RunSurroundings surroundings_;
  MakersServers servers_;
  quillon::Run run_;
};

}  // namespace quillon
