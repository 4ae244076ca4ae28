/*
 * Gathers callbacks in two lists, one filled by any thread under a lock and one sorted by due
 * time, and runs both in `Deliver`.
 */
#include "engine/system/Answers.h"

#include <algorithm>
#include <string>
#include <utility>

#include "engine/core/Boundary.h"
#include "engine/core/Time.h"

namespace quillon {

void Answers::Add(Answer answer) {
  std::lock_guard guard(lock_);
  arrived_.push_back(std::move(answer));
}

void Answers::AddAfter(double seconds, Answer answer) {
  double due = Time::RealNow() + seconds;
  // The upper bound puts equal times behind each other in the order of adding.
  auto place = std::upper_bound(delayed_.begin(), delayed_.end(), due,
                                [](double time, const Delayed& other) { return time < other.Due; });
  delayed_.insert(place, {due, std::move(answer)});
}

std::size_t Answers::Deliver() {
  std::vector<Answer> answers;
  {
    std::lock_guard guard(lock_);
    // Swapped out, so that answers run without the lock and may call `Add` themselves.
    answers.swap(arrived_);
  }
  // The smallest of margins: three frames' length has passed after three frames, whatever the rounding.
  auto due = std::find_if(delayed_.begin(), delayed_.end(),
                          [](const Delayed& delayed) { return delayed.Due > Time::RealNow() + 1e-6; });
  // All are moved out before the first runs, since an answer may change `delayed_` through
  // `AddAfter`.
  for (auto delayed = delayed_.begin(); delayed != due; ++delayed) answers.push_back(std::move(delayed->Run));
  delayed_.erase(delayed_.begin(), due);

  for (Answer& answer : answers) {
    Boundary([] { return std::string("an answer from outside"); }, answer);
  }
  return answers.size();
}

}  // namespace quillon
