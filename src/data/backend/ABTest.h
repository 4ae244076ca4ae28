#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// A group of players in a test, and what is different for them. The stand-in for the servers sends no test.
struct ABTestItem {
  std::int32_t Probability = 0;  ///< as a share of the sum of all groups
  std::string Group;
  std::optional<std::vector<std::int32_t>> Values;
  std::optional<std::vector<std::string>> StringValues;

  using Members = Fields<Field<&ABTestItem::Probability>, Field<&ABTestItem::Group>, Field<&ABTestItem::Values>,
                         Field<&ABTestItem::StringValues>>;

  std::string ToString() const;  ///< nothing in this game calls it
};

/// How a test differs in some countries, or in all but some.
struct ABTestCountry {
  std::optional<std::vector<std::string>> Countries;
  bool ExcludeCountries = false;
  std::optional<std::vector<ABTestItem>> Items;
  std::string RolloutGroup;
  std::string ForceRolloutGroup;
  bool ApplyAll = false;

  using Members = Fields<Field<&ABTestCountry::Countries>, Field<&ABTestCountry::ExcludeCountries>,
                         Field<&ABTestCountry::Items>, Field<&ABTestCountry::RolloutGroup>,
                         Field<&ABTestCountry::ForceRolloutGroup>, Field<&ABTestCountry::ApplyAll>>;
};

/// A test with groups of players, for some versions and countries.
struct ABTest {
  bool Disabled = false;
  bool ApplyAll = false;  ///< players who began before the test may enter too
  std::string Name;
  std::optional<std::vector<std::string>> Exclude;  ///< countries
  std::string MinVersion;
  std::string RolloutGroup;       ///< new players all come into this one
  std::string ForceRolloutGroup;  ///< and all players into this one
  std::optional<std::vector<ABTestItem>> Items;
  std::optional<std::vector<ABTestCountry>> CustomCountries;

  using Members = Fields<Field<&ABTest::Disabled>, Field<&ABTest::ApplyAll>, Field<&ABTest::Name>,
                         Field<&ABTest::Exclude>, Field<&ABTest::MinVersion>, Field<&ABTest::RolloutGroup>,
                         Field<&ABTest::ForceRolloutGroup>, Field<&ABTest::Items>, Field<&ABTest::CustomCountries>>;

  /// The form of the test in this country; none if it is the usual one.
  const ABTestCountry* GetCountryItems(std::string_view country) const;
  /// The group that all players in this country come into; empty if there is none.
  std::string GetForceRollout(std::string_view country) const;
};

/// The tests on one platform.
struct MorvelRemoteConfigPlatform {
  std::vector<ABTest> Tests;

  using Members = Fields<Field<&MorvelRemoteConfigPlatform::Tests>>;
};

/// The file of tests. The stand-in for the servers sends an empty one.
struct MorvelRemoteConfig {
  std::optional<MorvelRemoteConfigPlatform> ios;
  std::optional<MorvelRemoteConfigPlatform> android;

  using Members = Fields<Field<&MorvelRemoteConfig::ios>, Field<&MorvelRemoteConfig::android>>;
};

/// What developers put in its place in the editor.
struct MorvelRemoteConfigDebug {
  std::string platform;
  std::string country;
  std::optional<MorvelRemoteConfigPlatform> ios;
  std::optional<MorvelRemoteConfigPlatform> android;

  using Members = Fields<Field<&MorvelRemoteConfigDebug::platform>, Field<&MorvelRemoteConfigDebug::country>,
                         Field<&MorvelRemoteConfigDebug::ios>, Field<&MorvelRemoteConfigDebug::android>>;
};

}  // namespace quillon
