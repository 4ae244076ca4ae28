#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/FeatureID.h"

namespace quillon {

/// The boosters that work for a time, and what else runs down for the player alone. Time that is given before he may
/// use a booster is kept for later. All times are in milliseconds, moments since 1970.
struct TimedBoosterEntity {
  /// Where the clock stood when somebody set it, or the device went off, and until when his time ran by that clock.
  struct LeftStretch {
    std::int64_t LeftMs = 0, EndMs = 0;

    using Members = Fields<Field<&LeftStretch::LeftMs, "b">, Field<&LeftStretch::EndMs, "e">>;
  };

  /// From one look at the clock to the next.
  struct ClockStep {
    std::int64_t Now = 0;
    std::int64_t Moved = 0;   ///< by so much the clock has gone on
    std::int64_t Passed = 0;  ///< by so much his time runs down
    bool WasOff = false;      ///< so the clock may be wrong

    /// Somebody has set it, or may have.
    bool IsNewClock() const;
  };

  struct RunningTime {
    bool Active = false;
    std::int64_t StartTimeStampMs = 0;  ///< moves on while it runs
    std::int64_t EndTimeStampMs = 0;
    std::int64_t UnspentMs = 0;              ///< of all that was given, without what ran down while the device was on
    std::vector<LeftStretch> LeftStretches;  ///< the last ones; they go on if the clock is back there

    /// Starts it, or lets it run longer.
    void AddTime(std::int64_t now, std::int64_t milliseconds);
    /// Lets it run down, or out. True if that is to be saved.
    bool FollowClock(const ClockStep& step);

   private:
    void TakeBack(std::int64_t now);
  };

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

  /// The device's clocks at one moment.
  struct ClockReading {
    std::string BootId;
    std::int64_t UtcMs = 0;
    std::int64_t UptimeMs = 0;

    using Members = Fields<Field<&ClockReading::BootId, "id">, Field<&ClockReading::UtcMs, "t">,
                           Field<&ClockReading::UptimeMs, "u">>;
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
