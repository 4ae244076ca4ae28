#pragma once
#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>
#include <vector>

#include "framework/utils/RecurringWindow.h"

// An event's record belongs to one round: the one that begins at its `CurrentStartDateMs`. It is `Active` once the
// player takes part. The last rounds that he left, by a clock that was set or because they were over, are in its
// `LeftRounds`, and come back with the clock. All events that go by this sleep.
namespace quillon {

/// When the round begins that runs for this player, or else comes next. A round in which he took part keeps its start
/// and its length, wherever a time zone or a schedule has moved the others since, and never comes twice.
template <class Record>
std::int64_t RoundAt(double now, const RecurringWindow& rounds, RecurringWindow::End end, const Record& record) {
  std::vector<std::int64_t> taken;
  if (record.Active) taken.push_back(record.CurrentStartDateMs);
  for (const Record& left : record.LeftRounds) taken.push_back(left.CurrentStartDateMs);
  for (const std::int64_t start : taken) {
    const double passed = now - double(start);
    if (passed >= 0 && (passed < double(rounds.Duration) ||
                        (end == RecurringWindow::End::Inside && passed == double(rounds.Duration))))
      return start;
  }
  const std::int64_t period = rounds.Duration + rounds.Pause;
  for (std::int64_t next = rounds.StartAt(now, end);; next += period) {
    const auto same = std::ranges::find_if(
        taken, [&](std::int64_t start) { return std::abs(start - next) < period - std::abs(start - next); });
    if (same == taken.end()) return next;
    if (now < double(*same)) return *same;
  }
}

/// Leaves the record's round. Answers whether the one that begins at `startMs` was left before, and is back; otherwise
/// the record is still to be emptied.
template <class Record>
bool ChangeRound(Record& record, std::int64_t startMs) {
  constexpr std::size_t most = 4;
  std::vector<Record> left = std::exchange(record.LeftRounds, {});
  if (record.Active) left.push_back(record);
  const auto back = std::ranges::find(left, startMs, &Record::CurrentStartDateMs);
  const bool isBack = back != left.end();
  if (isBack) {
    record = *back;
    left.erase(back);
  }
  if (left.size() > most) left.erase(left.begin());
  record.LeftRounds = std::move(left);
  record.CurrentStartDateMs = startMs;
  return isBack;
}

}  // namespace quillon
