#pragma once
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/core/Fields.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

class Game;
struct UserEntity;

/// The player's calendar of daily challenges: which days were won, and which level a day has. Days are those of the
/// servers' clock.
struct DailyChallengeEntity {
  using Days = std::set<std::int32_t>;
  /// By month, like "3/2025".
  using DaysOfMonths = SerializableDictionary<std::string, Days>;

  /// How many first days have levels of their own.
  static constexpr std::int32_t FIXED_DAILY_CHALLENGE_DAY_COUNT = 7;

  SerializableDictionary<std::string, std::string> CompletedDailyChallengeDays;  ///< by month: "1-3,5,7-8"
  std::int64_t LastTryDailyChallengeDay = 0;                                     ///< in seconds since 1970

  // The day that the player has entered in this run.
  std::int64_t LastEnteredDailyChallengeDay = 0;  ///< in seconds since 1970
  bool CurrentDailyChallengeDay = false;          ///< it is today
  bool LastEnteredDailyChallengeDayCompletedBefore = false;

  using Members = Fields<Field<&DailyChallengeEntity::CompletedDailyChallengeDays, "cdc">,
                         Field<&DailyChallengeEntity::LastTryDailyChallengeDay, "ltd">>;

  // Days won.
  bool IsDailyChallengeDayCompleted(std::int32_t day, std::int32_t month, std::int32_t year);
  void CompletedDailyChallengeDay(std::int32_t day, std::int32_t month, std::int32_t year);
  const DaysOfMonths& GetCompletedDays();
  /// Writes the texts of all months anew from their days, which leaves out what was damaged in them. Nothing in this
  /// game calls it.
  void SaveDailyChallengeData();
  std::int32_t GetCompletedDaysCount(std::int32_t year, std::int32_t month);
  /// Reads and writes "1-3,5". What can't be read is left out.
  static Days ParseLevels(std::string_view text);
  static std::string ConvertDailyChallengeListToString(const Days& days);

  // The level of a day.
  struct LevelOfDay {
    std::int32_t Level = 0;  ///< from 1, through all bundles
    std::int32_t BundleIndex = 0;
    bool operator==(const LevelOfDay&) const = default;
  };
  enum class Day { Today, Previous };
  /// For a day in seconds since 1970; none when there are no levels.
  static std::optional<LevelOfDay> CanCalculateDailyChallengeData(std::int64_t dayToOpen, Day day);
  /// How many days ago the player began, as long as the levels of the first days are played.
  static std::optional<std::int32_t> CheckToGetFixedDailyChallengeLevel();

  // Notes of days played, which need the servers' time.
  /// In milliseconds since 1970; none if no server has told it.
  static std::optional<std::int64_t> GetRemoteTime();
  /// Today, if no time is given.
  void SetLastTryDailyChallengeDay(std::int64_t setTime = 0);
  void SetFirstPlayedDailyChallengeDay(UserEntity* user, std::int32_t daysAgo = 0);
  void SetLastPlayedDailyChallengeDay(UserEntity* user);
  struct TodaysChallenge {
    bool IsToday = false;
    bool CanGetRemoteTime = false;
    bool IsFirstWin = false;
  };
  TodaysChallenge IsCurrentDailyChallengeDay() const;

  // Chests of the calendar.
  struct ChestResult {
    bool IsGiven = false;
    bool ReturnMeta = false;  ///< the day was one for a chest, so the calendar is shown
  };
  /// Gives what the number of days won in this month is worth.
  ChestResult GiveReward(std::int32_t month, std::int32_t year);

  /// The day entered and the month's progress, for analytics.
  std::string GetDailyChallengeParams();

 private:
  void LoadDailyChallengeDaysList();

  std::optional<DaysOfMonths> completedDays_;
};

}  // namespace quillon
