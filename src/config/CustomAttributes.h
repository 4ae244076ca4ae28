/*
 * Holds the names of the player's attributes as compile-time strings, once as single constants for
 * code that means a certain attribute, and once as a list for code that walks through them, as the
 * testers' printout in `Features` does. The strings are shared with the rules of the remote
 * configuration, so a changed letter here leaves a rule asking for a name that the game no longer
 * sets.
 */
#pragma once
#include <array>
#include <string_view>

namespace quillon {

/// What the game tells the remote configuration of the player, so that its rules can ask for it.
struct CustomAttributes {
  static constexpr std::string_view PackageName = "package_name";
  static constexpr std::string_view IsTester = "is_tester";
  static constexpr std::string_view KeyMetaLevel = "meta_level";
  static constexpr std::string_view LifeBalance = "life_balance";
  static constexpr std::string_view CoinBalance = "coin_balance";
  static constexpr std::string_view StarBalance = "star_balance";
  static constexpr std::string_view IsPayer = "is_payer";
  // Whole payments in the smallest unit: 4.99 is 499 here. Rules that compare against this
  // attribute have to use the same unit.
  static constexpr std::string_view LargestPayment = "largest_payment";  ///< in cents
  static constexpr std::string_view LatestPayment = "latest_payment";    ///< the package
  static constexpr std::string_view LTV = "ltv";
  static constexpr std::string_view AdRevenue = "ad_revenue";  ///< in cents
  static constexpr std::string_view IAPRevenue = "iap_revenue";
  static constexpr std::string_view AvgSessionLength = "avg_session_length";
  static constexpr std::string_view AvgDailyPlaytime = "avg_daily_playtime";
  // The names of the next four don't tell what the booster does, so the effect stands beside them.
  // A rule about reverts, for example, has to ask for `ql_booster_balance_ufo`.
  static constexpr std::string_view BoosterBalanceMagnet = "ql_booster_balance_magnet";        ///< undo
  static constexpr std::string_view BoosterBalanceUfo = "ql_booster_balance_ufo";              ///< revert
  static constexpr std::string_view BoosterBalanceLightbulb = "ql_booster_balance_lightbulb";  ///< hint
  static constexpr std::string_view BoosterBalanceFan = "ql_booster_balance_fan";              ///< shuffle
  static constexpr std::string_view BoosterBalancePlusOne = "ql_booster_balance_plusone";
  static constexpr std::string_view BoosterBalanceTotal = "ql_booster_balance_total";
  static constexpr std::string_view PreBoosterBalanceTotal = "ql_pre_booster_balance_total";

  // Kept in step by hand: a constant that is added above but not here compiles, yet is missing
  // from the testers' printout. The order here is the order of the printed lines, which is why
  // `PackageName` comes last there though it is declared first. The size of the array follows from
  // the entries.
  static constexpr std::array All = {IsTester,
                                     KeyMetaLevel,
                                     LifeBalance,
                                     CoinBalance,
                                     StarBalance,
                                     IsPayer,
                                     LargestPayment,
                                     LatestPayment,
                                     LTV,
                                     AdRevenue,
                                     IAPRevenue,
                                     AvgSessionLength,
                                     AvgDailyPlaytime,
                                     BoosterBalanceMagnet,
                                     BoosterBalanceUfo,
                                     BoosterBalanceLightbulb,
                                     BoosterBalanceFan,
                                     BoosterBalancePlusOne,
                                     BoosterBalanceTotal,
                                     PreBoosterBalanceTotal,
                                     PackageName};
};

}  // namespace quillon
