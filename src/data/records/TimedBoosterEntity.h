#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/records/RunningTime.h"
#include "engine/core/Fields.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/FeatureID.h"

namespace quillon {

/// The boosters that work for a time, and what else runs down for the player alone. Time that is given before he may
/// use a booster is kept for later. All times are in milliseconds, moments since 1970.
struct TimedBoosterEntity {
  struct TimedBoosterData : RunningTime {
    TimedBoosterType Type{};
    std::int64_t WaitingTimeMs = 0;  ///< given too early

    using Members = Fields<Field<&TimedBoosterData::Active, "tba">, Field<&TimedBoosterData::StartTimeStampMs, "sms">,
                           Field<&TimedBoosterData::EndTimeStampMs, "ems">, Field<&TimedBoosterData::Type, "pbt">,
                           Field<&TimedBoosterData::WaitingTimeMs, "wt">, Field<&TimedBoosterData::UnspentMs, "gv">,
                           Field<&TimedBoosterData::LeftStretches, "ls">>;

    /// Stops it.
    void Reset();
  };

  /// What is left of a competition that the player has joined.
  struct CompetitionTime : RunningTime {
    FeatureID Feature{};
    std::int64_t StartSeconds = 0;  ///< as the record of its round tells it

    using Members = Fields<Field<&CompetitionTime::Feature, "f">, Field<&CompetitionTime::StartSeconds, "st">,
                           Field<&CompetitionTime::Active, "a">, Field<&CompetitionTime::StartTimeStampMs, "sms">,
                           Field<&CompetitionTime::EndTimeStampMs, "ems">, Field<&CompetitionTime::UnspentMs, "gv">,
                           Field<&CompetitionTime::LeftStretches, "ls">>;

    /// In seconds; below 0 once it is over.
    std::int64_t SecondsLeft() const { return Active ? (EndTimeStampMs - StartTimeStampMs) / 1000 : -1; }
  };

  std::vector<TimedBoosterData> TimedBoosterList;
  std::vector<CompetitionTime> Competitions;  ///< the last one of each feature
  ClockReading LastReading;                   ///< the times in both lists are told by this clock

  using Members =
      Fields<Field<&TimedBoosterEntity::TimedBoosterList, "tbl">, Field<&TimedBoosterEntity::LastReading, "lr">,
             Field<&TimedBoosterEntity::Competitions, "cmp">>;

  /// A row for each type, saved at once.
  static std::shared_ptr<TimedBoosterEntity> FirstRun();
  /// Adds rows that are missing, and what records of older versions lack.
  void CheckForNullTimedBoosterData();

  /// None for an unknown type.
  TimedBoosterData* GetTimedBoosterEntity(TimedBoosterType type);
  /// The unlimited form of a booster that is chosen before a level.
  TimedBoosterData* GetTimedBoosterEntity(PreBoosterType type) {
    return GetTimedBoosterEntity(TimedBoosterType(std::int32_t(type)));
  }

  /// Starts a booster, or lets it run longer.
  void AddTimeToBoosterEntity(TimedBoosterType type, std::int64_t milliseconds, const std::string& trigger,
                              bool save = true);
  /// Starts the time that was given too early.
  void AddWaitingTimeToBoosterEntity(TimedBoosterType type);
  /// The same for all that the player may use by now. Not every booster has a popup in which that time is claimed.
  void StartTimeOfUnlockedBoosters();
  /// None if that isn't the last one that began.
  const CompetitionTime* GetCompetition(FeatureID feature, std::int64_t startSeconds) const;
  void BeginCompetition(FeatureID feature, std::int64_t startSeconds, std::int64_t secondsLeft);
  /// Notes the present for all that run; true if any does.
  bool UpdateStartTimeStamps();
  /// Lets all run down for the time since the last look, whatever somebody has done to the clock. Boosters may stand
  /// still. True if that is to be saved.
  bool FollowClock(bool standStill = false);
  void ResetBoosters();  ///< for the debug panel
};

}  // namespace quillon
