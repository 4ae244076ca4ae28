#pragma once
#include "engine/draw/Drawable.h"

namespace quillon {

/// Shows what is below its object beyond the edges of the masks around it: a bubble that a row of a list opens.
///
///     { "name": "Tooltip", "Canvas": { "Layer": "Popup", "Order": 10, "OverridesSorting": true }, "Unmasked": {} }
class Unmasked : public DrawFrame {
 public:
  void Apply(DrawScope& scope) const override { scope.Clip = Everywhere; }
};

}  // namespace quillon
