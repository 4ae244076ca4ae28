#pragma once
#include <cstdint>

#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Component.h"
#include "engine/scene/References.h"

namespace quillon {

/// A person's head and shoulders, happy and as the player has dressed them: in the gallery, where no task was
/// ever done, they are as they came. Its rectangle is as large as their `ProfilePicture`.
class Portrait : public Component {
 public:
  Ref<SkeletonView> Person;
  using Members = Fields<Field<&Portrait::Person>>;

  void Show(std::int32_t level);
};

}  // namespace quillon
