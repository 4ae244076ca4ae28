#pragma once
#include <cstdint>

#include "engine/scene/Assets.h"
#include "features/FeverData.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Carries rewards and steps from a level back home. Nothing flies yet.
class RewardMechanicController : public MorvelSubscriber {
 public:
  Asset<quillon::LadderOfFameData> LadderOfFameData;
  Asset<quillon::FeverData> FeverData;
  Asset<quillon::FeverData> FeverBalloonData;
  using Members =
      Fields<Field<&RewardMechanicController::LadderOfFameData>, Field<&RewardMechanicController::FeverData>,
             Field<&RewardMechanicController::FeverBalloonData>>;

  /// Coins that are granted, but still on their way to the counter.
  std::int32_t CoinDisplayMargin = 0;
  // Where the player stood on the ladder before the last loss.
  std::int32_t SavedLadderStep = 0;
  std::int32_t SavedLadderStreak = 0;
};

}  // namespace quillon
