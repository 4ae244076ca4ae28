/*
 * Keeps the last frame's pixels at a cut and lays them, ever fainter, over the new items.
 */
#include "engine/draw/SoftCut.h"

#include <algorithm>
#include <utility>

namespace quillon {

void SoftCut::Draw(const PixelTarget& target, double seconds, std::vector<DrawItem>& items) {
  constexpr double length = 0.13;
  if (std::exchange(isDue_, false)) KeepPicture(target);
  if (!shown_) return;
  age_ += seconds;
  if (age_ >= length) return shown_.reset();
  // Halfway, after 0.065 s, the old picture is down to a quarter: 0.5 squared.
  const double left = 1 - age_ / length;
  items.push_back({.Picture = *shown_, .Tint = White.WithAlpha(float(left * left))});  // the new soon prevails
}

void SoftCut::KeepPicture(const PixelTarget& target) {
  // Screen starts a new SoftCut for another target, so the size still fits.
  if (before_.Width() == 0)
    before_ = Bitmap(target.Width, target.Height);  // once: fresh memory costs more than copying
  for (int y = 0; y < target.Height; y++) std::copy_n(target.Row(y), target.Width, before_.Row(y));
  shown_ = before_.View();
  age_ = 0;
}

}  // namespace quillon
