/*
 * Passes opacity, reach, clipping and colours down through the drawing scope.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/draw/View.h"
#include "engine/scene/Object.h"

namespace quillon {

void CanvasGroup::Apply(DrawScope& scope) const {
  scope.Alpha *= Alpha;
  scope.ReceivesTaps &= ReceivesTaps;
}

void Mask::Apply(DrawScope& scope) const {
  Affine toPixels = View::ToPixels() * Place().World();
  scope.Clip = scope.Clip.Intersection(PixelRect::Nearest(toPixels.BoundsOf(Place().LocalRect())));
}

void ColorShift::Apply(DrawScope& scope) const {
  // Kept in a member because the scope holds only a pointer to it, beyond this call.
  shown_ = {HueDegrees, Saturation, Value};
  scope.Colors = &shown_;
}

}  // namespace quillon
