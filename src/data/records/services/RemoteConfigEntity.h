#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/backend/ABTest.h"
#include "engine/core/Fields.h"

namespace quillon {

struct AnalyticsEntity;
struct UserEntity;

/// The simple tests that the game runs by itself, and the groups that the player has come into. The stand-in for the
/// servers sends no test.
struct RemoteConfigEntity {
  struct SelectedTest {
    ABTestItem TestItem;
    std::string TestName;
    std::int64_t StaticValue = 0;  ///< nobody sets these two
    bool UseStaticValue = false;

    using Members = Fields<Field<&SelectedTest::TestItem>, Field<&SelectedTest::TestName>,
                           Field<&SelectedTest::StaticValue>, Field<&SelectedTest::UseStaticValue>>;
  };
  // The tests that the game knows.
  static constexpr std::string_view LevelDifficultyTest = "level_difficulty_test";
  static constexpr std::string_view BubbleFeverTest = "bubble_fever_test";
  static constexpr std::string_view SingleStageTest = "single_stage";
  static constexpr std::string_view UnknownCountry = "A1";

  std::string Country;
  std::optional<MorvelRemoteConfigPlatform> RemoteConfig;
  std::vector<SelectedTest> SelectedTests;

  using Members = Fields<Field<&RemoteConfigEntity::Country>, Field<&RemoteConfigEntity::RemoteConfig>,
                         Field<&RemoteConfigEntity::SelectedTests>>;

  /// None if the player is in no group of this test.
  const SelectedTest* GetSelectedTest(std::string_view testName) const;

  /// Takes the tests of this device's platform.
  void Take(const MorvelRemoteConfig& config, std::string country);
  /// The groups of the test of difficulties are drawn level by level, see `DifficultyTestEntity`.
  void CheckLevelDifficultyTest(AnalyticsEntity& analytics, const UserEntity* user);
  void SetBubbleFeverGroup(const AnalyticsEntity& analytics, const UserEntity* user);
  /// Nothing in this game calls it.
  void SetSingleStageGroup(const AnalyticsEntity& analytics, const UserEntity* user);

 private:
  /// The test if the player may enter it now.
  const ABTest* IsValidToEnterTest(const AnalyticsEntity& analytics, const UserEntity* user, std::string_view testName);
  void Enter(const AnalyticsEntity& analytics, const UserEntity* user, std::string_view testName);
};

}  // namespace quillon
