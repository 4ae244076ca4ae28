/*
 * Keeps the tests for this platform, decides whether a player may enter one and remembers the
 * group. Until Country and RemoteConfig are filled, as Take does, no test can be entered. The two
 * simple tests go through Enter, which puts the group into SelectedTests and may raise an event.
 * The difficulty test passes the same checks but hands its groups to DifficultyTestEntity. Nothing
 * here saves the record.
 */
#include "data/records/services/RemoteConfigEntity.h"

#include <algorithm>

#include "data/records/UserEntity.h"
#include "data/records/WeightedDraw.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "events/FirebaseEvents.h"
#include "framework/core/EventBus.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

static const ABTestItem* FindGroup(const std::vector<ABTestItem>& items, std::string_view group) {
  auto found = std::ranges::find(items, group, &ABTestItem::Group);
  return found == items.end() ? nullptr : &*found;
}

const RemoteConfigEntity::SelectedTest* RemoteConfigEntity::GetSelectedTest(std::string_view testName) const {
  auto found = std::ranges::find(SelectedTests, testName, &SelectedTest::TestName);
  return found == SelectedTests.end() ? nullptr : &*found;
}

void RemoteConfigEntity::Take(const MorvelRemoteConfig& config, std::string country) {
  // A blank country would keep the player out of all tests, so UnknownCountry takes its place.
  Country = IsBlank(country) ? std::string(UnknownCountry) : std::move(country);
  // The editor counts as Android here; whatever is neither of them takes the iOS part.
  const bool isIos = !UtilsGeneral::IsDeviceAndroid() && !UtilsGeneral::IsDeviceEditor();
  RemoteConfig = isIos ? config.ios : config.android;

  if (!UtilsGeneral::IsDeviceEditor()) return;
  const std::optional<std::string> text = UtilsData::ReadFile("remote_config_debug");
  const auto local = text ? UtilsData::DeserializeJson<MorvelRemoteConfigDebug>(*text) : std::nullopt;
  // The local file counts only if it can be read and names both country and platform. Otherwise
  // the values taken above stay.
  if (!local || IsBlank(local->country) || IsBlank(local->platform)) return;
  Country = local->country;
  RemoteConfig = local->platform == "ios" ? local->ios : local->android;
  LogManager::LogWarning("remote_config_debug.json is used instead of remote server config !!!");
}

void RemoteConfigEntity::CheckLevelDifficultyTest(AnalyticsEntity& analytics, const UserEntity* user) {
  // This test does not go through Enter, so its group is not noted in SelectedTests, and a later
  // call can bring fresh groups.
  const ABTest* test = IsValidToEnterTest(analytics, user, LevelDifficultyTest);
  if (test && analytics.DifficultyTest) analytics.DifficultyTest->SetTestGroupList(*test, Country);
}
void RemoteConfigEntity::SetBubbleFeverGroup(const AnalyticsEntity& analytics, const UserEntity* user) {
  Enter(analytics, user, BubbleFeverTest);
}
void RemoteConfigEntity::SetSingleStageGroup(const AnalyticsEntity& analytics, const UserEntity* user) {
  Enter(analytics, user, SingleStageTest);
}

/// Players of other versions stay out of a test, unless it is for all.
static bool IsForVersion(const AnalyticsEntity& analytics, const ABTest& test, bool isForAll) {
  const std::string& version = Run::Current().Platform().AppVersion;
  try {
    return UtilsGeneral::CompareVersions(version, test.MinVersion) >= 0 &&
           (isForAll || UtilsGeneral::CompareAppVersions(analytics.FirstAppOpenVersion, version) == 0);
  } catch (const std::exception& error) {
    LogManager::LogWarning("Nobody enters the test ", test.Name, ": ", error.what());
    return false;
  }
}

const ABTest* RemoteConfigEntity::IsValidToEnterTest(const AnalyticsEntity& analytics, const UserEntity* user,
                                                     std::string_view testName) {
  if (!RemoteConfig || IsBlank(Country)) return nullptr;
  const auto test = std::ranges::find(RemoteConfig->Tests, testName, &ABTest::Name);
  if (test == RemoteConfig->Tests.end()) return nullptr;
  if (test->Disabled) {
    LogManager::Log("IsValidToEnterTest false. The test is disabled. Not entering the test");
    return nullptr;
  }
  // An entry for the country goes before Exclude, which is only looked at when there is none.
  const ABTestCountry* country = test->GetCountryItems(Country);
  if (!country && test->Exclude && std::ranges::find(*test->Exclude, Country) != test->Exclude->end()) {
    LogManager::Log("IsValidToEnterTest Country", Country, " excluded. Not entering the test");
    return nullptr;
  }

  // A forced rollout skips the checks on earlier entry and on progress, and leaves this true, so
  // that only the minimum version still counts.
  bool isForAll = true;
  if (IsBlank(test->GetForceRollout(Country))) {
    auto entered = std::ranges::find(SelectedTests, testName, &SelectedTest::TestName);
    if (entered != SelectedTests.end()) {
      // The player stays in the group, but what it stands for may have changed.
      const ABTestItem* now = test->Items ? FindGroup(*test->Items, entered->TestItem.Group) : nullptr;
      // A group that is no longer listed leaves the stored item untouched. Either way none is
      // returned, so no second draw follows.
      if (now) entered->TestItem = *now;
      return nullptr;
    }
    isForAll = country ? country->ApplyAll : test->ApplyAll;
    // Only newcomers enter a test that is not for all: level 1 with one attempt is already too
    // late. Without a user this check is left out.
    if (user && !isForAll && (user->Level > 1 || user->CurrentLevelAttempts > 0)) {
      // A difficulty test whose groups are already loaded goes on for players past the start. It
      // then counts as for all, so that an app update does not end it.
      const bool isUnderWay = testName == LevelDifficultyTest && analytics.DifficultyTest &&
                              !analytics.DifficultyTest->DifficultyTestList.empty();
      if (!isUnderWay) return nullptr;
      isForAll = true;
    }
  }
  // Points into RemoteConfig, so it must not be kept beyond the next Take.
  return IsForVersion(analytics, *test, isForAll) ? &*test : nullptr;
}

void RemoteConfigEntity::Enter(const AnalyticsEntity& analytics, const UserEntity* user, std::string_view testName) {
  const ABTest* test = IsValidToEnterTest(analytics, user, testName);
  if (!test) return;
  const ABTestCountry* country = test->GetCountryItems(Country);
  // A copy that lives as long as this call; group points into it and is copied into SelectedTests
  // before the end.
  const std::vector<ABTestItem> items = (country ? country->Items : test->Items).value_or(std::vector<ABTestItem>());
  const std::string& rollout = country ? country->RolloutGroup : test->RolloutGroup;
  const std::string forced = test->GetForceRollout(Country);
  const SelectedTest* entered = GetSelectedTest(testName);
  // Copied, because the entry it comes from is erased before the event is raised.
  const std::string oldGroup = entered ? entered->TestItem.Group : "";

  const ABTestItem* group = nullptr;
  if (!IsBlank(forced)) {
    group = FindGroup(items, forced);
    // Already in the forced group: nothing to store or to report.
    if (entered && oldGroup == forced) return;
  } else if (!entered) {
    // A named rollout group takes everybody; without one the weights decide.
    group = IsBlank(rollout) ? DrawByWeight(items, &ABTestItem::Probability) : FindGroup(items, rollout);
  }
  if (!group) return;

  // Worked out before the erase, which leaves entered pointing at nothing of use. A forced move
  // from "A" to "B" is reported with "A" as the old group, while a newcomer forced into "B" is
  // stored without an event.
  const bool isReported = entered || IsBlank(forced);
  // Keeps one entry for each test, so that a search by name finds the new group.
  std::erase_if(SelectedTests, [&](const SelectedTest& one) { return one.TestName == testName; });
  SelectedTests.push_back({.TestItem = *group, .TestName = std::string(testName)});
  if (!isReported || IsBlank(group->Group)) return;
  EventBus<FirebaseEvents::ABTestEvent>::Raise({.TestName = std::string(testName),
                                                .TestGroup = group->Group,
                                                .IsTester = analytics.IsTester,
                                                .OldGroup = oldGroup});
}

}  // namespace quillon
