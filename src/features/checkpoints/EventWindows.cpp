/*
 * Finds an event's window by division instead of stepping through them, and puts the time left
 * into words.
 */
#include "features/checkpoints/EventWindows.h"

#include "app/GameController.h"
#include "config/models/FeatureVeskConfig.h"
#include "framework/utils/UtilsDate.h"
#include "rewards/AnimationHelper.h"

namespace quillon {

std::int64_t EventWindows::IndexAt(double now, End end) const {
  const std::int64_t period = Duration + Interval;
  // Counted from the first window's end. With First 0, Duration 100 and Interval 50, now 250 gives
  // late 150 and whole 1: window 1 for Inside, 2 for Outside.
  const double late = now - double(First + Duration);
  if (period <= 0 || late < 0) return 0;
  const auto whole = std::int64_t(late) / period;
  return end == End::Inside && double(whole * period) == late ? whole : whole + 1;
}

std::int64_t SecondsLeft(std::int64_t startMs, std::int64_t durationSeconds) {
  const std::int64_t end = durationSeconds + startMs / 1000;
  return std::int64_t(double(end) - GameController::CurrentTime() / 1000);
}

std::string CountdownWords(std::int64_t seconds) {
  // Exactly one day still takes the colon form.
  return seconds > UtilsDate::OneDayInSeconds
             ? AnimationHelper::GetDisplayStringFromSeconds(seconds, AnimationHelper::Days::Shown)
             : UtilsDate::GetColonTimeText(double(seconds));
}

}  // namespace quillon
