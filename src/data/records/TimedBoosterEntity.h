#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "events/kinds/BoosterTypes.h"

namespace quillon {

/// The boosters that work for a time. Time that is given before the player may use a booster is kept for later.
/// All times are in milliseconds, moments since 1970.
struct TimedBoosterEntity {
  /// A stretch of the clock in which a booster ran, before somebody set it.
  struct LeftStretch {
    std::int64_t BeganMs = 0, EndMs = 0, GivenMs = 0;

    using Members =
        Fields<Field<&LeftStretch::BeganMs, "b">, Field<&LeftStretch::EndMs, "e">, Field<&LeftStretch::GivenMs, "g">>;
  };

  struct TimedBoosterData {
    bool Active = false;
    std::int64_t StartTimeStampMs = 0;  ///< moves on while it runs
    std::int64_t EndTimeStampMs = 0;
    TimedBoosterType Type{};
    std::int64_t WaitingTimeMs = 0;  ///< given too early
    std::int64_t BeganMs = 0;
    std::int64_t GivenMs = 0;                ///< since then
    std::vector<LeftStretch> LeftStretches;  ///< the last ones; they go on if the clock is back there

    using Members = Fields<Field<&TimedBoosterData::Active, "tba">, Field<&TimedBoosterData::StartTimeStampMs, "sms">,
                           Field<&TimedBoosterData::EndTimeStampMs, "ems">, Field<&TimedBoosterData::Type, "pbt">,
                           Field<&TimedBoosterData::WaitingTimeMs, "wt">, Field<&TimedBoosterData::BeganMs, "bg">,
                           Field<&TimedBoosterData::GivenMs, "gv">, Field<&TimedBoosterData::LeftStretches, "ls">>;

    /// Stops it.
    void Reset();
    /// Starts it, or lets it run longer.
    void AddTime(std::int64_t now, std::int64_t milliseconds);
    /// Lets it run out, or go on with a clock that was set. True if that is to be saved.
    bool FollowClock(std::int64_t now);
    /// Somebody has set the clock ahead by so much, and no time has passed.
    void SkipAhead(std::int64_t now, std::int64_t milliseconds);
    /// It stands still while the clock goes on by so much, or is set back.
    void Delay(std::int64_t milliseconds);

   private:
    std::int64_t Rest() const;
    void Leave();
    /// Leaves the old stretch.
    void GoOnFrom(std::int64_t now, std::int64_t rest);
    bool TakeBack(std::int64_t now);
  };

  std::vector<TimedBoosterData> TimedBoosterList;

  using Members = Fields<Field<&TimedBoosterEntity::TimedBoosterList, "tbl">>;

  /// A row for each type, saved at once.
  static std::shared_ptr<TimedBoosterEntity> FirstRun();
  /// Adds rows that are missing.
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
  /// Notes the present for all that run; true if any does.
  bool UpdateStartTimeStamps();
  void ResetBoosters();
};

}  // namespace quillon
