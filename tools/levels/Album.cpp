#include "Album.h"

#include <algorithm>

namespace quillon {

void Album::Add(const Design& design) {
  AddLook(design);
  for (const Part& part : design.Parts) levels_.emplace(part.Shape, design.Level);
}

void Album::AddLook(const Design& design) { looks_.insert(MeasureDepth(LayOut(design, shapes_)).Look); }

bool Album::IsNear(int level, const std::string& shape) const {
  constexpr int farEnough = 70;
  const auto [first, last] = levels_.equal_range(shape);
  return std::any_of(first, last, [&](const auto& entry) { return std::abs(entry.second - level) < farEnough; });
}

}  // namespace quillon
