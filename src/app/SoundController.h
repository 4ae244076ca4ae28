#pragma once
#include "app/Sounds.h"
#include "engine/core/ClassState.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Plays all music and sounds of the game. It is silent yet.
class SoundController : public MorvelSubscriber {
 public:
  using Sounds = quillon::Sounds;
  /// The music is off for a change of scenes.
  static inline ClassState<bool> TransitionMuted;
};

}  // namespace quillon
