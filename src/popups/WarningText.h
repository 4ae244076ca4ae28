#pragma once
#include "engine/scene/Component.h"

namespace quillon {

/// A message that floats up and fades. It can't be seen yet.
class WarningText : public Component {
 public:
  /// Tells that there is no network, or, if there is, that something isn't ready.
  void ThrowInternetWarning(Vec3 /*position*/) {}
};

}  // namespace quillon
