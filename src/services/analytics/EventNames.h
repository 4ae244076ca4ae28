#pragma once

namespace quillon {

/// The names under which analytics knows the game's events. Dashboards rely on them.
struct EventNames {
  // Levels and boosters.
  static constexpr const char* KeyLevelEnter = "level_enter";
  static constexpr const char* KeyLevelEndOffer = "leo_used";
  static constexpr const char* KeyLevelExit = "level_exit";
  static constexpr const char* KeyLevelFail = "level_fail";
  static constexpr const char* KeyLevelWin = "level_win";
  static constexpr const char* KeyGameplayBoosterUsed = "booster_use";
  static constexpr const char* KeyGameplayBoosterGet = "booster_get";

  // What the player gains and spends.
  static constexpr const char* KeyCoinGet = "coin_get";
  static constexpr const char* KeyStarGet = "star_get";
  static constexpr const char* KeyLikeGet = "leaderboard_currency_get";
  static constexpr const char* KeyCosmeticCurrencyGet = "cosmetic_currency_get";
  static constexpr const char* KeySeasonCurrencyGet = "season_currency_get";
  static constexpr const char* KeyCoinSpend = "coin_spend";
  static constexpr const char* KeyStarSpend = "star_spend";
  static constexpr const char* KeyCosmeticCurrencySpend = "cosmetic_currency_spend";
  static constexpr const char* KeyPurchase = "purchase";
  static constexpr const char* KeyLevelChest = "level_chest_open";
  static constexpr const char* KeyStreakClaim = "ladder_of_fame_claim";
  static constexpr const char* KeySeasonPassClaim = "pass_claim";
  static constexpr const char* KeyDailyGiftGet = "daily_gift_get";
  static constexpr const char* KeyTileSetChange = "tile_set_change";

  // Ads.
  static constexpr const char* KeyInterstitialShown = "interstitial_shown";
  static constexpr const char* KeyInterstitialDismiss = "interstitial_dismiss";
  static constexpr const char* KeyInterstitialFailToShown = "interstitial_fail_to_shown";
  static constexpr const char* KeyRewardedShown = "rewarded_shown";
  static constexpr const char* KeyRewardedDismiss = "rewarded_dismiss";
  static constexpr const char* KeyRewardedFailToShown = "rewarded_fail_to_shown";
  static constexpr const char* KeyRewardedNotReady = "rewarded_not_ready";
  static constexpr const char* KeyBannerShown = "banner_shown";
  static constexpr const char* KeyBannerShowFailed = "banner_fail_to_shown";

  // What the player sees and taps.
  static constexpr const char* KeyScreenShown = "screen_shown";
  static constexpr const char* KeyScreenDismiss = "screen_dismiss";
  static constexpr const char* KeyClickAction = "click_action";
  static constexpr const char* KeyObjectShown = "object_shown";
  static constexpr const char* KeyProfilePictureChange = "profile_picture_change";
  static constexpr const char* KeyLeaderboard = "leaderboard_signup";
  static constexpr const char* KeyWeeklyLeaderboardEnter = "weekly_leaderboard_enter";
  static constexpr const char* KeyRateUsShown = "rate_us_shown";
  static constexpr const char* KeyRateUsPrePopupShown = "rate_us_prepopup_shown";
  static constexpr const char* KeyTutorialStarted = "tutorial_started";
  static constexpr const char* KeyTutorialFinished = "tutorial_finished";

  // The run of the game.
  static constexpr const char* KeySessionStartSummary = "session_start_summary";
  static constexpr const char* KeySplashOpen = "splash_open";
  static constexpr const char* KeyFirstSceneLoadTime = "first_scene_load";
  static constexpr const char* KeyFps = "fps";
  static constexpr const char* KeyIosIDFAResponse = "ios_idfa_response";
  static constexpr const char* KeyVeskFetchResult = "vesk_fetched";
  static constexpr const char* KeyDownloadStart = "download_start";
  static constexpr const char* KeyDownloadEnd = "download_end";
  static constexpr const char* KeySessionStartFunnel = "session_start_funnel";
  static constexpr const char* KeyABTest = "ab_test";
  static constexpr const char* KeyABTestFix = "ab_test_fix";
  static constexpr const char* KeyNotificationPermission = "notification_opt_in";
  static constexpr const char* KeyFeatureValueEnter = "feature_value_enter";
  static constexpr const char* KeyPreDefinedAttributes = "pre_defined_attributes";
  static constexpr const char* KeyScreenView = "screen_view";
  static constexpr const char* KeyNotificationClick = "notification_click";  ///< never reported
};

}  // namespace quillon
