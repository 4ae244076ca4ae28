#pragma once
#include <cstdint>
#include <string_view>

#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Component.h"
#include "engine/scene/References.h"

namespace quillon {

/// A person's head and shoulders, as the player has dressed them: in the gallery, where no task was ever done, they are
/// as they came. Its rectangle is as large as their `ProfilePicture`.
class Portrait : public Component {
 public:
  Ref<SkeletonView> Person;
  using Members = Fields<Field<&Portrait::Person>>;

  /// Who is finished is happy; see `MetaData::GetPosture` for the others.
  void Show(std::int32_t level, std::string_view posture = "Happy");
};

}  // namespace quillon
