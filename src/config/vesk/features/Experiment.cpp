/*
 * Holds the small decisions behind features and experiments: whether a value counts as on, which
 * variation an address asks for, and which one a number falls into. BucketRange::Of lays out the
 * ranges that Choose then searches.
 */
#include "config/vesk/features/Experiment.h"

#include <algorithm>
#include <charconv>
#include <numeric>

#include "config/vesk/features/Utilities.h"
#include "engine/core/ParseNumber.h"
#include "engine/core/Text.h"

namespace quillon {

bool FeatureResult::IsOn() const {
  // Lists and objects are on even when empty.
  if (Value.Kind() == JsonKind::List || Value.Kind() == JsonKind::Object) return true;
  const std::string text = Utilities::TextOf(Value);
  return !text.empty() && text != "0" && !EqualIgnoringCase(text, "false");
}

static std::string UrlDecode(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); i++) {
    const char* const digits = text.data() + i + 1;
    std::uint8_t byte = 0;
    // The length is checked first, so that two digits can be read. An incomplete or wrong code
    // stays as it is, while "a%20b+c" becomes "a b c".
    if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
      decoded += char(byte);
      i += 2;
    } else {
      decoded += text[i] == '+' ? ' ' : text[i];
    }
  }
  return decoded;
}

std::optional<std::int32_t> QueryOverride(std::string_view url, std::string_view experimentKey) {
  url = url.substr(0, url.find('#'));
  std::vector<std::string> values;
  for (std::size_t start = url.find('?'); start != url.npos; start = url.find('&', start)) {
    // Stepping over the separator also makes the next search find the following & and not the same
    // one again.
    const std::string_view rest = url.substr(++start), parameter = rest.substr(0, rest.find('&'));
    const std::size_t sign = parameter.find('=');
    if (sign != parameter.npos && UrlDecode(parameter.substr(0, sign)) == experimentKey) {
      values.push_back(UrlDecode(parameter.substr(sign + 1)));
    }
  }
  return values.size() == 1 ? ParseNumber<std::int32_t>(values[0]) : std::nullopt;
}

std::vector<BucketRange> BucketRange::Of(std::size_t variations, double coverage, std::vector<double> weights) {
  constexpr double least = 0.99, most = 1.0099999904632568;
  const double sum = std::accumulate(weights.begin(), weights.end(), 0.0);
  // Weights that don't fit the variations or don't add up to about 1 are replaced by equal shares.
  if (weights.size() != variations || sum < least || sum > most) {
    weights.assign(variations, 1.0 / double(variations));
  }
  std::vector<BucketRange> ranges;
  double start = 0;
  for (const double weight : weights) {
    // Weights of 0.5 and 0.5 with a coverage of 0.4 give 0 to 0.2 and 0.5 to 0.7; a user at 0.3
    // gets none. As the start moves by the full weight, more coverage only lengthens the ranges,
    // and nobody changes variation.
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
