/*
 * Counts review requests up to four and notes the player's level at the latest; a fifth call
 * returns early, so level, count and save stay untouched.
 */
#include "data/records/services/ReviewEntity.h"

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "framework/core/LogManager.h"

namespace quillon {

void ReviewEntity::IncreaseReviewRequestCount() {
  constexpr std::int32_t mostRequests = 4;
  if (ReviewRequestCount >= mostRequests) return;
  LastReviewLevel = PlayedGame().UserEntity->Level;
  ReviewRequestCount++;
  LogManager::Log("OpenRateUsPopup called sucessfully review request count: ", ReviewRequestCount,
                  " last level: ", LastReviewLevel);
  SaveManager::SaveAnalyticsEntity();
}

}  // namespace quillon
