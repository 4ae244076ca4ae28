#pragma once
#include <cstdint>

#include "engine/core/EnumNames.h"

namespace quillon {

/// Whatever comes and goes with the remote schedule, or opens popups by itself.
enum class FeatureID : std::int32_t {
  Reward = -2,
  None = -1,
  DailyGift = 0,
  Leaderboard,
  MetaEdit,
  PiggyBank,
  CosmeticCurrency,
  SeasonPass,
  RateUsPopup,
  TrendyBundle,
  MakeOverBundle,
  FireworkRain,
  Streak,
  SuperDeal = 32,  ///< leaves room for the features to come
};
template <>
inline constexpr EnumRange EnumRangeOf<FeatureID> = {-2, 63};

}  // namespace quillon
