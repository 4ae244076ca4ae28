#pragma once
#include <memory>

#include "events/kinds/Sounds.h"

namespace quillon {

enum class SceneName : std::int32_t;
struct SfxItem;

/// The one way to ask for music and sounds.
struct SoundEvents {
  /// Music, or what is played beside it.
  struct Play {
    Sounds Sound{};
    std::shared_ptr<SfxItem> SoundFile;  ///< in place of the usual one
  };
  struct PlayOneShot {
    Sounds Sound{};
    bool Delayed = false;  ///< if it can't be heard yet, it waits until it can
  };
  struct Stop {
    bool StopSecondaryMusic = false;  ///< else the music pauses
  };
  /// Nobody raises it: `Stop`, and the settings, make silence.
  struct MuteSource {
    bool Primary = false;
    bool Secondary = false;
    bool Mute = false;
  };
  struct MusicSettings {
    bool SkipSave = false;  ///< only for a change of scenes, not the player's wish
    SceneName WaitForScene{};
  };
  struct SfxSettings {};
};

}  // namespace quillon
