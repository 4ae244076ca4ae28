#pragma once
#include "framework/core/MorvelSubscriber.h"
#include "home/DefaultPlace.h"

namespace quillon {

/// The character of the episode. It doesn't move yet.
class SkeletonCharacterController : public MorvelSubscriber {
 public:
  static DefaultPlace GetDefaults() { return {}; }
};

}  // namespace quillon
