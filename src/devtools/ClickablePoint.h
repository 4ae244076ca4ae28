#pragma once
#include "data/levels/GridData.h"
#include "engine/scene/Object.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// A point of the level editor's grid. It can't be tapped yet.
class ClickablePoint : public MorvelSubscriber {
 public:
  void Initialize(const GridData& /*cell*/, Vec3 position) { Place().SetLocalPosition(position); }
};

}  // namespace quillon
