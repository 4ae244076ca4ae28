#pragma once
#include "engine/core/ClassState.h"

namespace quillon {

/// Unfinished: the counter of likes in the top bar.
class LikeUI {
 public:
  static inline ClassState<bool> IsAnimating;
};

}  // namespace quillon
