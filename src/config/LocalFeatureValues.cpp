/*
 * Builds the map of values that hold until the service answers, from the key of a feature to its
 * record in JSON form. `Local` stores the given values themselves, while `Shipped` stores a record
 * marked as default, which asks for the values that came with the game. After the fixed keys come
 * the numbered bundles, all with the same empty record. The map is made once, on the first call of
 * `StaticFeatures`, and shared from then on.
 */
#include "config/Features.h"
#include "config/VeskClient.h"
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

// What holds as long as the service hasn't answered.

namespace quillon {
namespace {

template <class T>
Feature Local(const T& record) {
  // The detour through JSON text turns a typed record into a plain `JsonValue`, so that records of
  // different types fit into one map.
  return Feature(FromJson<JsonValue>(ToJson(record)).value());
}

/// Asks for the values that were shipped with the game.
template <class T>
Feature Shipped(T record = {}) {
  // The mark is set on a copy and the other fields stay. A caller may thus pass a prepared record,
  // as the streak does with its disabled schedule, or just name the type.
  record.IsDefault = true;
  return Local(record);
}

// Goes into the map through `Local`, so these values count themselves and don't ask for shipped
// ones. Fields that aren't named keep the initial values of the record.
VeskModelMainConfig MainConfig() {
  return {.max_version = "1.0.0",
          .force_version = "1.0.0",
          .update_desc = "0",
          .data_collection_enabled = true,
          .firebase_events_enabled = true,
          .time_correction_enabled = true};
}

// The two tens have nothing to do with each other: one is the seconds between refreshes, the other
// a level.
VeskBannerConfig BannerConfig() {
  return {.BannerActiveScreens = {GameScreenType::Gameplay, GameScreenType::DailyChallenge},
          .BannerRefreshRateSeconds = 10,
          .MinimumLevel = 10,
          .NetworkConfigList = {{"Google AdMob", 30}}};
}

/// The schedule of a feature that doesn't run.
template <class T>
T Switched(FeatureID id) {
  // Works for any record with the fields `Disabled` and `ID`. The enumeration is cast because the
  // record keeps the feature as a plain number.
  T schedule;
  schedule.Disabled = true;
  schedule.ID = std::int32_t(id);
  return schedule;
}

// A key has to stand here to be asked for; those that `Features` declares as never asked for are
// absent. The order matters too, since it is the order of activation. When adding an entry, choose
// `Shipped` if the values lie in the game's files, and `Local` if the record built here is itself
// the value.
FeatureMap MakeStaticFeatures() {
  FeatureMap features = {
      {std::string(Features::KeyTesters), Local(VeskModelTesters())},
      {std::string(Features::KeyMainConfig), Local(MainConfig())},
      {std::string(Features::KeyLevelConfig), Local(VeskLevelConfig::LocalDefault())},
      {std::string(Features::KeyBalanceConfig), Local(VeskBalanceConfig())},
      {std::string(Features::KeyCalendarConfig), Shipped<VeskCalendarConfig>()},
      {std::string(Features::KeyLevelChestConfig), Shipped<VeskLevelChestConfig>()},
      {std::string(Features::KeyEpisodeConfig), Shipped<VeskEpisodeConfig>()},
      {std::string(Features::KeyEndlessConfig), Shipped<VeskEndlessConfig>()},
      {std::string(Features::KeyGeneralEconomyConfig), Shipped<VeskGeneralEconomyConfig>()},
      {std::string(Features::KeyShopConfig), Shipped<VeskShopConfig>()},
      {std::string(Features::KeyMetaPaceConfig), Shipped<VeskMetaPaceConfig>()},
      {std::string(Features::KeyDynamicDifficultyConfig), Shipped<VeskDynamicDifficultyConfig>()},
      {std::string(Features::KeyInterstitialConfig), Shipped<VeskInterstitialConfig>()},
      {std::string(Features::KeyRewardedConfig), Shipped<VeskRewardedConfig>()},
      {std::string(Features::AATest0), Feature(0)},
      {std::string(Features::AATest1), Feature(0)},
      {std::string(Features::KeyLeaderboardConfig), Shipped<VeskLeaderboardConfig>()},
      {std::string(Features::KeyOfferPopupConfig), Shipped<VeskOfferPopupConfig>()},
      {std::string(Features::KeySeasonPassConfig), Local(VeskSeasonPassConfig())},
      {std::string(Features::KeyStreakConfig), Shipped(Switched<VeskStreakConfig>(FeatureID::Streak))},
      {std::string(Features::KeyBannerConfig), Local(BannerConfig())},
      {std::string(Features::KeyLevelGiftConfig), Shipped<VeskLevelGiftConfig>()},
      {std::string(Features::KeyDailyGiftConfig), Shipped<VeskDailyGiftConfig>()},
      {std::string(Features::KeyDailyChallengeConfig), Shipped<VeskDailyChallengeConfig>()},
      {std::string(Features::KeyPiggyBank), Shipped<VeskPiggyBankConfig>()},
      {std::string(Features::KeyFeatureTutorialConfig), Shipped<VeskFeatureTutorialConfig>()},
      {std::string(Features::KeyCosmeticConfig), Shipped<VeskCosmeticConfig>()},
      {std::string(Features::KeyRemoteSupportData), Local(StringValue())},
      {std::string(Features::KeyAutoPopupConfig), Shipped<VeskAutoPopupConfig>()},
      {std::string(Features::KeyFireworkRain), Local(Switched<FireworkRainVeskConfig>(FeatureID::FireworkRain))},
      {std::string(Features::KeyUserProfileConfig), Local(VeskUserProfileConfig())},
      {std::string(Features::KeyAppsflyerConfig), Shipped<VeskAppsflyerConfig>()},
  };
  // Made once and copied under each numbered key. The daily bundles take the same empty level
  // bundle as the ordinary ones.
  const Feature noBundle = Local(VeskLevelBundleModel());
  // Counts from 1 and includes the maximum, just as `ActivateLevelConfig` does when it looks for
  // the bundles. With a maximum of 3 the keys would end in 1, 2 and 3.
  for (int i = 1; i <= VeskClient::MAX_LEVEL_BUNDLE; i++) {
    features[JoinText(Features::GenericKeyLevelBundle, i)] = noBundle;
  }
  // Counts from 0 and stops before the maximum, so a maximum of 3 would give 0, 1 and 2. Number 0
  // is needed: `ActivateDailyChallengeConfig` begins with it and gives up at the first bundle it
  // can't find.
  for (int i = 0; i < VeskClient::MAX_DAILY_CHALLANGE_BUNDLE; i++) {
    features[JoinText(Features::GenericKeyDailyChallengeBundle, i)] = noBundle;
  }
  return features;
}

}  // namespace

const FeatureMap& Features::StaticFeatures() {
  // Built on the first call and not at program start, so it doesn't depend on the order in which
  // other globals are set up. The language lets just one thread build it, and the returned
  // reference stays valid until the program ends.
  static const FeatureMap features = MakeStaticFeatures();
  return features;
}

}  // namespace quillon
