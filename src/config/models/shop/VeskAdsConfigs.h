#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"
#include "events/kinds/GameScreenType.h"
#include "events/kinds/InterstitialTriggerType.h"

namespace quillon {

/// How often one ad network's banner is changed.
struct BannerNetworkConfig {
  std::string AdNetworkName;
  std::int32_t NetworkRefreshRate = 0;  ///< in seconds

  using Members =
      Fields<Field<&BannerNetworkConfig::AdNetworkName>, SecondsField<&BannerNetworkConfig::NetworkRefreshRate>>;
};

/// Where banners show, and how often they change.
struct VeskBannerConfig {
  std::vector<GameScreenType> BannerActiveScreens;
  std::int32_t BannerRefreshRateSeconds = 0;
  std::int32_t MinimumLevel = 0;
  bool LegalRefresh = false;
  std::vector<BannerNetworkConfig> NetworkConfigList;

  using Members =
      Fields<Field<&VeskBannerConfig::BannerActiveScreens>, SecondsField<&VeskBannerConfig::BannerRefreshRateSeconds>,
             CountField<&VeskBannerConfig::MinimumLevel>, Field<&VeskBannerConfig::LegalRefresh>,
             Field<&VeskBannerConfig::NetworkConfigList>>;
};

/// One moment for an ad that fills the screen.
struct InterstitialModel {
  InterstitialTriggerType Type{};
  std::int32_t UnlockLevel = 0;
  std::vector<std::int32_t> TriggerCaps;                ///< seconds of play before the first ad, the second, and so on
  std::vector<InterstitialTriggerType> SharedCapTypes;  ///< the moments whose waits begin anew with an ad

  using Members = Fields<Field<&InterstitialModel::Type>, CountField<&InterstitialModel::UnlockLevel>,
                         SecondsField<&InterstitialModel::TriggerCaps>, Field<&InterstitialModel::SharedCapTypes>>;
};

/// When ads fill the screen.
struct VeskInterstitialConfig {
  bool IsDefault = false;
  bool IgnoreFirstSession = false;
  std::vector<quillon::InterstitialModel> InterstitialModels;

  using Members = Fields<Field<&VeskInterstitialConfig::IsDefault>, Field<&VeskInterstitialConfig::IgnoreFirstSession>,
                         Field<&VeskInterstitialConfig::InterstitialModels>>;
  std::string_view DefaultResource() const { return "default_interstitial_config"; }

  /// None before the remote configuration has begun.
  static std::shared_ptr<VeskInterstitialConfig> GetInterstitialConfig();
};

/// What is reported to those who measure advertising.
struct VeskAppsflyerEventsToSend {
  std::vector<std::int32_t> levelCompleted;  ///< the levels whose end is

  using Members = Fields<Field<&VeskAppsflyerEventsToSend::levelCompleted>>;
};
struct VeskAppsflyerConfig {
  bool IsDefault = false;
  VeskAppsflyerEventsToSend eventsToSend;

  using Members = Fields<Field<&VeskAppsflyerConfig::IsDefault>, Field<&VeskAppsflyerConfig::eventsToSend>>;
  std::string_view DefaultResource() const { return "default_appsflyer_config"; }
};

}  // namespace quillon
