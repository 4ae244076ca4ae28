/*
 * Decides whether a rewarded ad can be offered, asks for it to be shown and tells the player when
 * none comes. Both the check beforehand and a failure afterwards end in TellNotReady, so analytics
 * and the warning are the same in either case.
 */
#include "popups/RewardedAds.h"

#include "engine/Run.h"
#include "events/FirebaseEvents.h"
#include "events/SDKEvents.h"
#include "framework/core/LogManager.h"
#include "popups/WarningText.h"
#include "services/MediationSDKController.h"

namespace quillon {

void ReportRewardedOpportunity(std::string_view where) {
  LogManager::Log("[RewardedAdOpportunity] ", where);
  if (auto* ads = MediationSDKController::Instance()) ads->TrackEvent("rewarded_ad_opportunity");
}

static void TellNotReady(const std::string& trigger, const Ref<WarningText>& warning, const Ref<Object>& button) {
  EventBus<FirebaseEvents::RewardedNotReady>::Raise({trigger});
  if (warning) warning->ThrowInternetWarning((button ? *button : warning->Owner()).Place().Position());
}

bool IsRewardedAdAtHand(const std::string& trigger, const Ref<WarningText>& warning, const Ref<Object>& button) {
  const auto* ads = MediationSDKController::Instance();
  if (ads && ads->IsRewardedAdReady() && Run::Current().Platform().IsNetworkReachable) return true;
  TellNotReady(trigger, warning, button);
  return false;
}

namespace {

/// Hears, before the answer to a request comes, that its ad failed to appear.
struct Failure : IEventReceiver<SDKEvents::RewardedAdFailedToShown> {
  Failure() { EventBus<>::Register(*this); }
  void OnEvent(SDKEvents::RewardedAdFailedToShown) override { HasHappened = true; }
  bool HasHappened = false;
};

}  // namespace

void ShowRewardedAd(std::string trigger, std::function<void(bool isEarned)> end, Ref<WarningText> warning,
                    Ref<Object> button) {
  // The Failure is made, and so registered, before the request below is raised, and the answer
  // keeps it alive. It is shared because a std::function may copy the lambda, and all copies must
  // see the same flag. `end` gets isEarned unchanged, whether the ad failed or not.
  auto answer = [=, failure = std::make_shared<Failure>()](bool isEarned) {
    if (failure->HasHappened) TellNotReady(trigger, warning, button);
    end(isEarned);
  };
  EventBus<SDKEvents::ShowRewarded>::Raise({.Trigger = trigger, .RewardResultAction = answer});
}

}  // namespace quillon
