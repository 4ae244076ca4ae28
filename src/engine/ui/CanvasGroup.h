#pragma once
#include "engine/draw/Drawable.h"
#include "engine/draw/pixels/Retouch.h"

namespace quillon {

/// Fades everything below its object as one, and can take it out of the finger's reach.
class CanvasGroup : public DrawFrame, public HasColor {
 public:
  float Alpha = 1;
  bool ReceivesTaps = true;
  using Members = Fields<Field<&CanvasGroup::Alpha>, Field<&CanvasGroup::ReceivesTaps>>;

  void Apply(DrawScope& scope) const override;

  /// Only the opacity counts.
  Color GetColor() const override { return White.WithAlpha(Alpha); }
  void SetColor(Color color) override { Alpha = color.a; }
};

/// Shows what is below its object only within its rectangle, while it is switched on.
class Mask : public DrawFrame {
 public:
  void Apply(DrawScope& scope) const override;
};

/// Shows the pictures of its object, and of all below, in other colours while it is switched on: greyed out, darker
/// under the finger.
class ColorShift : public DrawFrame {
 public:
  float HueDegrees = 0;
  float Saturation = 1;  ///< 0 is grey
  float Value = 1;       ///< 0 is black
  using Members = Fields<Field<&ColorShift::HueDegrees>, Field<&ColorShift::Saturation>, Field<&ColorShift::Value>>;

  void Apply(DrawScope& scope) const override;

 private:
  mutable Recoloring shown_;
};

}  // namespace quillon
