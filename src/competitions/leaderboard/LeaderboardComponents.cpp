#include "competitions/leaderboard/LeaderboardComponents.h"

#include "competitions/leaderboard/LeaderboardIconOuter.h"
#include "engine/scene/ComponentType.h"
#include "features/chests/RewardChest.h"

namespace quillon {

void RegisterLeaderboardComponents() {
  ComponentType::Register<LeaderboardIconOuter, LeaderboardClient, LeaderboardRank, LeaderBoardIconController>();
  ComponentType::Register<LeaderboardController, LeaderboardView, LeaderboardTabPageController,
                          LeaderboardItemController, WeeklyLeaderboardController, TopPlayerController,
                          TopLeaderboardItemController>();
}

}  // namespace quillon
