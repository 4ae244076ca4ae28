#pragma once
#include <cstdint>
#include <vector>

#include "config/models/rewards/RewardOfferData.h"
#include "data/records/Limits.h"

namespace quillon {

/// The two rows of a season's rewards: everybody's, and that of the gold pass.
enum class SeasonTrack : bool { Free, Paid };

/// One step of a season: what it takes, and what it gives everybody and those with the gold pass.
struct SeasonPassPhaseData {
  std::int32_t PhaseID = 0;     ///< from 1; 0 is the free phase above them
  std::int32_t TotalPoint = 0;  ///< for this phase alone
  RewardOfferData Reward;
  RewardOfferData PaidReward;
  bool IsBankPhase = false;  ///< home doesn't show progress inside it

  SeasonPassPhaseData() = default;
  /// A bank phase.
  SeasonPassPhaseData(std::int32_t phaseID, std::int32_t totalPoint)
      : PhaseID(phaseID), TotalPoint(totalPoint), IsBankPhase(true) {}

  const RewardOfferData& RewardOf(SeasonTrack track) const { return track == SeasonTrack::Paid ? PaidReward : Reward; }

  using Members = Fields<CountField<&SeasonPassPhaseData::PhaseID>, CountField<&SeasonPassPhaseData::TotalPoint>,
                         Field<&SeasonPassPhaseData::Reward>, Field<&SeasonPassPhaseData::PaidReward>,
                         Field<&SeasonPassPhaseData::IsBankPhase>>;
};

/// The steps of one season.
struct SeasonPassJsonData {
  std::int32_t ID = 0;  ///< the season's, which needn't be written twice
  std::vector<SeasonPassPhaseData> Phases;
  SeasonPassPhaseData FreePhase;

  using Members =
      Fields<Field<&SeasonPassJsonData::ID>, Field<&SeasonPassJsonData::Phases>, Field<&SeasonPassJsonData::FreePhase>>;

  /// The phase that the player is in, from 1; one more than there are when all are complete. The point that completes
  /// a phase already belongs to the next.
  std::int32_t FindPhaseFromPoints(std::int32_t totalPoints) const;
  /// The points that lie inside that phase.
  std::int32_t FindPhasePoints(std::int32_t totalPoints) const;
  /// What it takes to begin a phase.
  std::int32_t FindPointsFromPhase(std::int32_t phase) const;
  std::int32_t FindTotalSeasonPoints() const;
  /// Those beyond the last phase.
  std::int32_t FindTotalBankPoints(std::int32_t totalPoints) const;
  bool IsAllPhasesCompleted(std::int32_t totalPoints) const { return totalPoints >= FindTotalSeasonPoints(); }

  /// None for the free phase, and for one that isn't there.
  const SeasonPassPhaseData* GetPhaseData(std::int32_t phase) const;
  /// With the free one.
  std::int32_t GetNumberOfPhase() const { return std::int32_t(Phases.size()) + 1; }
  // Without those of the free phase.
  std::vector<RewardOfferData> GetAllRegularRewards() const;  ///< nothing in this game asks, nor for the next
  std::vector<RewardOfferData> GetAllPaidRewards() const;
};

}  // namespace quillon
