/*
 * Converts streak checkpoints between their design form and their saved form, with one template
 * for both directions.
 */
#include "features/streak/StreakData.h"

namespace quillon {

template <class To, class From>
static To CopyOfCheckpoint(const From& from) {
  const auto copy = [](const auto& items, auto& copies) {
    // Binds by position, so both kinds of reward must hold exactly a type and then an amount;
    // order and duplicates are kept.
    for (const auto& [type, amount] : items) copies.push_back({type, amount});
  };
  To to{.Step = from.Step, .ChestIndex = from.ChestIndex};
  copy(from.CurrencyRewards, to.CurrencyRewards);
  copy(from.GameplayBoosterRewards, to.GameplayBoosterRewards);
  copy(from.PreBoosterRewards, to.PreBoosterRewards);
  copy(from.TimedBoosterRewards, to.TimedBoosterRewards);
  return to;
}

StreakCheckpointEntity ToEntity(const StreakCheckpoint& checkpoint) {
  return CopyOfCheckpoint<StreakCheckpointEntity>(checkpoint);
}

StreakCheckpoint ToCheckpoint(const StreakCheckpointEntity& entity) {
  return CopyOfCheckpoint<StreakCheckpoint>(entity);
}

}  // namespace quillon
