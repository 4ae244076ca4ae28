#pragma once
#include <cstdint>
#include <numeric>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Math.h"
#include "engine/core/Random.h"

namespace quillon {

/// Draws from the game's shared random source, and a little arithmetic. The game calls few of them.
class UtilsMath {
 public:
  /// Throws an invalid_argument when there are no numbers.
  static float GetMedian(std::span<const float> sourceNumbers);
  /// Cuts what is less than a cent: 0.29 gives 28, since it is a little less than that in the computer's eyes.
  static std::int32_t UsdToCent(double usd);
  /// Reads "RRGGBB"; parts go from 0 to 255. False and black for a shorter text; throws a FormatError for other
  /// letters.
  static bool ConvertHexToRGB(std::string_view hex, int& r, int& g, int& b);
  /// The same with parts from 0 to 1.
  static bool ConvertHexToRGBFloat(std::string_view hex, float& r, float& g, float& b);
  /// On the way from `p0` to `p2`, drawn aside by `p1`.
  static Vec3 LerpQuadraticBezier(float t, Vec3 p0, Vec3 p1, Vec3 p2);

  static bool NextBool() { return Random::Shared().Int(0, 2) == 0; }
  /// An index, as likely as its weight is heavy. Throws a logic_error when nothing has any weight.
  static int NextWeightedInd(std::span<const std::int32_t> weights);
  static int NextWeightedInd(std::span<const float> weights);
  /// True in so many of a hundred cases.
  static bool GetChance(std::int32_t percentage) { return Random::Shared().Int(0, 100) < percentage; }
  static bool GetChance(float probability) { return Random::Shared().Float() < probability; }
  /// A number from x to y.
  static float Range(Vec2 pairMinMax) { return Random::Shared().Float(pairMinMax.x, pairMinMax.y); }

  static Vec2 NextPointOnLine(Vec2 point1, Vec2 point2) { return Lerp(point1, point2, Random::Shared().Float()); }
  static Vec3 NextPointOnLine(Vec3 point1, Vec3 point2) { return Lerp(point1, point2, Random::Shared().Float()); }
  static Vec2 NextPointOnRect(const Rect& rect);
  static Vec2 NextPointOnRectBorder(const Rect& rect);
  /// A vector of length 1.
  static Vec2 NextDirection();

  template <class T>
  static T Next(T item1, T item2) {
    return NextBool() ? std::move(item1) : std::move(item2);
  }
  template <class T>
  static T Next(T item1, T item2, T item3) {
    const int draw = Random::Shared().Int(0, 3);
    return draw == 0 ? std::move(item1) : draw == 1 ? std::move(item2) : std::move(item3);
  }
  template <class Enum>
  static Enum NextEnum() {
    const std::vector<Enum> values = EnumValues<Enum>();
    return NextItem(values);
  }
  /// Any item of a list or an array; throws an out_of_range if it is empty.
  template <class List>
  static auto& NextItem(List& list) {
    return list.at(std::size_t(Random::Shared().Int(0, std::int32_t(list.size()))));
  }

  /// Every order is equally likely.
  template <class List>
  static void Shuffle(List& list) {
    for (std::int32_t i = 1; i < std::int32_t(list.size()); i++) {
      std::swap(list[std::size_t(i)], list[std::size_t(Random::Shared().Int(0, i + 1))]);
    }
  }
  /// So many different items in any order; throws an out_of_range if there are fewer.
  template <class T>
  static std::vector<T> Take(const std::vector<T>& list, int count) {
    std::vector<std::size_t> left(list.size());
    std::iota(left.begin(), left.end(), 0);
    std::vector<T> taken;
    while (int(taken.size()) < count) {
      const auto draw = Random::Shared().Int(0, std::int32_t(left.size()));
      taken.push_back(list[left.at(std::size_t(draw))]);
      left.erase(left.begin() + draw);
    }
    return taken;
  }
};

}  // namespace quillon
