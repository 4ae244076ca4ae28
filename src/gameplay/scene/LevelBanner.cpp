/*
 * Each call brings the ad banner up once the level has started and drops it when banners stop
 * being available, keeping its own flag in step with what the ad controller reports.
 */
#include "gameplay/scene/LevelBanner.h"

#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "services/MediationSDKController.h"
#include "services/SDKController.h"

namespace quillon {

static MediationSDKController* Ads() {
  const SDKController* services = SDKController::Instance();
  return services ? services->MediationSDKController.Get() : nullptr;
}

void LevelBanner::BannerUpdate(bool isStarted) {
  MediationSDKController* ads = Ads();
  // While a popup is open nothing changes, neither banner nor flag.
  if (!ads || !PopupManager::Instance() || PopupManager::IsAnyPopupActive()) return;
  const bool isAvailable = ads->IsBannerAvailable();
  if (isStarted && !isActive_ && ads->bannerAdReady && isAvailable) {
    ads->ShowBanner();
    isActive_ = true;
  } else if (isActive_ && !MorvelBase::IsGameplay()) {
    // Outside gameplay just the flag falls; the banner itself isn't hidden here.
    isActive_ = false;
  } else if (!isAvailable && (isActive_ || ads->bannerIsVisible)) {
    HideBanner();
  }
  // A banner that isn't visible by now counts as not shown, so the next call may ask for it again.
  if (!ads->bannerIsVisible) isActive_ = false;
}

void LevelBanner::HideBanner() {
  isActive_ = false;
  if (MediationSDKController* ads = Ads()) ads->HideBanner();
}

}  // namespace quillon
