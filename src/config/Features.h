#pragma once
#include <string_view>

namespace quillon {

/// The names of all that is configured remotely.
struct Features {
  static constexpr std::string_view KeyLevelConfig = "ql_level_config";
  static constexpr std::string_view KeyDailyChallengeConfig = "ql_daily_challenge_config";
  static constexpr std::string_view KeyGeneralEconomyConfig = "ql_general_economy_config";
  static constexpr std::string_view KeyPiggyBank = "ql_piggy_bank";
  static constexpr std::string_view KeyTutorialConfig = "ql_tutorial_config";
  static constexpr std::string_view KeyDynamicDifficultyConfig = "ql_dynamic_difficulty_config";
};

}  // namespace quillon
