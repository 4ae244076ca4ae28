/*
 * Raises and at once saves the counters for the session summary, and reads the tester flag; both
 * allow for a missing analytics record.
 */
#include "services/analytics/Catalogue.h"

#include "data/persistence/SaveManager.h"
#include "data/records/services/AnalyticsEntity.h"

namespace quillon {

void Reporter::CountForSummary(std::int32_t AnalyticsEntity::* counter) const {
  if (!analytics_.Record()) return;
  ++(analytics_.Record()->*counter);
  SaveManager::SaveAnalyticsEntity();
}

std::int32_t Reporter::TesterFlag() const { return analytics_.Record() ? analytics_.Record()->IsTester : -1; }

}  // namespace quillon
