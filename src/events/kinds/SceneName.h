#pragma once
#include <cstdint>

namespace quillon {

/// The scenes as the game speaks of them. Gameplay and home are both parts of the combined scene.
enum class SceneName : std::int32_t {
  OpeningScene,
  SplashScene,
  CombinedScene,
  QuitScene,
  GameplayScene,
  MetaScene,
  LevelCreatorScene,
};

}  // namespace quillon
