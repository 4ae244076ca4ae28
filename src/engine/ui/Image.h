#pragma once
#include "engine/draw/Art.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/tween/HasValue.h"
#include "engine/ui/arranging/LayoutSize.h"

namespace quillon {

/// A picture laid over a rectangle, or the plain colour of its tint when it has none. Pictures with borders are
/// stretched between them. It can fill up from one side, or like a clock; one with borders gets shorter then and keeps
/// its round ends.
///
///     "Image": { "Sprite": "counter/bar-gold", "Fill": "Left", "FillAmount": 0.3 }
class Image : public Drawable, public HasValue, public HasLayoutSize {
 public:
  SpriteRef Sprite;
  bool KeepsAspect = false;  ///< as large as fits into the rectangle without being stretched
  bool Covers = false;       ///< the same, but no part of the rectangle stays empty; what sticks out is cut off
  FillFrom Fill = FillFrom::Whole;
  float FillAmount = 1;  ///< 0 to 1
  Blend Blending = Blend::Over;
  using Members = Fields<Drawable::Members, Field<&Image::Sprite>, Field<&Image::KeepsAspect>, Field<&Image::Covers>,
                         Field<&Image::Fill>, Field<&Image::FillAmount>, Field<&Image::Blending>>;

  Image() { TakesTaps = true; }

  /// Makes the rectangle as large as the picture.
  void SetNativeSize();

  void Draw(Brush& brush) override;

  LayoutSize SizeAlong(Axis axis) const override;
  float GetValue() const override { return FillAmount; }
  void SetValue(float value) override { FillAmount = value; }

 private:
  /// The part of a rectangle that is filled.
  Rect Filled(Rect whole) const;
};

}  // namespace quillon
