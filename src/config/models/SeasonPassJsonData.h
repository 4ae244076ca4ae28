#pragma once
#include <cstdint>
#include <vector>

#include "config/models/RewardOfferData.h"
#include "data/records/Limits.h"

namespace quillon {

/// One step of a season: what it takes, and what it gives everybody and those with the gold pass.
struct SeasonPassPhaseData {
  std::int32_t PhaseID = 0;     ///< from 1; 0 is the free phase above them
  std::int32_t TotalPoint = 0;  ///< for this phase alone
  RewardOfferData Reward;
  RewardOfferData PaidReward;
  bool IsBankPhase = false;

  using Members = Fields<Field<&SeasonPassPhaseData::PhaseID>, CountField<&SeasonPassPhaseData::TotalPoint>,
                         Field<&SeasonPassPhaseData::Reward>, Field<&SeasonPassPhaseData::PaidReward>,
                         Field<&SeasonPassPhaseData::IsBankPhase>>;
};

/// The steps of one season.
struct SeasonPassJsonData {
  std::int32_t ID = 0;
  std::vector<SeasonPassPhaseData> Phases;
  SeasonPassPhaseData FreePhase;

  using Members =
      Fields<Field<&SeasonPassJsonData::ID>, Field<&SeasonPassJsonData::Phases>, Field<&SeasonPassJsonData::FreePhase>>;

  /// The phase that the player is in, from 1; one more than there are when all are complete.
  std::int32_t FindPhaseFromPoints(std::int32_t totalPoints) const {
    std::int32_t phase = 1, sum = 0;
    for (const SeasonPassPhaseData& one : Phases) {
      sum += one.TotalPoint;
      if (totalPoints != 0 && totalPoints >= sum) phase = one.PhaseID + 1;
    }
    return phase;
  }
  /// The points that lie inside that phase.
  std::int32_t FindPhasePoints(std::int32_t totalPoints) const {
    for (const SeasonPassPhaseData& one : Phases) {
      if (totalPoints < one.TotalPoint) break;
      totalPoints -= one.TotalPoint;
    }
    return totalPoints;
  }
  /// None for the free phase, and for one that isn't there.
  const SeasonPassPhaseData* GetPhaseData(std::int32_t phase) const {
    for (const SeasonPassPhaseData& one : Phases) {
      if (one.PhaseID == phase) return &one;
    }
    return nullptr;
  }
};

}  // namespace quillon
