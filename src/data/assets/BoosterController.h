#pragma once
#include <memory>
#include <vector>

#include "data/assets/BoosterData.h"
#include "engine/scene/Assets.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Knows all boosters, and has the popups opened that wait until everything has flown to its counter.
class BoosterController : public MorvelSubscriber, public IEventReceiver<MetaEvents::CheckBoosterUnlocks> {
 public:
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

  /// One that the player's level has brought, and that nobody has shown him; none on most levels.
  std::shared_ptr<BoosterData> FindNewBooster() const;

  void OnEvent(MetaEvents::CheckBoosterUnlocks e) override;
};

}  // namespace quillon
