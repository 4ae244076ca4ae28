#pragma once
#include <vector>

#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tweens.h"

namespace quillon {

/// A way for its object through points of the world. No layout has one.
class TweenPath : public Component {
 public:
  std::vector<Vec3> Waypoints;
  float Duration = 1;
  using Members = Fields<Field<&TweenPath::Waypoints>, Field<&TweenPath::Duration>>;

  /// From where the object is, at an even speed.
  Tween Play() const;
};

/// Fits a way that was drawn for one size to another. Nothing in this game does.
class PathScaler {
 public:
  /// Stretches it around the place of its object. Stretching it again multiplies the two.
  static void ScalePath(Vec3 scale, TweenPath& path);
  /// Its points as they are now, to be put back later.
  static std::vector<Vec3> GetOriginal(const TweenPath& path) { return path.Waypoints; }
};

}  // namespace quillon
