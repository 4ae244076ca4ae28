#include "competitions/CompetitionsComponents.h"

#include "competitions/FireworkRainAssetHolder.h"
#include "competitions/leaderboard/LeaderboardComponents.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterCompetitionsComponents() {
  AddKinds<FeatureAssetHolder, FireworkRainAssetHolder>();
  RegisterLeaderboardComponents();
}

}  // namespace quillon
