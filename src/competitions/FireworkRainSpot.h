#pragma once
#include <cstdint>

#include "engine/scene/Component.h"

namespace quillon {

struct FireworkRainAssetHolder;

/// The firework above a slot of the tray. It can't be seen yet.
class FireworkRainSpot : public Component {
 public:
  struct Setup {
    std::int32_t Count = 0;  ///< what it is worth
    Vec3 Position;
    float Scale = 1;
    bool IsLast = false;  ///< above the last slot
  };
  virtual void Initialize(const Setup& /*setup*/, const FireworkRainAssetHolder& /*assets*/) {}
  virtual void SpawnFirework() {}
  virtual void ClearSpawnedFireworks() {}
  virtual void SetAlpha(bool /*hide*/) {}
};

}  // namespace quillon
