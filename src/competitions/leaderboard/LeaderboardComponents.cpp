/*
 * Enters the leaderboard component types in two calls, one for the client, the keeper, the icon
 * and what belongs to them, one for the popup with its tabs and rows. A new component that a
 * layout is to name has to be added here.
 */
#include "competitions/leaderboard/LeaderboardComponents.h"

#include "competitions/leaderboard/ProfileSender.h"
#include "engine/scene/ComponentType.h"
#include "features/chests/RewardChest.h"

namespace quillon {

void RegisterLeaderboardComponents() {
  ComponentType::Register<LeaderboardClient, LeaderboardKeeper, ProfileSender, LeaderboardIconOuter, LeaderboardRank,
                          LeaderBoardIconController>();
  ComponentType::Register<LeaderboardController, LeaderboardView, LeaderboardTabPageController,
                          LeaderboardItemController, WeeklyLeaderboardController, TopPlayerController,
                          TopLeaderboardItemController>();
}

}  // namespace quillon
