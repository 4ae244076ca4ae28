/*
 * Notes calls in a list of at most 1000, where a new one pushes out the oldest, so CountOf counts
 * only those still held.
 */
#include "outside/StandIn.h"

#include <algorithm>

namespace quillon {

constexpr std::size_t MostCalls = 1000;

int StandIn::CountOf(std::string_view name) const {
  return int(std::count_if(calls_.begin(), calls_.end(), [&](const Call& call) { return call.Name == name; }));
}

void StandIn::Note(std::string name, JsonValue details) {
  calls_.push_back({std::move(name), std::move(details)});
  if (calls_.size() > MostCalls) calls_.pop_front();
}

}  // namespace quillon
