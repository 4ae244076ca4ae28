#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/vesk/helper/VeskUtils.h"
#include "engine/core/json/JsonValue.h"

namespace quillon {

/// What is known of the user: a list of named values that the rules of features are tested against. It is remembered
/// from run to run. Nothing can be set before the library has started.
class VeskAttribute {
 public:
  static constexpr std::string_view PLATFORM = "platform";
  static constexpr std::string_view USER_ID = "user_id";
  static constexpr std::string_view APP_VERSION = "app_version";
  static constexpr std::string_view INSTALL_VERSION = "install_version";
  static constexpr std::string_view INSTALL_DATE = "install_date";
  static constexpr std::string_view SESSION_START = "session_start";
  static constexpr std::string_view INACTIVE_DAY_COUNT = "inactive_day_count";
  static constexpr std::string_view CUSTOM_ORDER = "custom_order";
  static constexpr std::string_view COUNTRY = "country";
  static constexpr std::string_view INSTALL_COUNTRY = "install_country";
  static constexpr std::string_view IDFA = "idfa";
  static constexpr std::string_view LEVEL = "level";
  static constexpr std::string_view TEST_ENTERED_NAMES = "tests_entered_names";
  static constexpr std::string_view TEST_ENTERED_VALUES = "tests_entered_values";
  static constexpr std::string_view REVENUE_INTERSTITIAL_TOTAL = "revenue_interstitial_total";
  static constexpr std::string_view REVENUE_REWARDED_TOTAL = "revenue_rewarded_total";
  static constexpr std::string_view COUNT_REWARDED_TOTAL = "count_rewarded";
  static constexpr std::string_view COUNT_INTERSTITIAL_TOTAL = "count_interstitial";
  static constexpr std::string_view FEATURE_VALUE_PREFIX = "feature_value_";
  static constexpr std::string_view FEATURE_VALUE_TRACKERS = "feature_value_trackers";

  // The library's own attributes.
  static void SetDefaultAttributes(const std::string& userid, std::string_view platform);
  static void SetInitAttributes(std::string_view installVersion, std::string_view appVersion, std::int64_t installDate,
                                std::int32_t inactiveDayCount);
  /// The first country that is known stays the one where the game was installed.
  static void SetCountry(const std::string& countryCode);

  // Any others.
  enum class Save { Now, Later };
  /// Names without a letter are passed over; saves once.
  static void SetAttributes(const JsonValue::MemberList& attributes);
  static void SetAttribute(std::string_view key, JsonValue value, Save save = Save::Now);
  /// None for an unknown name. Good until the next change.
  static const JsonValue* GetAttribute(std::string_view key);
  static void RemoveAttribute(std::string_view key);
  static void SaveAttributes();

  /// Notes that the user has come into a variation of an experiment.
  static VeskUtils::TestDetail SetAbTest(const std::string& testName, std::int32_t variant, JsonValue value);

  /// The digits of a version in a row, without a leading "0": 123 for "1.2.3", 91 for "0.9.1". 0 for what is no
  /// version.
  static std::int32_t ConvertVersionToInt(std::string_view version);

  /// What was remembered; for the library's start.
  static JsonValue GetCachedAttributes();
};

}  // namespace quillon
