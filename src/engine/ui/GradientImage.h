#pragma once
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"

namespace quillon {

/// A rectangle that goes from one colour at its top to another at its foot.
class GradientImage : public Drawable {
 public:
  Color Upper, Lower;
  using Members = Fields<Drawable::Members, Field<&GradientImage::Upper>, Field<&GradientImage::Lower>>;

  GradientImage() { TakesTaps = true; }

  void Draw(Brush& brush) override;

 private:
  /// Makes the picture of the colours as they are now.
  void Paint();

  Color paintedUpper_, paintedLower_;
  Bitmap pixels_;
  Sprite picture_;
};

}  // namespace quillon
