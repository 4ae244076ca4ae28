/*
 * Gathers the registration of the competitions' component types into one call: fireworks and
 * leaderboard through their own functions, the test types for user profiles directly.
 */
#include "competitions/CompetitionsComponents.h"

#include "competitions/firework/FireworkComponents.h"
#include "competitions/leaderboard/LeaderboardComponents.h"
#include "competitions/opponents/UserProfileTestInput.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterCompetitionsComponents() {
  RegisterFireworkComponents();
  RegisterLeaderboardComponents();
  ComponentType::Register<UserProfileTestInput, UserProfileTestItem, UserProfileTestPopup>();
}

}  // namespace quillon
