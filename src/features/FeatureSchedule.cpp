/*
 * Works out, from a schedule and a moment in seconds, which window a feature is in and what the
 * level and the clock allow. It keeps nothing between calls: the caller passes in the record and
 * the clock. A start is found first, a window is built on it, and `TimeGate` judges the moment by
 * such a window.
 */
#include "features/FeatureSchedule.h"

#include <algorithm>
#include <limits>

#include "config/models/events/FeatureVeskConfig.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

/// Each listed day comes again after two weeks. The schedule's start is the first listed one.
static std::int64_t StartByCalendar(const FeatureVeskConfig& schedule, std::int64_t now) {
  constexpr std::int64_t day = UtilsDate::OneDayInSeconds;
  // The minimum prefers a running round to one still to come. The list mustn't be empty, which
  // `StartAt` sees to.
  std::int64_t start = std::numeric_limits<std::int64_t>::max();
  for (const Days active : schedule.ActiveDays) {
    const std::int64_t daysLater = std::int64_t(active) - std::int64_t(schedule.ActiveDays.front());
    const RecurringWindow rounds{schedule.StartSeconds + daysLater * day, schedule.DurationSeconds,
                                 14 * day - schedule.DurationSeconds};
    start = std::min(start, rounds.StartAt(double(now), RecurringWindow::End::Outside));
  }
  return start;
}

static std::int64_t StartAt(const FeatureVeskConfig& schedule, std::int64_t now) {
  if (now < schedule.StartSeconds) return schedule.StartSeconds;
  if (!schedule.ActiveDays.empty()) return StartByCalendar(schedule, now);
  if (schedule.DurationSeconds <= 0) return schedule.StartSeconds;
  const RecurringWindow rounds{schedule.StartSeconds, schedule.DurationSeconds, schedule.IntervalSeconds};
  return rounds.StartAt(double(now), RecurringWindow::End::Inside);
}

// A record without an end takes the schedule's present duration. Joining adds the competition's
// time: 1000 to 2000 with 500 more ends at 2500 while `Started`, and at 2000 again once finished.
TimeWindow WindowOf(const FeatureVeskConfig& schedule, const FeatureEntity& saved) {
  const std::int64_t start = saved.SavedStartSeconds;
  const std::int64_t end = saved.SavedEndSeconds != 0 ? saved.SavedEndSeconds : start + schedule.DurationSeconds;
  return {start, saved.SavedState == FeatureState::Started ? end + saved.CompetitionDurationSeconds : end};
}

TimeWindow WindowAt(const FeatureVeskConfig& schedule, std::int64_t now, const FeatureEntity* saved) {
  // A round that has begun keeps its window even if the schedule has moved.
  if (saved && saved->HasBegun() && WindowOf(schedule, *saved).Holds(double(now))) return WindowOf(schedule, *saved);
  const std::int64_t start = StartAt(schedule, now);
  return {start, start + schedule.DurationSeconds};
}

std::int64_t TeaserStart(const FeatureVeskConfig& schedule, std::int64_t start) {
  // 0 stands for no teaser, which is why `TimeGate` asks for at least 1.
  return schedule.TeaserGapSeconds >= 1 ? start - schedule.TeaserGapSeconds : 0;
}

FeatureState LevelGate(const FeatureVeskConfig& schedule, std::int32_t level) {
  if (level >= schedule.UnlockLevel) return FeatureState::Active;
  // With unlock level 20 and eligibility level 15, level 17 gets the teaser and 14 nothing. An
  // eligibility level below 1 means no teaser.
  const bool isAnnounced = schedule.EligibilityLevel >= 1 && level >= schedule.EligibilityLevel;
  return isAnnounced ? FeatureState::EligibleTeaser : FeatureState::NotEligible;
}

FeatureState TimeGate(const FeatureVeskConfig& schedule, TimeWindow window, std::int64_t savedStart, std::int64_t now) {
  if (now >= window.End) return FeatureState::Finished;
  if (now >= window.Start) return FeatureState::Active;
  const std::int64_t teaser = TeaserStart(schedule, window.Start);
  if (teaser >= 1 && now >= teaser) return FeatureState::TimeTeaser;
  // With the next window at 5000, a record from 1000 still belongs to the round before and gives
  // `Finished`; one from 5000 gives `NotTime`.
  return savedStart < window.Start ? FeatureState::Finished : FeatureState::NotTime;
}

}  // namespace quillon
