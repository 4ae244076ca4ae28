/*
 * Does small sums and random draws without keeping state of its own. The colour readers build on
 * each other: the float one scales what the whole-number one parsed, and a FormatError passes
 * through both. The draws take their numbers from Random::Shared(), directly or through Range, so
 * they share one sequence with its other users.
 */
#include "framework/utils/UtilsMath.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <numbers>
#include <stdexcept>

#include "engine/core/Text.h"
#include "framework/encoding/UtilsEncoding.h"

namespace quillon {

float UtilsMath::GetMedian(std::span<const float> sourceNumbers) {
  if (sourceNumbers.empty()) throw std::invalid_argument("Median of empty array not defined.");
  // The span is read-only, so a copy is sorted. {4, 1, 3, 2} becomes 1, 2, 3, 4 with middle 2,
  // which gives (3 + 2) * 0.5 = 2.5.
  std::vector<float> sorted(sourceNumbers.begin(), sourceNumbers.end());
  std::ranges::sort(sorted);
  const std::size_t middle = sorted.size() / 2;
  return sorted.size() % 2 ? sorted[middle] : (sorted[middle] + sorted[middle - 1]) * 0.5f;
}

std::int32_t UtilsMath::UsdToCent(double usd) {
  using Cents = std::numeric_limits<std::int32_t>;
  // The clamp has to come before the cast, since casting a double outside the range of int32 is
  // undefined.
  return std::int32_t(std::clamp<double>(usd * 100, Cents::min(), Cents::max()));
}

static int ReadHexPair(std::string_view pair) {
  while (pair.starts_with(' ')) pair.remove_prefix(1);
  while (pair.ends_with(' ')) pair.remove_suffix(1);
  unsigned value;
  const char* end = pair.data() + pair.size();
  const auto [stop, error] = std::from_chars(pair.data(), end, value, 16);
  // The second test refuses a pair that was read only in part, such as "1G". Two blanks are
  // trimmed to nothing and fail the first.
  if (error != std::errc() || stop != end) throw FormatError(JoinText("\"", pair, "\" is no part of a colour"));
  return int(value);
}

bool UtilsMath::ConvertHexToRGB(std::string_view hex, int& r, int& g, int& b) {
  r = g = b = 0;
  // Characters after the sixth are ignored, while a leading "#" ends in a FormatError.
  if (hex.size() < 6) return false;
  r = ReadHexPair(hex.substr(0, 2));
  g = ReadHexPair(hex.substr(2, 2));
  b = ReadHexPair(hex.substr(4, 2));
  return true;
}

bool UtilsMath::ConvertHexToRGBFloat(std::string_view hex, float& r, float& g, float& b) {
  int red, green, blue;
  const bool isColor = ConvertHexToRGB(hex, red, green, blue);
  r = float(red) / 255;
  g = float(green) / 255;
  b = float(blue) / 255;
  return isColor;
}

Vec3 UtilsMath::LerpQuadraticBezier(float t, Vec3 p0, Vec3 p1, Vec3 p2) {
  const float u = 1 - t;
  return p0 * (u * u) + p1 * (2 * u * t) + p2 * (t * t);
}

static int ThrowNothingToDraw() { throw std::logic_error("Logic error!"); }

int UtilsMath::NextWeightedInd(std::span<const std::int32_t> weights) {
  constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max();
  // Summed in 64 bits, as the weights together may exceed an int32. With {1, 0, 3} the sum is 4:
  // draw 0 gives index 0, draws 1 to 3 give index 2, and the strict ">" below passes over the
  // weight of 0.
  const std::int64_t sum = std::accumulate(weights.begin(), weights.end(), std::int64_t(0));
  const std::int32_t draw = Random::Shared().Int(0, std::int32_t(std::clamp<std::int64_t>(sum, 0, most)));
  std::int64_t passed = 0;
  for (std::size_t i = 0; i < weights.size(); i++) {
    passed += weights[i];
    if (passed > draw) return int(i);
  }
  return ThrowNothingToDraw();
}

int UtilsMath::NextWeightedInd(std::span<const float> weights) {
  const float draw = Random::Shared().Float(0, std::accumulate(weights.begin(), weights.end(), 0.0f));
  float passed = 0;
  for (std::size_t i = 0; i < weights.size(); i++) {
    passed += weights[i];
    if (passed >= draw) return int(i);
  }
  return ThrowNothingToDraw();
}

Vec2 UtilsMath::NextPointOnRect(const Rect& rect) {
  const float x = Range({rect.x, rect.x + rect.width});
  return {x, Range({rect.y, rect.y + rect.height})};
}

Vec2 UtilsMath::NextPointOnRectBorder(const Rect& rect) {
  // One draw along the whole outline makes longer edges likelier in proportion. On a 4 by 2
  // rectangle, 5 passes the upper edge (4) and lands 1 up the right one.
  float way = Range({0, 2 * (rect.width + rect.height)});
  if (way < rect.width) return {rect.x + way, rect.y + rect.height};
  way -= rect.width;
  if (way < rect.height) return {rect.x + rect.width, rect.y + way};
  way -= rect.height;
  if (way < rect.width) return {rect.x + way, rect.y};
  way -= rect.width;
  return {rect.x, rect.y + way};
}

Vec2 UtilsMath::NextDirection() {
  const float angle = Range({0, 2 * std::numbers::pi_v<float>});
  return {std::cos(angle), std::sin(angle)};
}

}  // namespace quillon
