#include "framework/widgets/ImageScroller.h"

#include <cmath>

#include "engine/core/Time.h"

namespace quillon {

void ImageScroller::OnStep() {
  if (timeElapsed_ <= Delay) {
    timeElapsed_ += Time::Delta();
    return;
  }
  // The picture repeats itself, so whole ones can be left out: small numbers stay exact.
  Rect& part = Image->Part;
  part.x += Speed.x * Time::Delta();
  part.y += Speed.y * Time::Delta();
  part.x -= std::floor(part.x);
  part.y -= std::floor(part.y);
}

}  // namespace quillon
