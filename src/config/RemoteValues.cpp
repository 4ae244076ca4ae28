/*
 * Builds the table of remotely configured values: the key of each, the record it is read as, what
 * holds until the service answers, and how it becomes the record that readers share. Value,
 * Shipped, Whole and Part make the rows, MakeTable lists them, and KeyOf finds a key by record
 * type for Remote. StaticFeatures turns the same rows, plus numbered keys for bundles, into the
 * map that VeskClient hands to the library at its start. Table and map are built once, on first
 * use, and don't change after that.
 */
#include "config/RemoteValues.h"

#include <algorithm>

#include "config/Features.h"
#include "config/models/StringValue.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/VeskLevelConfig.h"
#include "config/models/VeskModelMainConfig.h"
#include "config/models/VeskTutorialConfig.h"
#include "config/models/VeskUserProfileConfig.h"
#include "config/models/events/VeskCalendarConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "config/models/events/VeskEndlessConfig.h"
#include "config/models/events/VeskLeaderboardConfig.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "config/models/shop/VeskAdsConfigs.h"
#include "config/models/shop/VeskOfferPopupConfig.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "config/models/shop/VeskRewardedConfig.h"
#include "data/records/VeskDynamicDifficultyConfig.h"
#include "engine/core/Text.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/GameScreenType.h"

namespace quillon {
namespace {

// Decided at compile time: a record type without DefaultResource gives an empty name, so it needs
// no such method to be in the table.
template <class Record>
std::string_view FileOf(const Record& record) {
  if constexpr (requires { record.DefaultResource(); }) return record.DefaultResource();
  return {};
}

/// Makes it the record that all readers share. Without one, what the library has stays.
template <class Record>
void Share(std::string_view key, std::shared_ptr<Record> record) {
  if (record) VeskClient::SetFeatureValue(key, std::move(record));
}

/// A value that holds `untilAnswered` as long as the service hasn't answered.
template <class Record>
RemoteValue Value(std::string_view key, const Record& untilAnswered = {}) {
  // Activate is a plain function pointer, so the lambda can't capture the key and is handed it
  // when called. It reads through Remote, which finds the key by record type: two rows with one
  // record would both read the first row's value.
  return {.Key = key,
          .Record = typeid(Record),
          .UntilAnswered = Feature(FromJson<JsonValue>(ToJson(untilAnswered)).value()),
          .File = FileOf(untilAnswered),
          .Activate = [](std::string_view own) { Share(own, Remote<Record>(Vesk::Read::Calculated)); }};
}

/// One that holds what was shipped with the game until then.
template <class Record>
RemoteValue Shipped(std::string_view key, Record record = {}) {
  // The mark has to be set before Value turns the record into JSON; later it would be missing from
  // UntilAnswered.
  record.IsDefault = true;
  return Value(key, record);
}

/// One that others are put into.
template <auto PutTogether>
RemoteValue Whole(RemoteValue value) {
  // PutTogether is a template argument and not a parameter, so this lambda captures nothing either
  // and fits the function pointer.
  value.Activate = [](std::string_view key) { Share(key, PutTogether(Vesk::Read::Calculated)); };
  return value;
}
/// One that nobody reads by itself: it is put into a whole one, or unused.
RemoteValue Part(RemoteValue value) {
  // Whoever calls Activate must check for null first; the two AA test rows have none either.
  value.Activate = nullptr;
  return value;
}

VeskBannerConfig BannerConfig() {
  return {.BannerActiveScreens = {GameScreenType::Gameplay, GameScreenType::DailyChallenge},
          .BannerRefreshRateSeconds = 10,
          .MinimumLevel = 10,
          .NetworkConfigList = {{"Google AdMob", 30}}};
}

/// The schedule of a feature that doesn't run.
template <class T>
T Switched(FeatureID id) {
  // The ID is the same number that ValueCheck demands of these schedules, so the default itself
  // raises no warning there.
  T schedule;
  schedule.Disabled = true;
  schedule.ID = std::int32_t(id);
  return schedule;
}

std::vector<RemoteValue> MakeTable() {
  using F = Features;
  return {
      Value<VeskModelTesters>(F::KeyTesters),
      Value<VeskModelMainConfig>(F::KeyMainConfig),
      Whole<F::ActivateLevelConfig>(Value(F::KeyLevelConfig, VeskLevelConfig::LocalDefault())),
      Whole<F::ActivateBalanceConfig>(Value<VeskBalanceConfig>(F::KeyBalanceConfig)),
      Part(Shipped<VeskCalendarConfig>(F::KeyCalendarConfig)),
      Part(Shipped<VeskLevelChestConfig>(F::KeyLevelChestConfig)),
      Part(Shipped<VeskEpisodeConfig>(F::KeyEpisodeConfig)),
      Part(Shipped<VeskEndlessConfig>(F::KeyEndlessConfig)),
      Shipped<VeskGeneralEconomyConfig>(F::KeyGeneralEconomyConfig),
      Part(Shipped<VeskShopConfig>(F::KeyShopConfig)),
      Part(Shipped<VeskMetaPaceConfig>(F::KeyMetaPaceConfig)),
      Shipped<VeskDynamicDifficultyConfig>(F::KeyDynamicDifficultyConfig),
      Shipped<VeskInterstitialConfig>(F::KeyInterstitialConfig),
      Shipped<VeskRewardedConfig>(F::KeyRewardedConfig),
      {.Key = F::AATest0, .Record = typeid(void), .UntilAnswered = Feature(0)},
      {.Key = F::AATest1, .Record = typeid(void), .UntilAnswered = Feature(0)},
      Shipped<VeskLeaderboardConfig>(F::KeyLeaderboardConfig),
      Shipped<VeskOfferPopupConfig>(F::KeyOfferPopupConfig),
      Value<VeskSeasonPassConfig>(F::KeySeasonPassConfig),
      Shipped(F::KeyStreakConfig, Switched<VeskStreakConfig>(FeatureID::Streak)),
      Value(F::KeyBannerConfig, BannerConfig()),
      Shipped<VeskLevelGiftConfig>(F::KeyLevelGiftConfig),
      Shipped<VeskDailyGiftConfig>(F::KeyDailyGiftConfig),
      Whole<F::ActivateDailyChallengeConfig>(Shipped<VeskDailyChallengeConfig>(F::KeyDailyChallengeConfig)),
      Shipped<VeskPiggyBankConfig>(F::KeyPiggyBank),
      Shipped<VeskFeatureTutorialConfig>(F::KeyFeatureTutorialConfig),
      Shipped<VeskCosmeticConfig>(F::KeyCosmeticConfig),
      Value<StringValue>(F::KeyRemoteSupportData),
      Shipped<VeskAutoPopupConfig>(F::KeyAutoPopupConfig),
      Value(F::KeyFireworkRain, Switched<FireworkRainVeskConfig>(FeatureID::FireworkRain)),
      Whole<F::ActiveUserProfileConfig>(Value<VeskUserProfileConfig>(F::KeyUserProfileConfig)),
      Shipped<VeskAppsflyerConfig>(F::KeyAppsflyerConfig),
  };
}

FeatureMap MakeStaticFeatures() {
  FeatureMap features;
  for (const RemoteValue& value : RemoteValue::All()) features[value.Key] = value.UntilAnswered;
  // Bundles have no rows: many keys share one record type here, and KeyOf could find just the
  // first. Only the default is taken from this passing row.
  const Feature noBundle = Value<VeskLevelBundleModel>("").UntilAnswered;
  for (int i = 1; i <= VeskClient::MAX_LEVEL_BUNDLE; i++) {
    // This range starts at 1 and includes its maximum, the next starts at 0 and leaves it out:
    // with a maximum of 3, the numbers are 1, 2, 3 here and 0, 1, 2 there.
    features[JoinText(Features::GenericKeyLevelBundle, i)] = noBundle;
  }
  for (int i = 0; i < VeskClient::MAX_DAILY_CHALLANGE_BUNDLE; i++) {
    features[JoinText(Features::GenericKeyDailyChallengeBundle, i)] = noBundle;
  }
  return features;
}

}  // namespace

const std::vector<RemoteValue>& RemoteValue::All() {
  static const std::vector<RemoteValue> table = MakeTable();
  return table;
}

// Takes the first row with that record type. Both AA test rows carry void, so they can't be told
// apart this way.
std::string_view RemoteValue::KeyOf(std::type_index record) {
  const auto found = std::ranges::find(All(), record, &RemoteValue::Record);
  if (found == All().end()) throw std::logic_error(JoinText("no remote value has the record ", record.name()));
  return found->Key;
}

// All is called while the map is built, so the table is complete before the map copies from it,
// whichever of the two is asked for first.
const FeatureMap& Features::StaticFeatures() {
  static const FeatureMap features = MakeStaticFeatures();
  return features;
}

}  // namespace quillon
