#include "config/vesk/features/Experiment.h"

#include <algorithm>
#include <numeric>

#include "config/vesk/features/Utilities.h"
#include "engine/core/Text.h"

namespace quillon {

bool FeatureResult::IsOn() const {
  if (Value.Kind() == JsonKind::List || Value.Kind() == JsonKind::Object) return true;
  const std::string text = Utilities::TextOf(Value);
  return !text.empty() && text != "0" && !EqualIgnoringCase(text, "false");
}

std::vector<BucketRange> BucketRange::Of(std::size_t variations, double coverage, std::vector<double> weights) {
  constexpr double least = 0.99, most = 1.0099999904632568;
  const double sum = std::accumulate(weights.begin(), weights.end(), 0.0);
  if (weights.size() != variations || sum < least || sum > most) {
    weights.assign(variations, 1.0 / double(variations));
  }
  std::vector<BucketRange> ranges;
  double start = 0;
  for (const double weight : weights) {
    ranges.push_back({start, start + std::clamp(coverage, 0.0, 1.0) * weight});
    start += weight;
  }
  return ranges;
}

std::int32_t BucketRange::Choose(double number, const std::vector<BucketRange>& ranges) {
  auto found = std::ranges::find_if(
      ranges, [&](const BucketRange& range) { return range.Start <= number && number < range.End; });
  return found == ranges.end() ? -1 : std::int32_t(found - ranges.begin());
}

}  // namespace quillon
