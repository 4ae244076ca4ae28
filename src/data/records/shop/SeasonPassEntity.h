#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "data/records/Limits.h"

namespace quillon {

enum class SeasonTrack : bool;
struct ActiveSeason;
struct RewardOfferData;
struct SeasonPassJsonData;

/// Whether points count that haven't flown to the season's icon yet.
enum class WaitingPoints : bool { LeftOut, Counted };

/// How far the player has come in one round of a season: points, claims, the gold pass, and when the round runs.
///
/// A point is shown three times, so it waits in three counters: to be added to `Point`, to fly to the icon as a token,
/// and to be replayed in the popup. Where an operation takes the season's phases, none means those of the
/// configuration.
struct SeasonPassItemEntity {
  std::int32_t ID = 0;
  bool IsFinished = false;  ///< its time is over, but rewards still wait
  bool Removed = false;     ///< it is done with
  std::int32_t Point = 0;
  std::int32_t Phase = 0;  ///< with the waiting points
  std::int32_t WaitingPoint = 0;
  std::int32_t WaitingPopupPoint = 0;
  std::int32_t WaitingTokenPoint = 0;
  std::vector<std::int32_t> ClaimedRegularPhases;
  std::vector<std::int32_t> ClaimedPaidPhases;
  bool IsPaid = false;  ///< the gold pass
  bool IsOpenedBefore = false;
  bool IsPaidAnimationWaiting = false;  ///< the popup has yet to open the locks
  bool ShowEligible = false;            ///< only announced
  std::int64_t StartSeconds = 0;        ///< since 1970, like the next two
  std::int64_t EndSeconds = 0;
  std::int64_t LastSeasonStartTime = 0;  ///< the start, when it was last made the active season
  /// When the gold pass was paid. Rounds with the same moment share one pass, and what it has given.
  std::int64_t PaidSeconds = 0;
  bool WasPaidInPast = false;        ///< and the player hasn't come back yet to a round that he had met
  std::int64_t NextPaidSeconds = 0;  ///< of a second pass, which waits for the next round; 0 if there is none

  using Self = SeasonPassItemEntity;
  using Members =
      Fields<Field<&Self::ID>, Field<&Self::IsFinished>, Field<&Self::Removed>, CountField<&Self::Point>,
             CountField<&Self::Phase>, CountField<&Self::WaitingPoint>, CountField<&Self::WaitingPopupPoint>,
             CountField<&Self::WaitingTokenPoint>, Field<&Self::ClaimedRegularPhases>, Field<&Self::ClaimedPaidPhases>,
             Field<&Self::IsPaid>, Field<&Self::IsOpenedBefore>, Field<&Self::IsPaidAnimationWaiting>,
             Field<&Self::ShowEligible>, MomentField<&Self::StartSeconds>, MomentField<&Self::EndSeconds>,
             MomentField<&Self::LastSeasonStartTime>, MomentField<&Self::PaidSeconds>, Field<&Self::WasPaidInPast>,
             MomentField<&Self::NextPaidSeconds>>;

  // Points.
  /// Saves.
  void AddWaitingPoint(std::int32_t count);
  std::int32_t EarnedPoints() const { return Point + WaitingPoint; }
  /// Those that the popup has shown.
  std::int32_t ReplayedPoints() const {
    return EarnedPoints() > WaitingPopupPoint ? EarnedPoints() - WaitingPopupPoint : 0;
  }

  // Rewards of completed phases. Those of the free phase count once the first phase is complete.
  std::vector<RewardOfferData> GetUnclaimedRewards(const SeasonPassJsonData* json, WaitingPoints waiting) const;
  /// Allocates nothing.
  std::int32_t CountUnclaimedRewards(const SeasonPassJsonData* json, WaitingPoints waiting) const;
  /// Of one track, each with its phase.
  std::vector<std::pair<RewardOfferData, std::int32_t>> GetUnclaimedRewardsFinish(const SeasonPassJsonData* json,
                                                                                  SeasonTrack track) const;
  std::vector<std::int32_t> GetUnclaimedRewardsFinishPhases(const SeasonPassJsonData* json, SeasonTrack track) const;

  // Claims.
  /// Only notes it; false if it was claimed before.
  bool PerformClaim(std::int32_t phaseID, SeasonTrack track);
  bool IsPhaseItemClaimed(std::int32_t phaseID, SeasonTrack track) const;
  std::vector<std::int32_t> GetClaimedPhases(std::int32_t phase) const;
  std::vector<std::int32_t> GetClaimedPaidRewardsOfPhase(std::int32_t phase) const;
  /// Grants all that is left, and saves all records but this one. True if unlimited lives were among it.
  bool ProcessFinish();
  void SendClaimFirebaseEvent(const ActiveSeason& activeSeason) const;

  /// The gold pass is bought. Saves.
  void ArrangePayStatus(bool isPaid);
  /// Who has paid with a wrong clock has his gold pass in the right round too, but each of its rewards only once.
  void SharePassOf(const SeasonPassItemEntity& other);

  // Its time.
  /// Finds the round that runs or comes next, and says whether the player has anything to do in it. A round that has
  /// begun keeps its own time, wherever the schedule is moved, and what was earned in one never slips into the next.
  bool SetAndCheckIfInterval();
  bool IsInsideInterval() const;
  /// No round runs, and nothing is left of the last one.
  bool IsIdle() const;
  /// Ends the round and drops all saved seasons; false, with nothing done, while rewards wait. A gold pass that has
  /// given nothing yet goes on to the next round, and so does one that was paid while the clock was behind, or
  /// while it was ahead and this round had its own.
  bool ResetSeason();

  /// Points or claims, or both. What the gold pass has given may belong to another round.
  bool HasProgress() const;

 private:
  void FollowClock(std::int64_t scheduledStart);
  bool WasClockBehind() const;
};

/// The seasons that the player has met.
struct SeasonPassEntity {
  /// The active season goes on using its own after the list has dropped it.
  std::vector<std::shared_ptr<SeasonPassItemEntity>> Seasons;
  /// The last rounds that were left, whether over or not. Those in which something was won come back if the clock does.
  std::vector<SeasonPassItemEntity> LeftRounds;
  /// When the last rounds began that the player has met, the latest met last. If a later one was met before an earlier
  /// one, the clock was wrong.
  std::vector<std::int64_t> MetStarts;
  using Members = Fields<Field<&SeasonPassEntity::Seasons>, Field<&SeasonPassEntity::LeftRounds>,
                         Field<&SeasonPassEntity::MetStarts>>;

  static std::shared_ptr<SeasonPassEntity> FirstRun();

  /// The one that is there already, or a new one, to which an unused gold pass goes on. It doesn't save.
  std::shared_ptr<SeasonPassItemEntity> AddSeason(const SeasonPassJsonData& seasonPassJsonData, bool showEligible);
  std::shared_ptr<SeasonPassItemEntity> GetSeason(std::int32_t id) const;
  /// True if he comes back to it.
  bool MeetRound(std::int64_t start);
  void LeaveRound(SeasonPassItemEntity round);
  /// Notes in a round what its pass has given in those that were left.
  void ShareClaimsOfPass(SeasonPassItemEntity& round) const;
  /// Empties the list, and returns it.
  std::vector<std::shared_ptr<SeasonPassItemEntity>> LeaveAll();
  /// The round that runs now, if it was left, or only one with that start.
  std::optional<SeasonPassItemEntity> TakeBackRound(std::int32_t id, std::optional<std::int64_t> start = {});
  /// The one with the highest number; none if all are removed.
  std::shared_ptr<SeasonPassItemEntity> GetLastNonRemovedSeasonEntity() const;
};

}  // namespace quillon
