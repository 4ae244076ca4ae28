#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "events/EventPayload.h"
#include "events/kinds/InterstitialTriggerType.h"

namespace quillon {

struct AnalyticsEntity;
struct FpsEntity;

enum class RewardedVideoPopupType : std::int32_t { LevelWin, Shop };

/// Ads and other services outside the game.
struct SDKEvents {
  // Asking for ads.
  struct ShowInterstitial {
    std::int32_t DelayMs = 0;
    // Nobody reads these two.
    bool IsMeta = false;
    bool IsRewarded = false;
    InterstitialTriggerType TriggerType{};
  };
  struct ShowRewarded {
    std::string Trigger;
    EventCallback<bool> RewardResultAction;  ///< told whether the reward was earned
  };
  struct TriggerRewardedVideoPopup {
    RewardedVideoPopupType Type{};
  };

  // What became of them.
  struct InterstitialShown {
    std::string AdNetwork;
    double Revenue = 0;
    double LifetimeRevenue = 0;
  };
  struct InterstitialHidden {};
  struct RewardedAdShown {
    std::string AdNetwork;
    double Revenue = 0;
    double LifetimeRevenue = 0;
    std::string AdUnitID;  ///< nobody reads it
  };
  struct RewardedAdEarned {};
  /// Only popups that nothing opens read what it says.
  struct RewardedAdDismissed {
    std::string Trigger;
    std::string AdNetwork;
    double Revenue = 0;
    std::string AdUnitID;
  };
  struct RewardedAdFailedToShown {};
  /// An ad that fills the screen takes the focus, or gives it back.
  struct HapticStatusChange {
    bool HasFocused = false;
  };

  // Bookkeeping.
  struct AnalyticsEntityLoaded {
    std::shared_ptr<quillon::AnalyticsEntity> AnalyticsEntity;
  };
  /// Nobody hears it.
  struct SaveAnalyticsCompleted {
    std::shared_ptr<quillon::AnalyticsEntity> AnalyticsEntity;
    bool IsTester = false;
  };
  struct SessionSummaryEvent {
    std::int64_t LastSessionTime = 0;  ///< in seconds
  };
  struct FpsCalculated {
    std::shared_ptr<quillon::FpsEntity> FpsEntity;
  };
  struct FcmTokenFetched {
    std::string FCMToken;
  };
  /// The question whether ads may know the player is answered. Nothing in this game asks it.
  struct IosIdfaResponded {};
};

}  // namespace quillon
