#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"

namespace quillon {

/// A place from which the world can be looked at. The active camera with the highest priority is the one that counts;
/// when another takes over, the view glides there.
class Camera : public Component {
 public:
  float Size = 10;  ///< half of the height that it shows, in world units
  std::int32_t Priority = 10;
  float BlendSeconds = 0;  ///< how long the view takes to come here from another camera
  using Members = Fields<Field<&Camera::Size>, Field<&Camera::Priority>, Field<&Camera::BlendSeconds>>;

  /// The camera that counts; none while no scene has one.
  static Camera* Main();

  /// Moves the view; for the frame loop.
  static void UpdateView();
};

}  // namespace quillon
