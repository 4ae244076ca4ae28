#include "engine/ui/CanvasGroup.h"

#include "engine/draw/View.h"
#include "engine/scene/Object.h"

namespace quillon {

void CanvasGroup::Apply(DrawScope& scope) const {
  scope.Alpha *= Alpha;
  scope.ReceivesTaps &= ReceivesTaps;
}

void Mask::Apply(DrawScope& scope) const {
  Rect seen = (View::ToPixels() * Place().World()).BoundsOf(Place().LocalRect());
  // Rectangles far outside would not fit into whole numbers.
  auto whole = [](float pixel) { return int(std::round(std::clamp(pixel, -32768.f, 32768.f))); };
  scope.Clip =
      scope.Clip.Intersection({whole(seen.x), whole(seen.y), whole(seen.x + seen.width), whole(seen.y + seen.height)});
}

void ColorShift::Apply(DrawScope& scope) const {
  shown_ = {HueDegrees, Saturation, Value};
  scope.Colors = &shown_;
}

}  // namespace quillon
