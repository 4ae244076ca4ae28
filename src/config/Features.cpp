/*
 * Puts the remote values to use at the start and prints them for testers. `ActivateFeatures` lets
 * the library activate its features, then runs the activation of the registered values, checks
 * them and saves the entities; whatever fails on the way with a standard exception, the flag that
 * the start-up waits for is set at the end. The `Activate...Config` functions put together records
 * whose parts come under several keys. The rest gathers attributes, experiment groups and features
 * as text for the log.
 */
#include "config/Features.h"

#include <algorithm>
#include <array>
#include <set>
#include <span>

#include "config/CustomAttributes.h"
#include "config/RemoteValues.h"
#include "config/ValueCheck.h"
#include "config/VeskClient.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskLevelConfig.h"
#include "config/models/VeskModels.h"
#include "config/models/VeskUserProfileConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "config/models/events/VeskEndlessConfig.h"
#include "config/vesk/features/Utilities.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "framework/core/LogManager.h"

namespace quillon {

// Activation.

static void ActivateAll() {
  // `ActivateFeatures` catches this, so a missing library ends as a warning in the log and not as
  // a crash.
  if (!Vesk::GetInstance()) throw std::runtime_error("the remote configuration hasn't begun");
  // Stands before the loop, so that the activation of the single values finds the library's
  // features already in force.
  Vesk::GetInstance()->ActivateFeatures();
  for (const RemoteValue& value : RemoteValue::All()) {
    // Values without an activation of their own are passed over.
    if (value.Activate) value.Activate(value.Key);
  }
  ValueCheck::SetRight();
  ValueCheck::TellOfSchedules();
}

void Features::ActivateFeatures(Vesk::Print print) {
  try {
    ActivateAll();
    // Skipped if the activation throws, so entities aren't saved from here after a failed one.
    SaveManager::SaveAllEntities();
    // The printing isn't awaited. It takes a frame for each feature, and the start-up shouldn't
    // have to wait for that.
    if (print == Vesk::Print::Yes && VeskClient::IsTester()) PrintAttributesAndFeatures();
  } catch (const std::exception& error) {
    LogManager::LogWarning("ActivateFeatures exception ", error.what());
  }
  // The start-up waits for this, whatever has happened.
  *VeskClient::GetFeaturesResponded = true;
}

/// The start waits for the tasks, and an episode without any would never end. So the shipped ones stand in for those
/// that didn't come.
static void FillInTasks(VeskMetaPaceConfig& sent) {
  // A record marked `IsDefault` stands for a request: it is exchanged here for the values shipped
  // with the game.
  const auto shipped =
      VeskModels::GetValue(std::make_shared<VeskMetaPaceConfig>(VeskMetaPaceConfig{.IsDefault = true}));
  // Without shipped tasks there is nothing to fill in with, and the sent record stays as it is.
  if (!shipped || !shipped->MetaTaskData) return;
  if (!sent.MetaTaskData) sent.MetaTaskData = std::make_shared<MetaTaskData>();
  auto& tasks = sent.MetaTaskData->MetaTasks;
  // Empty entries go first, because the loop below reads the episode of every task that is left.
  std::erase(tasks, nullptr);
  std::set<std::int32_t> episodes;
  for (const auto& task : tasks) episodes.insert(task->Level);
  // Goes by whole episodes: if tasks came for 1 and 2 and the shipped ones cover 1 to 3, only
  // those of 3 are added, and sent and shipped tasks never mix within an episode. They are
  // appended, so the list needn't be in the order of episodes.
  std::ranges::copy_if(shipped->MetaTaskData->MetaTasks, std::back_inserter(tasks),
                       [&](const auto& task) { return !episodes.contains(task->Level); });
}

// Null without a level record. The pace record may be missing on its own, so readers have to check
// `MetaPaceConfig` separately.
std::shared_ptr<VeskLevelConfig> Features::ActivateLevelConfig(Vesk::Read read) {
  auto level = Remote<VeskLevelConfig>(read);
  if (!level) return nullptr;
  level->MetaPaceConfig = Remote<VeskMetaPaceConfig>(read);
  if (level->MetaPaceConfig) FillInTasks(*level->MetaPaceConfig);
  level->LevelBundles.clear();
  // The service sends only those around the player.
  for (std::int32_t n = 1; n <= VeskClient::MAX_LEVEL_BUNDLE; n++) {
    // A missing bundle is skipped and doesn't end the search. The place in the list is therefore
    // not the number of the bundle: if only 4 and 5 are there, they stand at 0 and 1. The bundles
    // are read as activated, whatever `read` says.
    if (auto bundle = VeskClient::FindLevelBundle(n, Vesk::Read::Activated)) level->LevelBundles.push_back(*bundle);
  }
  return level;
}

std::shared_ptr<VeskBalanceConfig> Features::ActivateBalanceConfig(Vesk::Read read) {
  auto balance = Remote<VeskBalanceConfig>(read);
  // Nobody uses the endless offers, but the library notes which ones the player would get.
  VeskClient::GetFeatureValue<VeskEndlessConfig>(KeyEndlessConfig, read);
  // Comes after the request for the endless offers, so that this one is made even if there is no
  // balance record.
  if (!balance) return nullptr;
  // Each of the three parts may be null although the balance itself is there.
  balance->LevelChestConfig = Remote<VeskLevelChestConfig>(read);
  balance->EpisodeConfig = Remote<VeskEpisodeConfig>(read);
  balance->ShopConfig = Remote<VeskShopConfig>(read);
  return balance;
}

std::shared_ptr<VeskDailyChallengeConfig> Features::ActivateDailyChallengeConfig(Vesk::Read read) {
  auto daily = Remote<VeskDailyChallengeConfig>(read);
  if (!daily) return nullptr;
  daily->DailyChallengeBundles.clear();
  const std::int32_t size = daily->DailyChallengeBundleSize;
  // A size below 1 counts as no levels, which leaves bundle 0 alone to be looked for. With size 10
  // and highest level 25, the bundles 1, 2 and 3 begin after 0, 10 and 20 levels, and 4 would
  // begin after 30, so 0 to 3 are fetched. The 64 bits keep the product in the loop from
  // overflowing.
  const std::int64_t levels = size < 1 ? 0 : daily->CurrentDailyChallengeMaxLevel;
  // Bundle 0 comes on top of those that hold the levels.
  for (std::int32_t n = 0; n == 0 || std::int64_t(n - 1) * size < levels; n++) {
    auto bundle = VeskClient::FindDailyChallengeBundle(n);
    // Unlike with the level bundles, the first gap ends the search, so the place in the list
    // equals the number of the bundle.
    if (!bundle) break;
    daily->DailyChallengeBundles.push_back(std::move(*bundle));
  }
  return daily;
}

std::shared_ptr<VeskUserProfileConfig> Features::ActiveUserProfileConfig(Vesk::Read read) {
  return Remote<VeskUserProfileConfig>(read);
}

// For testers.

std::map<std::string, double> Features::GetNamespaceValues() {
  std::map<std::string, double> values;
  const JsonValue* user = VeskAttribute::GetAttribute(VeskAttribute::USER_ID);
  // Without the library or a user there is no standing to work out, and the result is empty.
  if (!Vesk::GetInstance() || !user) return values;
  const std::string id = Utilities::TextOf(*user);
  for (const auto& [key, feature] : Vesk::GetInstance()->Features) {
    for (const FeatureRule& rule : feature.Rules) {
      // Several rules may share a group; the first one met supplies the value, and later ones
      // don't replace it. Rules without a group add nothing.
      if (rule.Namespace) values.try_emplace(rule.Namespace->Id, Utilities::GetNamespaceValue(id, *rule.Namespace));
    }
  }
  return values;
}

std::string Features::LogNamespaceValues(const std::map<std::string, double>& values) {
  std::string text = "\nnamespace_values [\n";
  for (const auto& [id, value] : values) text += JoinText(" ", id, " -> ", value, "\n");
  return text + "]";
}

static std::string ListAttributes(std::string_view title, std::span<const std::string_view> names) {
  std::string text = JoinText(VeskClient::LOG_TAG, title, " Attributes:\n--------------------");
  for (std::string_view name : names) {
    const JsonValue* value = VeskAttribute::GetAttribute(name);
    // An attribute that isn't set still gets its line, with nothing after the name, so testers can
    // see that it is missing.
    text += JoinText("\n", name, " ", value ? Utilities::TextOf(*value) : "");
  }
  return text;
}

Task<> Features::PrintAttributesAndFeatures() {
  constexpr std::string_view line = "\n--------------------\n";
  constexpr std::array predefined = {VeskAttribute::PLATFORM,
                                     VeskAttribute::USER_ID,
                                     VeskAttribute::APP_VERSION,
                                     VeskAttribute::INSTALL_VERSION,
                                     VeskAttribute::INSTALL_DATE,
                                     VeskAttribute::SESSION_START,
                                     VeskAttribute::INACTIVE_DAY_COUNT,
                                     VeskAttribute::COUNTRY,
                                     VeskAttribute::INSTALL_COUNTRY,
                                     VeskAttribute::IDFA,
                                     VeskAttribute::LEVEL,
                                     VeskAttribute::TEST_ENTERED_NAMES,
                                     VeskAttribute::TEST_ENTERED_VALUES};
  // Whatever isn't the production key is reported as "dev", and whatever isn't the raw address as
  // "cached_api".
  const bool isProduction = VeskClient::CurrentClientKey() == VeskClient::ClientKeyProd();
  const bool isRaw = VeskClient::CurrentApiUrl() == VeskClient::DomainRaw();
  LogManager::Log("Vesk environment: ", isProduction ? "production" : "dev",
                  " api: ", isRaw ? "fast_api" : "cached_api");
  LogManager::Log(line);
  LogManager::Log(ListAttributes("Custom", CustomAttributes::All), line);
  LogManager::Log(ListAttributes("Predefined", predefined), LogNamespaceValues(GetNamespaceValues()), line);
  LogManager::Log(VeskClient::LOG_TAG, " Features:\n--------------------");

  // Meanwhile the library may activate them anew, or end.
  std::vector<std::string> keys;
  // The keys are copied, since an iterator or view into the map might not survive the waits below.
  for (const auto& [key, feature] : Vesk::GetInstance()->FetchedStartupFeatures) keys.push_back(key);
  for (const std::string& key : keys) {
    // Looked up anew after each wait; a pointer kept from an earlier frame could be stale.
    if (!Vesk::GetInstance()) co_return;
    // A key that has gone in the meantime is left out.
    if (const Feature* feature = Vesk::GetInstance()->FetchedStartupFeatures.Find(key)) {
      LogManager::Log(VeskClient::LOG_TAG, key, " ", feature->ValueText());
    }
    co_await NextFrame();
  }
}

}  // namespace quillon
