#pragma once
#include <cstdint>

namespace quillon {

/// The moments at which an ad may fill the screen. As shipped, only `LevelPass` brings one.
enum class InterstitialTriggerType : std::int32_t {
  Test,
  LevelStart,
  LevelPass,
  LevelFail,
  LevelRetry,
  MetaTaskComplete,
  ApplicationUnpause,
};

}  // namespace quillon
