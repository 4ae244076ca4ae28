#pragma once
#include "engine/scene/References.h"
#include "engine/ui/RawImage.h"

namespace quillon {

/// Lets a picture run by for ever. No layout has one.
class ImageScroller : public Component {
 public:
  Ref<RawImage> Image;
  Vec2 Speed;       ///< widths and heights of the picture a second
  float Delay = 0;  ///< seconds before it starts
  using Members = Fields<Field<&ImageScroller::Image>, Field<&ImageScroller::Speed>, Field<&ImageScroller::Delay>>;

  void OnStep() override;

 private:
  float timeElapsed_ = 0;
};

}  // namespace quillon
