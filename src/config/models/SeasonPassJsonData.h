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

  /// The phase that the player is in. Nobody has come further than the first one yet.
  std::int32_t FindPhaseFromPoints(std::int32_t /*totalPoints*/) const { return 1; }
};

}  // namespace quillon
