/*
 * Gives the keys for the player's records: fixed names, and numbered ones for currencies and
 * features. Saves use them, so with a changed key what was stored before would no longer be found
 * under it.
 */
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Text.h"

namespace quillon {

/// Under which names the player's records are stored. They never change.
struct RecordKeys {
  static constexpr std::string_view User = "UserEntity";
  static constexpr std::string_view Meta = "MetaEntity";
  static constexpr std::string_view Booster = "BoosterEntity";
  static constexpr std::string_view TimedBooster = "TimedBoosterEntity";
  static constexpr std::string_view Shop = "ShopEntity";
  static constexpr std::string_view Tutorial = "TutorialEntity";
  static constexpr std::string_view RewardMechanic = "RewardMechanicEntity";
  static constexpr std::string_view Analytics = "AnalyticsEntity";
  static constexpr std::string_view SeasonPass = "SeasonPassEntity";
  static constexpr std::string_view Leaderboard = "LeaderboardEntity";
  static constexpr std::string_view GameplayState = "GameplayStateEntity";

  // The main currency has index 0 and no number in its key; index 2 gives "EventCurrencyEntity2".
  static std::string Currency(std::int32_t index) {
    return index == 0 ? "MainCurrencyEntity" : JoinText("EventCurrencyEntity", index);
  }
  // Each id has a record of its own: 7 gives "FeatureEntity7".
  static std::string Feature(std::int32_t featureID) { return JoinText("FeatureEntity", featureID); }
};

}  // namespace quillon
