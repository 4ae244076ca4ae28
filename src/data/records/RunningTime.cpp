/*
 * Runs down a stretch of time that survives changes of the device's clock: FollowClock shifts its
 * end along with the clock and remembers ends that were left behind, and TakeBack resumes one when
 * the clock returns there.
 */
#include "data/records/RunningTime.h"

#include <algorithm>
#include <cstdlib>

namespace quillon {

void RunningTime::AddTime(std::int64_t now, std::int64_t milliseconds) {
  if (!Active || EndTimeStampMs < now) StartTimeStampMs = EndTimeStampMs = now;
  Active = true;
  EndTimeStampMs += milliseconds;
  UnspentMs += milliseconds;
  for (LeftStretch& left : LeftStretches) left.EndMs += milliseconds;
}

bool ClockStep::IsNewClock() const {
  constexpr std::int64_t leastSet = 5'000;
  return WasOff || std::abs(Moved - Passed) > leastSet;
}

bool RunningTime::FollowClock(const ClockStep& step) {
  constexpr std::size_t mostStretches = 8;
  const bool wasActive = Active;
  if (Active) {
    const std::int64_t before = step.Now - step.Moved, rest = std::max<std::int64_t>(EndTimeStampMs - before, 0);
    if (step.IsNewClock() && rest > 0) LeftStretches.push_back({before, EndTimeStampMs});
    if (LeftStretches.size() > mostStretches) LeftStretches.erase(LeftStretches.begin());
    if (!step.WasOff) UnspentMs -= std::min(step.Passed, rest);
    // If the clock jumps an hour while one minute passes, the end moves by 59 minutes, so just one
    // minute is lost.
    EndTimeStampMs += step.Moved - step.Passed;
  }
  if (step.IsNewClock()) TakeBack(step.Now);
  Active = Active && step.Now <= EndTimeStampMs;
  if (Active) StartTimeStampMs = step.Now;
  return Active != wasActive || (Active && step.IsNewClock());
}

/// The clock may be back where it was, and what seemed a night was none. What ran down while the device was on stays
/// so.
void RunningTime::TakeBack(std::int64_t now) {
  for (const LeftStretch& left : LeftStretches) {
    // UnspentMs caps what a remembered stretch gives back, so time that ran down while the device
    // was on cannot be won again.
    const std::int64_t end = std::min(left.EndMs, now + UnspentMs);
    if (now < left.LeftMs || end <= (Active ? EndTimeStampMs : now)) continue;
    Active = true;
    EndTimeStampMs = end;
  }
}

}  // namespace quillon
