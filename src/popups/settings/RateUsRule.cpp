/*
 * Picks who asks for a rating, if anyone, from the player's level, the first three configured
 * levels and the record of earlier questions, which PlayerReviews looks up.
 */
#include "popups/settings/RateUsRule.h"

#include "data/records/services/AnalyticsEntity.h"
#include "services/SDKController.h"

namespace quillon {

ReviewEntity* PlayerReviews() {
  const SDKController* services = SDKController::Instance();
  return services && services->AnalyticsEntity ? &services->AnalyticsEntity->ReviewEntity : nullptr;
}

RateUs DecideRateUs(std::int32_t level, const std::vector<std::int32_t>& rateUsLevels, const ReviewEntity& review) {
  if (rateUsLevels.size() < 3 || review.ReviewRequestCount > 2) return RateUs::Never;
  const std::int32_t first = rateUsLevels[0], second = rateUsLevels[1], third = rateUsLevels[2];
  const std::int32_t last = review.LastReviewLevel;
  if (first <= level && level < second && last <= 0) {
    if (review.RateUsPopupShownCount > 0) return RateUs::Never;
    return review.RateUsPopupShownCount == 0 ? RateUs::InGame : RateUs::InStore;  // no count is below 0
  }
  if (second <= level && level < third && last < second) return RateUs::InStore;
  if (level < third) return RateUs::Never;
  // With 40 as the third level, a last review at 25 lets the store ask from level 40 on. After a
  // review at 45 it asks again from 45 + 40 = 85.
  return last < third || level >= last + third ? RateUs::InStore : RateUs::Never;
}

}  // namespace quillon
