/*
 * Requests a review from the store and then launches it, in answer to the event that asks for the
 * question. The flag hasReviewInfo_ links the two halves: a request that succeeds sets it and a
 * launch uses it up, so each launch needs a successful request before it. Only a launch that
 * reports no error is counted against the player's limit.
 */
#include "popups/settings/NativeRateUsPopup.h"

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "home/HomeAtRest.h"
#include "outside/OutsideServices.h"
#include "outside/StoreReview.h"
#include "popups/settings/RateUsRule.h"

namespace quillon {

void NativeRateUsPopup::OnEvent(CommonEvents::OpenRateUsNativePopup e) {
  // A count of 2 still passes and 3 doesn't. Without the player's records there is no count to go
  // by, so nothing is asked.
  if (!PlayerReviews() || PlayerReviews()->ReviewRequestCount > 2) return;
  // After the game's own question the delay is -1, which skips both waits in
  // StartAndroidReviewFlow; otherwise half a second passes first.
  if (Run::Current().Platform().IsNetworkReachable)
    ShowAndroidRateUsPopup(e.IsAfterPrePopup ? -1 : 0.5f).Under(LifeToken());
}

Task<> NativeRateUsPopup::ShowAndroidRateUsPopup(float delay) {
  try {
    if (co_await InitAndroidReviewFlow(/*isInit=*/false)) co_await StartAndroidReviewFlow(delay);
  } catch (const std::exception& failure) {
    Log::Error("OpenRateUsPopup exception ", failure.what());
  }
}

Task<bool> NativeRateUsPopup::InitAndroidReviewFlow(bool isInit) {
  // A request whose launch was called off because of a level is still good here.
  if (hasReviewInfo_) co_return true;
  if (isInit) co_await Seconds(2);
  // The store answers through a callback, and the completion makes that something to await. An
  // empty string means success.
  const Completion<std::string> answer;
  OutsideServices::Current().Review->Request([answer](const std::string& error) { answer.Set(error); });
  const std::string error = co_await answer;
  hasReviewInfo_ = error.empty();
  if (hasReviewInfo_) {
    LogManager::Log("InitGoogleReview success ");
  } else {
    LogManager::LogWarning("InitGoogleReview failed ", error);
  }
  co_return hasReviewInfo_;
}

Task<> NativeRateUsPopup::StartAndroidReviewFlow(float delay) {
  if (delay > 0) {
    co_await Seconds(delay);
    // A player who hasn't asked for it reads first what else has come, like a tooltip.
    co_await UntilHomeRests();
  }
  // Looked at after the waits, since a level can have started meanwhile. Leaving here keeps
  // hasReviewInfo_ for the next call.
  if (CombinedSceneController::IsLevelOnScreen()) co_return;  // the player hasn't waited for the store
  // The flag is cleared before the launch, so that after a failed one the next call makes a new
  // request.
  if (!std::exchange(hasReviewInfo_, false) || !PlayerReviews()) co_return;
  const Completion<std::string> answer;
  OutsideServices::Current().Review->Launch([answer](const std::string& error) { answer.Set(error); });
  const std::string error = co_await answer;
  if (error.empty()) {
    PlayerReviews()->IncreaseReviewRequestCount();
  } else {
    LogManager::LogWarning("launchFlowOperation error: ", error);
  }
}

}  // namespace quillon
