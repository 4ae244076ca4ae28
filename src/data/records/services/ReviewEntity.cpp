#include "data/records/services/ReviewEntity.h"

#include "app/GameController.h"
#include "data/records/UserEntity.h"
#include "framework/core/LogManager.h"

namespace quillon {

void ReviewEntity::IncreaseReviewRequestCount() {
  constexpr std::int32_t mostRequests = 4;
  const GameController& game = PlayedGame();
  if (!game.UserEntity || ReviewRequestCount >= mostRequests) return;
  LastReviewLevel = game.UserEntity->Level;
  ReviewRequestCount++;
  LogManager::Log("OpenRateUsPopup called sucessfully review request count: ", ReviewRequestCount,
                  " last level: ", LastReviewLevel);
  SaveManager::SaveAnalyticsEntity();
}

}  // namespace quillon
