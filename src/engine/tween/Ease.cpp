/*
 * Turns a share of time into a share of the way. EaseAt splits an Ease into a family and a
 * direction, and computes all three directions from the family's In curve, mirrored where needed.
 * Curve::At does the same job from drawn samples.
 */
#include "engine/tween/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace quillon {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

// In the order of Ease, which has three entries for each family; EaseAt relies on that.
enum class Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce };

/// Falls on the floor and bounces three times, each time lower.
float Bounce(float t) {
  // Each piece is a parabola that meets the next at 1, the floor. The second has its middle at 1.5
  // units and 0.75, and half a unit further reaches 0.25 + 0.75 = 1.
  constexpr float steepness = 7.5625f, unit = 1 / 2.75f;
  if (t < unit) return steepness * t * t;
  if (t < 2 * unit) return steepness * (t - 1.5f * unit) * (t - 1.5f * unit) + 0.75f;
  if (t < 2.5f * unit) return steepness * (t - 2.25f * unit) * (t - 2.25f * unit) + 0.9375f;
  return steepness * (t - 2.625f * unit) * (t - 2.625f * unit) + 0.984375f;
}

/// The gentle beginning of each family; the other two directions mirror it.
float In(Family family, float t) {
  constexpr float overshoot = 1.70158f;  // a tenth of the way
  constexpr float period = 0.3f;
  switch (family) {
    case Family::Sine:
      return 1 - std::cos(t * pi / 2);
    case Family::Quad:
      return t * t;
    case Family::Cubic:
      return t * t * t;
    case Family::Quart:
      return t * t * t * t;
    case Family::Quint:
      return t * t * t * t * t;
    case Family::Expo:
      // Runs from (1 - 1) / 1023 to (1024 - 1) / 1023, so both ends are exact.
      return (std::exp2(10 * t) - 1) / 1023;
    case Family::Circ:
      return 1 - std::sqrt(1 - t * t);
    case Family::Back:
      return t * t * ((overshoot + 1) * t - overshoot);
    case Family::Elastic:
      // Gives 1 at the end, but about -0.0005 at t = 0; EaseAt returns its exact 0 before coming
      // here.
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
    case Family::Bounce:
      return 1 - Bounce(1 - t);
  }
  return t;
}

}  // namespace

float EaseAt(Ease ease, float share) {
  if (share <= 0) return 0;
  if (share >= 1) return 1;
  if (ease == Ease::Linear) return share;
  // OutQuad is 5, so place is 4: 4 / 3 gives Quad and 4 % 3 the second direction. Linear would
  // give -1 and is handled above.
  int place = int(ease) - int(Ease::InSine);
  Family family = Family(place / 3);
  switch (place % 3) {
    case 0:
      return In(family, share);
    case 1:
      return 1 - In(family, 1 - share);
    default:
      // Two half-sized curves: InOutQuad gives 0.125 at 0.25 and 0.875 at 0.75.
      return share < 0.5f ? In(family, 2 * share) / 2 : 1 - In(family, 2 - 2 * share) / 2;
  }
}

float Curve::At(float share) const {
  if (Samples.empty()) return share;
  float place = std::clamp(share, 0.f, 1.f) * float(Samples.size() - 1);
  // Five samples and a share of 0.6 give place 2.4: sample 2 plus 0.4 of the step to sample 3. At
  // the end both indices are the last one.
  std::size_t before = std::size_t(place), after = std::min(before + 1, Samples.size() - 1);
  return Samples[before] + (Samples[after] - Samples[before]) * (place - float(before));
}

}  // namespace quillon
