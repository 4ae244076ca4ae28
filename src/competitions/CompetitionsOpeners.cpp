/*
 * Opens the leaderboard popup with the caller's request, or returns null while the game controller
 * or its leaderboard account is missing.
 */
#include "app/GameController.h"
#include "competitions/LeaderboardController.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

LeaderboardController* CombinedPopupManager::OpenLeaderboardPopup(const LeaderboardRequest& request) {
  GameController* game = GameController::Instance();
  if (!game || !game->LeaderboardEntity) return nullptr;
  return ShowLayout<LeaderboardController>("LeaderboardPopup", {.DisableBackground = true, .Alpha = 0}, request);
}

}  // namespace quillon
