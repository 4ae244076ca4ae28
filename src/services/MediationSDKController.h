#pragma once
#include <string>

#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

/// Shows ads at the right moments. There are none yet.
class MediationSDKController : public MorvelSingletonSubscriber<MediationSDKController> {
 public:
  // The banner.
  bool bannerAdReady = false;
  bool bannerIsVisible = false;
  /// Whether the player is to see one here at all.
  static bool IsBannerAvailable() { return false; }
  /// The height of the world to keep free for a banner.
  static float GetBannerOffset(bool /*includeSafeArea*/) { return 0; }
  /// If it is available.
  virtual void ShowBanner() {}
  virtual void HideBanner() {}

  virtual bool IsRewardedAdReady() const { return false; }

  /// Counts something for the ad service.
  virtual void TrackEvent(const std::string& /*name*/) {}
};

}  // namespace quillon
