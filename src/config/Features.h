#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "config/vesk/Vesk.h"

namespace quillon {

struct VeskBalanceConfig;
struct VeskDailyChallengeConfig;
struct VeskLevelConfig;
struct VeskUserProfileConfig;

/// All that is configured remotely, by the names under which the service knows it, and the step that puts the values to
/// use:
///
///     auto economy = Remote<VeskGeneralEconomyConfig>();
struct Features {
  // The application.
  static constexpr std::string_view KeyTesters = "ql_testers";
  static constexpr std::string_view KeyMainConfig = "ql_main_config";
  static constexpr std::string_view KeyRemoteSupportData = "ql_remote_support_data";  ///< for the debug panel
  // Requested, but unused.
  static constexpr std::string_view AATest0 = "aa_test_config_0";
  static constexpr std::string_view AATest1 = "aa_test_config_1";

  // Levels. The two generic ones are followed by a number.
  static constexpr std::string_view KeyLevelConfig = "ql_level_config";
  static constexpr std::string_view GenericKeyLevelBundle = "ql_level_bundle_";
  static constexpr std::string_view GenericKeyDailyChallengeBundle = "ql_daily_challenge_bundle_";
  static constexpr std::string_view KeyDynamicDifficultyConfig = "ql_dynamic_difficulty_config";

  // The economy.
  static constexpr std::string_view KeyBalanceConfig = "ql_balance_config";
  static constexpr std::string_view KeyLevelChestConfig = "ql_level_chest_config";
  static constexpr std::string_view KeyEpisodeConfig = "ql_episode_config";
  static constexpr std::string_view KeyMetaPaceConfig = "ql_meta_pace_config";
  static constexpr std::string_view KeyGeneralEconomyConfig = "ql_general_economy_config";
  static constexpr std::string_view KeyShopConfig = "ql_shop_config";
  static constexpr std::string_view KeyCosmeticConfig = "ql_cosmetic_config";
  static constexpr std::string_view KeyOfferPopupConfig = "ql_offer_popup_config";
  static constexpr std::string_view KeyEndlessConfig = "ql_endless_config";  ///< requested, but unused

  // What comes and goes.
  static constexpr std::string_view KeyCalendarConfig = "ql_calendar_config";  ///< requested, but unused
  static constexpr std::string_view KeyStreakConfig = "ql_streak_config";
  static constexpr std::string_view KeySeasonPassConfig = "ql_season_pass_config";
  static constexpr std::string_view KeyLeaderboardConfig = "ql_leaderboard_config";
  static constexpr std::string_view KeyLevelGiftConfig = "ql_level_gift_config";
  static constexpr std::string_view KeyDailyGiftConfig = "ql_daily_gift_config";
  static constexpr std::string_view KeyDailyChallengeConfig = "ql_daily_challenge_config";
  static constexpr std::string_view KeyPiggyBank = "ql_piggy_bank";
  static constexpr std::string_view KeyFireworkRain = "ql_firework_rain";
  static constexpr std::string_view KeyUserProfileConfig = "ql_user_profile_config";
  static constexpr std::string_view KeyFeatureTutorialConfig = "ql_feature_tutorial_config";
  static constexpr std::string_view KeyAutoPopupConfig = "ql_auto_popup_config";

  // Ads.
  static constexpr std::string_view KeyInterstitialConfig = "ql_interstitial_config";
  static constexpr std::string_view KeyRewardedConfig = "ql_rewarded_config";
  static constexpr std::string_view KeyBannerConfig = "ql_banner_config";
  static constexpr std::string_view KeyAppsflyerConfig = "ql_appsflyer_config";

  // These are never asked for, and have no value.
  static constexpr std::string_view KeyBubbleConfig = "ql_bubble_fever_config";
  static constexpr std::string_view KeyBalloonConfig = "ql_balloon_fever_config";
  static constexpr std::string_view KeyLevelFailPopupConfig = "ql_level_fail_popup_count";
  static constexpr std::string_view KeyTutorialConfig = "ql_tutorial_config";
  static constexpr std::string_view KeyFullTileRushConfig = "ql_full_tile_rush_config";
  static constexpr std::string_view KeyLevelWinScreen = "ql_level_win_screen";
  static constexpr std::string_view KeyStrikeRush = "ql_strike_rush";

  /// What the service is asked for, in the order of activation, and what holds as long as it hasn't answered.
  static const FeatureMap& StaticFeatures();

  /// Puts the values of this start to use: from now on all readers share one record of each. Where the service has sent
  /// none, what was shipped with the game takes its place.
  static void ActivateFeatures(Vesk::Print print = Vesk::Print::No);

  // The records that are put together from several features.
  static std::shared_ptr<VeskLevelConfig> ActivateLevelConfig(Vesk::Read read);
  static std::shared_ptr<VeskBalanceConfig> ActivateBalanceConfig(Vesk::Read read);
  static std::shared_ptr<VeskDailyChallengeConfig> ActivateDailyChallengeConfig(Vesk::Read read);
  static std::shared_ptr<VeskUserProfileConfig> ActiveUserProfileConfig(Vesk::Read read);

  // For testers.
  static Task<> PrintAttributesAndFeatures();
  /// Where this user stands in each group of experiments, from 0 to 1.
  static std::map<std::string, double> GetNamespaceValues();
  static std::string LogNamespaceValues(const std::map<std::string, double>& values);
};

}  // namespace quillon
