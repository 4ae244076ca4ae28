/*
 * Keeps the descriptions of three kinds of booster, a list for each, and finds one by its type;
 * the type of the argument picks the overload and with it the list.
 */
#pragma once
#include <memory>
#include <vector>

#include "data/assets/BoosterData.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Component.h"

namespace quillon {

/// Knows all boosters.
class BoosterController : public Component {
 public:
  // Not indexed by the value of the type: entries may stand in any order, and empty ones do no
  // harm.
  std::vector<Asset<GameplayBoosterData>> GameplayBoosterDataList;
  std::vector<Asset<PreGameBoosterData>> PreGameBoosterDataList;
  std::vector<Asset<TimedBoosterData>> TimedBoosterDataList;

  using Members =
      Fields<Field<&BoosterController::GameplayBoosterDataList>, Field<&BoosterController::PreGameBoosterDataList>,
             Field<&BoosterController::TimedBoosterDataList>>;

  // None for a booster that nobody has described.
  std::shared_ptr<GameplayBoosterData> GetBoosterData(GameplayBoosterType type) const;
  std::shared_ptr<PreGameBoosterData> GetBoosterData(PreBoosterType type) const;
  std::shared_ptr<TimedBoosterData> GetBoosterData(TimedBoosterType type) const;
};

}  // namespace quillon
