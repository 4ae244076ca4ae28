#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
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
  std::int64_t PaidSeconds = 0;          ///< when its gold pass was paid, which tells this from others
  std::int64_t NextPaidSeconds = 0;      ///< of a second pass; only in older records
  std::string Phases;                    ///< as JSON, for the day when the configuration knows only another season

  using Self = SeasonPassItemEntity;
  using Members =
      Fields<Field<&Self::ID>, Field<&Self::IsFinished>, Field<&Self::Removed>, CountField<&Self::Point>,
             CountField<&Self::Phase>, CountField<&Self::WaitingPoint>, CountField<&Self::WaitingPopupPoint>,
             CountField<&Self::WaitingTokenPoint>, Field<&Self::ClaimedRegularPhases>, Field<&Self::ClaimedPaidPhases>,
             Field<&Self::IsPaid>, Field<&Self::IsOpenedBefore>, Field<&Self::IsPaidAnimationWaiting>,
             Field<&Self::ShowEligible>, MomentField<&Self::StartSeconds>, MomentField<&Self::EndSeconds>,
             MomentField<&Self::LastSeasonStartTime>, MomentField<&Self::PaidSeconds>,
             MomentField<&Self::NextPaidSeconds>, Field<&Self::Phases>>;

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
  /// Nothing in this game asks, nor for the next.
  std::vector<std::int32_t> GetClaimedPhases(std::int32_t phase) const;
  std::vector<std::int32_t> GetClaimedPaidRewardsOfPhase(std::int32_t phase) const;
  /// Grants all that is left, and saves all records but this one. True if unlimited lives were among it.
  bool ProcessFinish();
  bool GrantUnclaimedRewards(const SeasonPassJsonData& phases);
  void SendClaimFirebaseEvent(const ActiveSeason& activeSeason) const;

  /// The gold pass is bought, and its welcome gift given. Saves.
  void ArrangePayStatus(bool isPaid);
  /// Once for each pass, as soon as the phases of the season are known.
  void GiveWelcomeGift();

  // Its time.
  /// Finds the round that runs or comes next, and says whether the player has anything to do in it. A round that has
  /// begun keeps its own time, wherever the schedule is moved, and what was earned in one never slips into the next.
  bool SetAndCheckIfInterval();
  bool IsInsideInterval() const;
  /// No round runs, and nothing is left of the last one.
  bool IsIdle() const;
  /// Ends the round and drops all saved seasons; false, with nothing done, while rewards wait.
  bool ResetSeason();

  /// Points or claims, or both. What the gold pass has given may belong to another round.
  bool HasProgress() const;
  /// The same season before anything is won in it. If this one is the active season, so is the new one.
  Self Anew() const;
};

/// What was paid for once. It serves one round: the first in which the player wins something. If a clock was wrong it
/// serves several, but gives no reward twice.
struct GoldPass {
  std::int64_t PaidSeconds = 0;
  std::int32_t SeasonID = 0;  ///< whose phases are claimed; 0 before it has served, and in older records
  std::vector<std::int32_t> ClaimedPhases;
  std::vector<std::int64_t> UsedStarts;   ///< of the rounds that it has served, in order
  std::vector<std::int64_t> KnownStarts;  ///< of those that he had met or played when he paid
  using Members = Fields<MomentField<&GoldPass::PaidSeconds>, Field<&GoldPass::SeasonID>,
                         Field<&GoldPass::ClaimedPhases>, Field<&GoldPass::UsedStarts>, Field<&GoldPass::KnownStarts>>;

  /// Whether it is good for the round that begins then.
  bool Serves(std::int64_t start) const;
};

/// The seasons that the player has met.
struct SeasonPassEntity {
  /// The active season goes on using its own after the list has dropped it.
  std::vector<std::shared_ptr<SeasonPassItemEntity>> Seasons;
  /// The last rounds that were left, whether over or not. They come back if the clock does.
  std::vector<SeasonPassItemEntity> LeftRounds;
  std::vector<GoldPass> GoldPasses;
  std::vector<std::int64_t> MetStarts;  ///< when the last rounds began that the player has met, in that order
  bool IsThanksDue = false;             ///< a gold pass has come, and nobody has shown the player its welcome gift
  using Members = Fields<Field<&SeasonPassEntity::Seasons>, Field<&SeasonPassEntity::LeftRounds>,
                         Field<&SeasonPassEntity::GoldPasses>, Field<&SeasonPassEntity::MetStarts>,
                         Field<&SeasonPassEntity::IsThanksDue>>;

  static std::shared_ptr<SeasonPassEntity> FirstRun();

  /// The one that is there already, or a new one. It doesn't save.
  std::shared_ptr<SeasonPassItemEntity> AddSeason(const SeasonPassJsonData& seasonPassJsonData, bool showEligible);
  std::shared_ptr<SeasonPassItemEntity> GetSeason(std::int32_t id) const;
  /// Puts another one in its place if the clock or the schedule was moved, or is back where it was.
  void FollowClock(SeasonPassItemEntity& round);
  /// Notes that the player meets it, and gives it the gold pass that serves it.
  void EnterRound(SeasonPassItemEntity& round);
  /// One is paid. Returns the moment by which to know it.
  std::int64_t AddPass();
  /// True if the player is to be thanked for a gold pass. Whoever asks does it, and nobody does it again.
  bool TakeThanks();
  /// A season of another number begins. What was earned in the others is given, as nobody can claim it any more.
  void SettleOthers(std::int32_t id);
  /// Empties the list, and returns it.
  std::vector<std::shared_ptr<SeasonPassItemEntity>> LeaveAll();
  /// The one with the highest number; none if all are removed.
  std::shared_ptr<SeasonPassItemEntity> GetLastNonRemovedSeasonEntity() const;

 private:
  /// One that runs now, if it was left.
  std::optional<SeasonPassItemEntity> TakeBackRound(std::int32_t id);
  void ChangeRound(SeasonPassItemEntity& round, SeasonPassItemEntity next);
  /// Those of rounds that were left before they were claimed, and are over by now. Such a round takes the place of one
  /// in which nothing is won yet, else its rewards are given.
  void TakeBackRewards(SeasonPassItemEntity& round);
  /// Those of all rounds that are over at that moment.
  void GrantLeftRewards(std::int32_t id, const SeasonPassJsonData& phases, std::int64_t now);
  /// Brings such rounds up to date with what their passes have given since, and removes those of which nothing is left.
  /// Saves. Returns the first of which something is, or the end.
  std::vector<SeasonPassItemEntity>::iterator RemoveRoundsUpToRewards(std::int32_t id, const SeasonPassJsonData& phases,
                                                                      std::int64_t now);
  /// Both run now, as the schedule was changed while the clock was wrong: for the player they are one.
  void UniteRounds(SeasonPassItemEntity& round, SeasonPassItemEntity other);
  void LeaveRound(SeasonPassItemEntity round);

  /// None if none is good for it.
  GoldPass* PassFor(const SeasonPassItemEntity& round);
  /// Another season has other rewards, except for the welcome gift.
  void TurnPassTo(GoldPass& pass, std::int32_t season);
  /// It may have given more since, in another round.
  void TakeClaimsOfPass(SeasonPassItemEntity& round) const;
  /// What they have given so far.
  void NotePasses();
  void NotePass(const SeasonPassItemEntity& round);
};

}  // namespace quillon
