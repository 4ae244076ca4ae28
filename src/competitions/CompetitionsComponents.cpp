#include "competitions/CompetitionsComponents.h"

#include "competitions/FireworkRainAssetHolder.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "competitions/leaderboard/LeaderboardComponents.h"

namespace quillon {

void RegisterCompetitionsComponents() {
  AddKinds<FeatureAssetHolder, FireworkRainAssetHolder>();
  RegisterLeaderboardComponents();
}

}  // namespace quillon
