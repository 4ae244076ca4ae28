/*
 * Picks a tray slot at random, by weight, among the entries that aren't excluded.
 */
#include "config/models/events/VeskFeverConfig.h"

#include <algorithm>

#include "engine/core/Random.h"

namespace quillon {

std::int32_t VeskFeverConfig::GetBubbleSlot(std::int32_t tileIndex, const std::vector<std::int32_t>& excludedIndexes,
                                            bool plusOne) const {
  constexpr std::int32_t lastSlot = 3, slotBehind = 0, slotOfNobody = 1;
  // Tile 3 gets slot 0 without `plusOne`, and goes on to the draw with it.
  if (tileIndex > lastSlot || (tileIndex == lastSlot && !plusOne)) return slotBehind;

  std::vector<const FeverSlotProbability*> candidates;
  float total = 0;
  for (std::int32_t i = std::max(tileIndex, 0); i + 1 < std::int32_t(FeverSlotProbabilityList.size()); i++) {
    // Exclusions go by position in the list, while the result is the entry's `SlotIndex`.
    if (std::ranges::find(excludedIndexes, i) != excludedIndexes.end()) continue;
    candidates.push_back(&FeverSlotProbabilityList[std::size_t(i)]);
    total += candidates.back()->Probability;
  }
  const float draw = Random::Shared().Float(0, total);
  float sum = 0;  // added up like the total, so that the last one is reached
  for (const FeverSlotProbability* candidate : candidates) {
    // With weights 1 and 3 and a draw of 2.5, 1 falls short and 4 reaches it, so the second wins.
    if ((sum += candidate->Probability) >= draw) return candidate->SlotIndex;
  }
  // Reached when no candidate is left, as when all are excluded.
  return slotOfNobody;
}

}  // namespace quillon
