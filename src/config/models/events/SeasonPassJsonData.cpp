/*
 * Turns a season's point total into a phase and back by walking `Phases` in stored order and
 * adding up their costs. The walks count on phases sorted by `PhaseID`.
 */
#include "config/models/events/SeasonPassJsonData.h"

#include <algorithm>
#include <limits>

namespace quillon {

static constexpr std::int32_t BeyondAllPhases = std::numeric_limits<std::int32_t>::max();

std::int32_t SeasonPassJsonData::FindPhaseFromPoints(std::int32_t totalPoints) const {
  // A first phase that costs 0 would otherwise count as complete here.
  if (totalPoints == 0) return 1;
  std::int32_t phase = 1;
  std::int64_t sum = 0;
  for (const SeasonPassPhaseData& one : Phases) {
    sum += one.TotalPoint;
    // With phases of 10 and 20 points, 9 gives phase 1, 10 gives 2 and 30 gives 3.
    if (totalPoints >= sum) phase = one.PhaseID + 1;
  }
  return phase;
}

std::int32_t SeasonPassJsonData::FindPhasePoints(std::int32_t totalPoints) const {
  for (const SeasonPassPhaseData& one : Phases) {
    // With the same costs, 15 points leave 5 inside phase 2, and 35 leave 5 beyond the last.
    if (totalPoints < one.TotalPoint) break;
    totalPoints -= one.TotalPoint;
  }
  return totalPoints;
}

std::int32_t SeasonPassJsonData::FindPointsFromPhase(std::int32_t phase) const {
  std::int64_t sum = 0;
  for (const SeasonPassPhaseData& one : Phases) {
    if (one.PhaseID >= phase) break;
    sum += one.TotalPoint;
  }
  // The sum is 64 bits wide and capped here, so large phases can't wrap to a negative total.
  return std::int32_t(std::min<std::int64_t>(sum, std::numeric_limits<std::int32_t>::max()));
}

std::int32_t SeasonPassJsonData::FindTotalSeasonPoints() const { return FindPointsFromPhase(BeyondAllPhases); }

std::int32_t SeasonPassJsonData::FindTotalBankPoints(std::int32_t totalPoints) const {
  return std::max(totalPoints - FindTotalSeasonPoints(), 0);
}

const SeasonPassPhaseData* SeasonPassJsonData::GetPhaseData(std::int32_t phase) const {
  const auto found = std::ranges::find(Phases, phase, &SeasonPassPhaseData::PhaseID);
  // Points into `Phases`, so it holds only until that vector changes.
  return found == Phases.end() ? nullptr : &*found;
}

std::vector<RewardOfferData> SeasonPassJsonData::GetAllRegularRewards() const {
  std::vector<RewardOfferData> rewards;
  for (const SeasonPassPhaseData& one : Phases) rewards.push_back(one.Reward);
  return rewards;
}

std::vector<RewardOfferData> SeasonPassJsonData::GetAllPaidRewards() const {
  std::vector<RewardOfferData> rewards;
  for (const SeasonPassPhaseData& one : Phases) rewards.push_back(one.PaidReward);
  return rewards;
}

}  // namespace quillon
