/*
 * Remembers levels by their look and by their shapes, and answers whether a new one would repeat
 * them. Levels of the own road are kept by number, so the searches can be limited to neighbours;
 * looks of other roads only count when they are exactly the same.
 */
#include "Album.h"

#include <algorithm>

namespace quillon {

void Album::Add(const Design& design) {
  AddLook(design);
  // A second design for the same level replaces the look here, while its shapes are added to the
  // earlier ones.
  lookOf_[design.Level] = MeasureDepth(LayOut(design, shapes_)).Look;
  for (const Part& part : design.Parts) levels_.emplace(part.Shape, design.Level);
}

void Album::AddLook(const Design& design) { looks_.insert(MeasureDepth(LayOut(design, shapes_)).Look); }

bool Album::HasLike(int level, const Depth& depth) const {
  // Both ends of the range are included.
  const auto first = lookOf_.lower_bound(level - NearLevels), last = lookOf_.upper_bound(level + NearLevels);
  return looks_.contains(depth.Look) || std::any_of(first, last, [&](const auto& near) {
           const bool isNext = std::abs(near.first - level) <= NextLevels;
           return AreAlike(near.second, depth.Look) || (isNext && HaveOneOutline(near.second, depth.Look));
         });
}

bool Album::HasFrameNear(int level) const {
  const auto first = lookOf_.lower_bound(level - 10), last = lookOf_.upper_bound(level + 10);
  return std::any_of(first, last, [](const auto& near) { return IsFrame(near.second); });
}

bool Album::IsNear(int level, const std::string& shape) const {
  constexpr int farEnough = 50;
  const auto [first, last] = levels_.equal_range(shape);
  // For level 100, the levels 51 to 149 are near.
  return std::any_of(first, last, [&](const auto& entry) { return std::abs(entry.second - level) < farEnough; });
}

}  // namespace quillon
