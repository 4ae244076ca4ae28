#include "data/assets/RewardProbability.h"

#include <functional>
#include <map>

#include "engine/core/Random.h"

namespace quillon {

std::int32_t GenericRewardProbability::PickValueByProbability() const {
  // The largest share first; of equal ones, the first in the list.
  std::multimap<float, std::int64_t, std::greater<>> values;
  for (const auto& [value, share] : GenericProbabilityList) values.emplace(share, value);
  const float draw = Random::Shared().Float();
  float sum = 0;
  std::int64_t picked = 0;
  for (const auto& [share, value] : values) {
    picked = value;
    if (draw <= (sum += share)) break;
  }
  return std::int32_t(picked);
}

}  // namespace quillon
