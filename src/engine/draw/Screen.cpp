#include "engine/draw/Screen.h"

namespace quillon {

std::span<const PixelRect> Screen::Draw(const PixelTarget& target) {
  if (target != target_) compositor_.SetTarget(target_ = target);
  pictures_.BeginFrame();
  items_.clear();
  list_.Gather();
  list_.Draw(pictures_, items_);
  return compositor_.Draw(items_);
}

}  // namespace quillon
