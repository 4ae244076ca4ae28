#include "competitions/CompetitionsComponents.h"

#include "competitions/firework/FireworkComponents.h"
#include "competitions/leaderboard/LeaderboardComponents.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterCompetitionsComponents() {
  RegisterFireworkComponents();
  RegisterLeaderboardComponents();
}

}  // namespace quillon
