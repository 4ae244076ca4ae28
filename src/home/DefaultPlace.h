#pragma once
#include "engine/core/Math.h"

namespace quillon {

/// Where something of the home screen stands as long as nobody looks closer.
struct DefaultPlace {
  Vec3 Position;
  Vec3 Scale{1, 1, 1};
};

}  // namespace quillon
