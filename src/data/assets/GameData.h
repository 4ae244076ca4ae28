#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "data/assets/MetaEditSetting.h"
#include "data/assets/RewardProbability.h"
#include "data/levels/LevelData.h"
#include "engine/core/Math.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

/// What designers tune: the size of the board, prices, first balances, and much else.
struct GameData {
  // The board.
  std::vector<float> MiddleUIMargin;  ///< how much narrower and lower it is than the room for it, in units of the world
  std::int32_t ColumnCount = 0;       ///< in tiles
  std::int32_t RowCount = 0;
  std::int32_t TileCollectionAreaCapacity = 0;  ///< slots of the tray, without the extra one
  float DistanceBetweenPoints = 0;              ///< of two slots, in units of the world
  float PlusOneModifier = 0;                    ///< how large tiles in the tray are once it has the extra slot

  // Lives, which nobody spends, and what a new player has.
  std::int32_t MaxLives = 0;
  float SecondsPerLife = 0;
  std::int32_t LifePrice = 0;
  std::int32_t InitialCoin = 0;  ///< until the remote configuration is there, whose `StartingCoin` counts
  std::int32_t InitialStar = 0;

  // Playing on after a loss.
  std::int32_t PlayOnInitialPrice = 0;
  std::int32_t PlayOnPriceIncrease = 0;
  std::int32_t PlayOnMaxPrice = 0;

  // Rewards.
  /// What the level editor suggests. A win pays what `VeskGeneralEconomyConfig` says.
  SerializableDictionary<LevelData::LevelType, std::int32_t> LevelTypeCoinRewards;
  std::int32_t LuckyChartStartLevel = 0;  ///< of `LevelWinPopupV2`, which nothing in this game opens
  // Nothing in this game reads these two.
  Asset<ProbabilityRewardMechanicData> LevelRewardChestData;
  std::vector<Asset<ProbabilityRewardMechanicData>> DailyRewardChestDataList;

  // Home.
  float MetaCharacterScale = 0;
  std::vector<MetaEditSetting> MetaEditSettings;
  std::int32_t RevealLikeIncreaseDurationSeconds = 0;

  // Texts and addresses.
  std::string TermsText;  ///< with links to "termsofservice" and "privacypolicy"
  std::string TermsTextIos;
  std::string TermsOfServicesUrl;
  std::string PrivacyPolicyUrl;
  std::string TermsOfServicesUILink;
  std::string PrivacyPolicyUILink;
  std::string IosMarketUrl;
  std::string AndroidMarketUrl;
  std::string SupportBody;
  std::string Email;

  // Popups that open by themselves.
  std::vector<std::int32_t> RateUsLevels;  ///< three at least; the list of `VeskGeneralEconomyConfig` comes first
  std::int32_t ConsecutiveAutoPopupLimit = 0;

  using Members =
      Fields<Field<&GameData::MiddleUIMargin>, Field<&GameData::ColumnCount>, Field<&GameData::RowCount>,
             Field<&GameData::TileCollectionAreaCapacity>, Field<&GameData::DistanceBetweenPoints>,
             Field<&GameData::PlusOneModifier>, Field<&GameData::MaxLives>, Field<&GameData::SecondsPerLife>,
             Field<&GameData::LifePrice>, Field<&GameData::InitialCoin>, Field<&GameData::InitialStar>,
             Field<&GameData::PlayOnInitialPrice>, Field<&GameData::PlayOnPriceIncrease>,
             Field<&GameData::PlayOnMaxPrice>, Field<&GameData::LevelTypeCoinRewards>,
             Field<&GameData::LuckyChartStartLevel>, Field<&GameData::LevelRewardChestData>,
             Field<&GameData::DailyRewardChestDataList>, Field<&GameData::MetaCharacterScale>,
             Field<&GameData::MetaEditSettings>, Field<&GameData::RevealLikeIncreaseDurationSeconds>,
             Field<&GameData::TermsText>, Field<&GameData::TermsTextIos>, Field<&GameData::TermsOfServicesUrl>,
             Field<&GameData::PrivacyPolicyUrl>, Field<&GameData::TermsOfServicesUILink>,
             Field<&GameData::PrivacyPolicyUILink>, Field<&GameData::IosMarketUrl>, Field<&GameData::AndroidMarketUrl>,
             Field<&GameData::SupportBody>, Field<&GameData::Email>, Field<&GameData::RateUsLevels>,
             Field<&GameData::ConsecutiveAutoPopupLimit>>;
};

}  // namespace quillon
