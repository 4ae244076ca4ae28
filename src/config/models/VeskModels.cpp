/*
 * Hands out the configuration records and names the shipped files that can take their place. Most
 * getters ask `Remote` for their record by its type, while the tutorial and the full tile rush are
 * fetched from `VeskClient` under a feature key. The season pass and the full tile rush are first
 * checked against the player's saved test entry. The two helpers at the top serve
 * `VeskModels::GetValue`, which uses the name it gets both to read the file and to remember the
 * parsed record.
 */
#include "config/models/VeskModels.h"

#include "config/Features.h"
#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/VeskTutorialConfig.h"
#include "config/models/VeskUserProfileConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "config/models/events/VeskFullTileRushConfig.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/models/shop/VeskAdsConfigs.h"
#include "config/models/shop/VeskOfferPopupConfig.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "config/models/shop/VeskRewardedConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/UserEntity.h"
#include "data/records/VeskDynamicDifficultyConfig.h"
#include "framework/core/LogManager.h"

namespace quillon {

// What was shipped with the game.

std::string VeskModels::NameOfDefault(std::string_view resource) {
  const auto assets = MainAssetHolder::GetMainAssetHolder();
  // Without an asset holder the plain name is used, as for any other game.
  const bool isBrastow = assets && assets->GetGameName() == GameName::Brastow;
  // Only these two get the suffix: for Brastow, "default_shop_config" becomes
  // "default_shop_config_brastow", while "default_episode_config" stays as it is. A resource added
  // here needs a file under the longer name, or `GetValue` finds nothing and returns none.
  const bool hasOwn = resource == "default_shop_config" || resource == "default_level_chest_config";
  return JoinText(resource, isBrastow && hasOwn ? "_brastow" : "");
}

void VeskModels::WarnOfMissing(std::string_view name) {
  // Reached both when the file is missing and when its text can't be parsed. `GetValue` remembers
  // no failure, so each further request tries the file again and warns again.
  LogManager::LogWarningAll("The configuration ", name, " that ships with the game can't be read");
}

// Where the activated records are found.

std::shared_ptr<VeskBalanceConfig> VeskBalanceConfig::GetBalanceConfig() { return Remote<VeskBalanceConfig>(); }
std::shared_ptr<VeskDailyChallengeConfig> VeskDailyChallengeConfig::GetConfig() {
  return Remote<VeskDailyChallengeConfig>();
}
std::shared_ptr<VeskDynamicDifficultyConfig> VeskDynamicDifficultyConfig::GetDynamicDifficultyConfig() {
  return Remote<VeskDynamicDifficultyConfig>();
}
std::shared_ptr<VeskGeneralEconomyConfig> VeskGeneralEconomyConfig::GetConfig() {
  return Remote<VeskGeneralEconomyConfig>();
}
std::shared_ptr<VeskInterstitialConfig> VeskInterstitialConfig::GetInterstitialConfig() {
  return Remote<VeskInterstitialConfig>();
}
std::shared_ptr<VeskOfferPopupConfig> VeskOfferPopupConfig::GetConfig() { return Remote<VeskOfferPopupConfig>(); }
std::shared_ptr<VeskPiggyBankConfig> VeskPiggyBankConfig::GetConfig() { return Remote<VeskPiggyBankConfig>(); }
std::shared_ptr<VeskRewardedConfig> VeskRewardedConfig::GetRewardedConfig() { return Remote<VeskRewardedConfig>(); }
std::shared_ptr<VeskStreakConfig> VeskStreakConfig::GetConfig() { return Remote<VeskStreakConfig>(); }
std::shared_ptr<VeskTutorialConfig> VeskTutorialConfig::GetConfig() {
  return VeskClient::GetFeatureValue<VeskTutorialConfig>(Features::KeyTutorialConfig);
}
std::shared_ptr<VeskUserProfileConfig> VeskUserProfileConfig::GetUserProfileConfig() {
  return Remote<VeskUserProfileConfig>();
}

/// Players of an old test go without some features.
static bool IsLeftOut() {
  const Game& game = PlayedGame();
  // Either pointer may be null, and such a player keeps the features. Only a stored value of
  // exactly 1 leaves him out.
  return game.UserEntity && game.UserEntity->BalanceTestEntity && game.UserEntity->BalanceTestEntity->IsDefault == 1;
}
std::shared_ptr<VeskSeasonPassConfig> VeskSeasonPassConfig::GetSeasonConfig() {
  // Comes before the lookup, so these players get none even while a season is configured, and
  // callers have to cope with null.
  if (IsLeftOut()) return nullptr;
  return Remote<VeskSeasonPassConfig>();
}
std::shared_ptr<VeskFullTileRushConfig> VeskFullTileRushConfig::GetFullTileRushConfig() {
  if (IsLeftOut()) return nullptr;
  return VeskClient::GetFeatureValue<VeskFullTileRushConfig>(Features::KeyFullTileRushConfig);
}

}  // namespace quillon
