#pragma once
#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "framework/utils/RecurringWindow.h"

// An event's record belongs to one round: the one from its `CurrentStartDateMs` to its `CurrentEndDateMs`. It is
// `Active` once the player takes part. The last rounds that he left, by a clock that was set or because they were over,
// are in its `LeftRounds`, and come back with the clock. All events that go by this sleep.
namespace quillon {

/// Whether a round is the other one, moved by a time zone or a little by its schedule: then most of both is the same.
constexpr bool AreOneRound(const TimeWindow& a, const TimeWindow& b) {
  const std::int64_t shared = std::min(a.End, b.End) - std::max(a.Start, b.Start);
  return 2 * shared > std::max(a.End - a.Start, b.End - b.Start);
}

/// The round that runs for this player, or else comes next. One in which he took part keeps its own start and end,
/// wherever a time zone or a schedule has moved the others since, and never comes twice.
template <class Record>
TimeWindow RoundAt(double now, const RecurringWindow& rounds, RecurringWindow::End end, const Record& record) {
  std::vector<TimeWindow> taken;
  if (record.Active) taken.push_back({record.CurrentStartDateMs, record.CurrentEndDateMs});
  for (const Record& left : record.LeftRounds) taken.push_back({left.CurrentStartDateMs, left.CurrentEndDateMs});
  for (const TimeWindow& round : taken) {
    if (round.Holds(now) || (end == RecurringWindow::End::Inside && now == double(round.End))) return round;
  }
  std::ranges::sort(taken, {}, &TimeWindow::Start);  // one may begin where the other ends
  for (std::int64_t start = rounds.StartAt(now, end);; start += rounds.Duration + rounds.Pause) {
    TimeWindow next{start, start + rounds.Duration};
    const auto same = std::ranges::find_if(taken, [&](const TimeWindow& round) { return AreOneRound(round, next); });
    if (same != taken.end() && now < double(same->Start)) return *same;
    if (same != taken.end()) continue;
    for (const TimeWindow& round : taken) {  // for him it begins when the one before is over
      if (round.Holds(double(next.Start)) && round.End < next.End) next.Start = round.End;
    }
    return next;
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
