/*
 * Plays a way through points and stretches such ways.
 */
#include "framework/tweens/TweenPath.h"

#include "engine/scene/Object.h"

namespace quillon {

Tween TweenPath::Play() const { return Tweens::Path(Owner(), Waypoints, Duration); }

void PathScaler::ScalePath(Vec3 scale, TweenPath& path) {
  const Vec3 origin = path.Place().Position();
  for (Vec3& point : path.Waypoints) {
    // With the object at 2 and a scale of 2, a point at 5 goes to 8.
    const Vec3 way = point - origin;
    point = origin + Vec3(way.x * scale.x, way.y * scale.y, way.z * scale.z);
  }
}

}  // namespace quillon
