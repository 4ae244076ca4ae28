/*
 * Finds a booster's description by its type, with one linear search that the three public
 * overloads share.
 */
#include "data/assets/BoosterController.h"

#include <algorithm>

namespace quillon {

// The member pointer says which field holds the type, so one template fits all three lists.
template <class Data, class Type>
static std::shared_ptr<Data> Find(const std::vector<Asset<Data>>& boosters, Type Data::* type, Type wanted) {
  // Empty entries are passed over before they are dereferenced. If a type occurs twice, the first
  // entry wins.
  auto found = std::ranges::find_if(boosters, [&](const Asset<Data>& one) { return one && (*one).*type == wanted; });
  return found == boosters.end() ? nullptr : found->Shared();
}

std::shared_ptr<GameplayBoosterData> BoosterController::GetBoosterData(GameplayBoosterType type) const {
  return Find(GameplayBoosterDataList, &GameplayBoosterData::GameplayBoosterType, type);
}
std::shared_ptr<PreGameBoosterData> BoosterController::GetBoosterData(PreBoosterType type) const {
  return Find(PreGameBoosterDataList, &PreGameBoosterData::PreBoosterType, type);
}
std::shared_ptr<TimedBoosterData> BoosterController::GetBoosterData(TimedBoosterType type) const {
  return Find(TimedBoosterDataList, &TimedBoosterData::TimedBoosterType, type);
}

}  // namespace quillon
