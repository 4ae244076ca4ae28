/*
 * Computes where rewards stand and how many icons an amount becomes. Layouts come from fixed
 * tables for rows and chest fans, and from arithmetic for the rows of three. Larger table layouts
 * are put together from a base pattern and an extra part, and counts or indexes outside the tables
 * get a fallback spot instead of reading past them.
 */
#include "rewards/flights/RewardSpots.h"

#include <algorithm>
#include <vector>

#include "data/assets/AnimationData.h"

namespace quillon {

using Patterns = std::vector<std::vector<Vec2>>;

static constexpr Vec2 Lowest{0, -1.5f};

Vec2 RewardSpots::GetPositionByTier(std::int32_t tierCount, std::int32_t index, bool levelWin,
                                    std::int32_t customPosition) {
  // The waiting list counts from 0 and the patterns from 1, hence the + 1.
  return levelWin ? Lowest : GetRegularAnimationPosition(tierCount, index + 1, customPosition);
}

Vec2 RewardSpots::GetRegularAnimationPosition(std::int32_t count, std::int32_t index, std::int32_t customPosition) {
  constexpr float side = 1.25f;
  // clang-format off
  static const Patterns patterns = {
      {Lowest},
      {{-side, -0.25f}, {side, -0.25f}},
      {{-side, -0.25f}, {side, -0.25f}, Lowest},
      {{0, 1}, {-side, -0.25f}, {side, -0.25f}, Lowest},
      {{-side, 2.25f}, {side, 2.25f}, {-side, -0.25f}, {side, -0.25f}, Lowest},
      {{-side, 2.25f}, {side, 2.25f}, {0, 1}, {-side, -0.25f}, {side, -0.25f}, Lowest},
      {{0, 3.5f}, {-side, 2.25f}, {side, 2.25f}, {0, 1}, {-side, -0.25f}, {side, -0.25f}, Lowest}};
  // Larger ones are the pattern of seven with more on top of it, all a little lower.
  static const Patterns tops = {
      {{0, 4.75f}},
      {{-side, 4.75f}, {side, 4.75f}},
      {{0, 6}, {-side, 4.75f}, {side, 4.75f}},
      {{0, 7.25f}, {0, 6}, {-side, 4.75f}, {side, 4.75f}}};
  // clang-format on
  auto isKnown = [](std::int32_t layout) { return layout >= 1 && layout <= 11; };
  // A custom position from 1 to 11 picks the layout in place of the count; the default 0 is
  // outside that range and leaves the count in charge.
  const std::int32_t layout = isKnown(customPosition) ? customPosition : count;
  if (!isKnown(layout) || layout == 1) return Lowest;

  const Vec2 shift{0, layout > 7 ? -1.f : 0.f};
  if (index < 1 || index > layout) return Vec2{side, -0.25f} + shift;
  const auto at = std::size_t(index - 1);
  if (layout <= 7) return patterns[std::size_t(layout - 1)][at];
  const std::vector<Vec2>& top = tops[std::size_t(layout - 8)];
  // For layout 9 the top has two spots: index 1 gives {-1.25, 4.75} lowered to 3.75, and index 3
  // passes on to the first spot of the pattern of seven, {0, 3.5} lowered to 2.5.
  return (at < top.size() ? top[at] : patterns.back()[at - top.size()]) + shift;
}

Vec2 RewardSpots::GetEpisodeChestRewardPositionByTier(std::int32_t count, std::int32_t index) {
  // clang-format off
  static const Patterns fans = {
      {{0, 2}},
      {{-1.25f, 2}, {1.25f, 2}},
      {{0, 2}, {-1.75f, 1.5f}, {1.75f, 1.5f}},
      {{-0.75f, 2}, {0.75f, 2}, {-2.3f, 1.5f}, {2.3f, 1.5f}},
      {{0, 2}, {-1.35f, 1.5f}, {1.35f, 1.5f}, {-2.7f, 1}, {2.7f, 1}},
      {{0, 2.5f}, {-1.35f, 2}, {1.35f, 2}, {-2.7f, 1.5f}, {2.7f, 1.5f}, {0, 0.9f}},
      {{0, 3}, {-1.35f, 2.5f}, {1.35f, 2.5f}, {-2.7f, 2}, {2.7f, 2}, {-0.8f, 1.15f}, {0.8f, 1.15f}},
      {{0, 4}, {-1.35f, 3.5f}, {1.35f, 3.5f}, {-2.7f, 3}, {2.7f, 3}, {0, 2.5f}, {-1.35f, 1.95f}, {1.35f, 1.95f}}};
  // Larger ones are the fan of eight with more below it.
  static const Patterns below = {
      {{0, 0.9f}},
      {{-1.35f, 0}, {1.35f, 0}},
      {{0, 0.9f}, {-1.35f, 0}, {1.35f, 0}}};
  // clang-format on
  if (count < 1 || count > 11) return {};
  const std::vector<Vec2>& fan = fans[std::size_t(std::min(count, 8) - 1)];
  // One too many goes to the fan's right end.
  if (index < 1 || index > count) return fan[std::size_t(std::min(count, 5) - 1)];
  // An index above 8 implies a count of at least 9, which keeps both lookups in range. Count 10
  // with index 9 gives {-1.35, 0}.
  return index <= 8 ? fan[std::size_t(index - 1)] : below[std::size_t(count - 9)][std::size_t(index - 9)];
}

Vec2 RewardSpots::GetClaimAllRewardPosition(std::int32_t count, std::int32_t index) {
  if (count < 1 || count > 12) return {0, 3};
  const std::int32_t rows = (count + 2) / 3, row = (index - 1) / 3, column = (index - 1) % 3;
  const std::int32_t inRow = std::clamp(count - 3 * row, 1, 3);
  const float apart = inRow == 2 ? 3.5f : 2;
  // Rows are 2 apart and centred on 0. With 5 rewards there are 2 rows, at heights 1 and -1; the
  // second holds two, 3.5 apart, so index 4 stands at {-1.75, -1} and index 5 at {1.75, -1}.
  return {(float(column) - float(inRow - 1) / 2) * apart, float(rows - 1 - 2 * row)};
}

Vec2 RewardSpots::GetDirectionalOffsetVector(Vec2 from, Vec2 to, float offset) {
  const float distance = (to - from).Length();
  // From {0, 0} to {0, 2} with an offset of 0.25 this gives {0, 2.25}. Points that nearly coincide
  // have no direction, and dividing by their distance would blow up.
  return distance > 0.00001f ? to + (to - from) / distance * offset : to;
}

std::int32_t RewardSpots::GetThresholdAnimatedCount(const AnimationData& animations, std::int32_t quantity) {
  const auto& counts = animations.AnimatedCurrencyCountByRewardThreshold;
  std::int32_t found = 0;
  for (const auto& [threshold, count] : counts) {
    // Takes the first threshold that is not below the quantity. With 10 giving 3 icons and 50
    // giving 6, a quantity of 20 gets 6.
    if (threshold < quantity) continue;
    found = count;
    break;
  }
  // A quantity above all thresholds gets the last count, as does a matching entry whose count is
  // 0. An empty table gives 0.
  return found != 0 || counts.Count() == 0 ? found : counts.Values().back();
}

}  // namespace quillon
