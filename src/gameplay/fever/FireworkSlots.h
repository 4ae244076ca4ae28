#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Random.h"

namespace quillon {

/// The slots of the tray above which fireworks wait. A triple that clears there fires them: the first is worth one
/// point, the second two, and so on.
class FireworkSlots {
 public:
  /// For a level. One that is tried again keeps its slots; another draws one of these lists.
  void Choose(std::int32_t level, const std::vector<std::vector<std::int32_t>>& lists, Random& random);
  const std::vector<std::int32_t>& All() const { return slots_; }

  /// The places in the list of those that a triple fires, whose first tile lies in that slot.
  std::vector<std::size_t> FiredBy(std::int32_t firstIndex) const;

 private:
  std::vector<std::int32_t> slots_;
  std::int32_t level_ = 0;
};

}  // namespace quillon
