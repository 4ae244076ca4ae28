/*
 * Picks the tray slots for a level and finds which of them a cleared triple covers.
 */
#include "gameplay/fever/FireworkSlots.h"

namespace quillon {

void FireworkSlots::Choose(std::int32_t level, const std::vector<std::vector<std::int32_t>>& lists, Random& random) {
  // Slots are kept only when there are at least three; a shorter list is drawn anew even for the
  // same level.
  if (level == level_ && slots_.size() > 2) return;
  if (lists.empty()) {
    slots_ = {2, 5, 6};
    return;
  }
  level_ = level;
  slots_ = lists[std::size_t(random.Int(0, std::int32_t(lists.size())))];
}

std::vector<std::size_t> FireworkSlots::FiredBy(std::int32_t firstIndex) const {
  std::vector<std::size_t> fired;
  for (std::size_t i = 0; i < slots_.size(); i++) {
    // A triple covers three slots from firstIndex on. With slots 2, 5 and 6, a firstIndex of 4
    // covers 4 to 6 and gives the places 1 and 2.
    if (slots_[i] >= firstIndex && slots_[i] < firstIndex + 3) fired.push_back(i);
  }
  return fired;
}

}  // namespace quillon
