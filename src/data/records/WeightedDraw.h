#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>
#include <vector>

#include "engine/core/Random.h"

namespace quillon {

/// One of the items, as likely as it is heavy; none from an empty list. The first one can win without any weight.
template <class T>
const T* DrawByWeight(const std::vector<T>& items, std::int32_t T::* weight) {
  std::int64_t total = 0, sum = 0;
  for (const T& item : items) total += item.*weight;
  constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max();
  const std::int32_t draw = Random::Shared().Int(0, std::int32_t(std::min(total, most)));
  for (const T& item : items) {
    if ((sum += item.*weight) >= draw) return &item;
  }
  return nullptr;
}

}  // namespace quillon
