#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "events/kinds/BoosterTypes.h"
#include "events/kinds/ResultType.h"

namespace quillon {

struct HeldTileItem;
struct LevelCreateData;

/// How a level ended, and all that the player is offered to play on with.
struct LevelResult {
  ResultType Type = ResultType::None;
  std::shared_ptr<LevelCreateData> LevelData;
  std::int32_t Price = 0;
  std::int32_t PlayOn1CountLevel = 0;
  std::map<GameplayBoosterType, std::int32_t> BoosterUseCounts;
  float Progression = 0;
  std::int32_t CollectedTileCountAfterMatch = 0;
  bool IsDailyChallenge = false;
  std::string DailyChallengeParam;
  std::string FeatureCurrency;

  // No popup reads these.
  bool SpentLifeToEnter = false;
  std::vector<PreBoosterType> ActivePreBoosters;
  std::int64_t TimeRemaining = 0;
  std::int64_t TimeSpent = 0;
  std::int32_t CurrentFeverScore = 0;
  std::vector<std::shared_ptr<HeldTileItem>> HeldTiles;  ///< in the tray
  std::int32_t CurrentFireworkScore = 0;
};

}  // namespace quillon
