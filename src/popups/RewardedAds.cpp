#include "popups/RewardedAds.h"

#include "engine/Run.h"
#include "events/FirebaseEvents.h"
#include "framework/core/LogManager.h"
#include "popups/WarningText.h"
#include "services/MediationSDKController.h"

namespace quillon {

void ReportRewardedOpportunity(std::string_view where) {
  LogManager::Log("[RewardedAdOpportunity] ", where);
  if (auto* ads = MediationSDKController::Instance()) ads->TrackEvent("rewarded_ad_opportunity");
}

bool IsRewardedAdAtHand(const std::string& trigger, const Ref<WarningText>& warning, const Ref<Object>& button) {
  const auto* ads = MediationSDKController::Instance();
  if (ads && ads->IsRewardedAdReady() && Run::Current().Platform().IsNetworkReachable) return true;
  EventBus<FirebaseEvents::RewardedNotReady>::Raise({trigger});
  if (warning) warning->ThrowInternetWarning((button ? *button : warning->Owner()).Place().Position());
  return false;
}

}  // namespace quillon
