#pragma once
#include <map>
#include <optional>
#include <span>
#include <string>

#include "config/models/shop/VeskAdsConfigs.h"

namespace quillon {

struct UserEntity;

/// All that decides whether an ad may fill the screen now.
struct InterstitialPacing {
  const UserEntity* Player = nullptr;
  bool IsTutorial = false;
  std::span<const InterstitialModel> Models;
  /// Seconds of play since each kind of moment last brought an ad.
  std::map<InterstitialTriggerType, float> Timers;
  std::int32_t PaidAds = 0;  ///< in this run: the first ones wait longer
  bool IsLoaded = false;
  bool IsServiceUp = false;

  /// None for a kind of moment that brings no ads.
  const InterstitialModel* ModelOf(InterstitialTriggerType trigger) const;
  /// None if it may. Otherwise why not, for the log; empty for what isn't worth a line.
  std::optional<std::string> Refusal(InterstitialTriggerType trigger) const;
};

}  // namespace quillon
