#include "engine/draw/Screen.h"

#include <malloc.h>

#include "engine/draw/Art.h"

namespace quillon {

std::span<const PixelRect> Screen::Draw(const PixelTarget& target, double seconds) {
  if (target != target_) SetTarget(target);
  pictures_.BeginFrame();
  items_.clear();
  list_.Gather();
  list_.Draw(pictures_, items_);
  Tidy();
  cut_.Draw(target, seconds, items_);
  return compositor_.Draw(items_);
}

void Screen::SetTarget(const PixelTarget& target) {
  constexpr std::size_t screensOfCopies = 10, leastBytes = 24 << 20;
  compositor_.SetTarget(target_ = target);
  cut_ = {};
  pictures_.SetMostBytes(std::max(leastBytes, screensOfCopies * 4 * std::size_t(target.Width * target.Height)));
}

/// Most pictures are shown from their copies, so the atlas is only needed while those are made. Copies that are gone
/// leave holes in the heap.
void Screen::Tidy() {
  constexpr int framesBetween = 120;
  if (++framesSinceTidying_ < framesBetween || pictures_.IsBusy()) return;
  framesSinceTidying_ = 0;
  Art::KeepOnly(items_);
  // Some holes are welcome: the next popup opens faster in memory that the process has already.
  constexpr std::size_t mostHoles = 14 << 20;
  if (mallinfo2().fordblks > mostHoles) malloc_trim(0);
}

}  // namespace quillon
