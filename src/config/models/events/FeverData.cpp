/*
 * Draws a fever's token slot by lending its probabilities to a temporary `VeskFeverConfig`, which
 * does the draw.
 */
#include "config/models/events/FeverData.h"

#include "config/models/events/VeskFeverConfig.h"

namespace quillon {

std::int32_t FeverData::GetBubbleSlot(std::int32_t tileIndex, const std::vector<std::int32_t>& excludedIndexes,
                                      bool plusOne) const {
  // The remote form never draws its last entry.
  VeskFeverConfig slots{.FeverSlotProbabilityList = FeverSlotProbabilityList};
  // The blank entry takes the undrawn last place, so the real last slot joins in.
  if (plusOne) slots.FeverSlotProbabilityList.emplace_back();
  return slots.GetBubbleSlot(tileIndex, excludedIndexes, plusOne);
}

}  // namespace quillon
