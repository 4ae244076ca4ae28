#pragma once
#include "engine/core/Task.h"
#include "events/CommonEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Has the store ask the player for a review, three times at most. It shows nothing itself.
class NativeRateUsPopup : public MorvelSubscriber, public IEventReceiver<CommonEvents::OpenRateUsNativePopup> {
  void OnEvent(CommonEvents::OpenRateUsNativePopup e) override;
  Task<> ShowAndroidRateUsPopup(float delay);
  /// Tells whether the store is ready to ask. While the game starts, the store is given a moment first.
  Task<bool> InitAndroidReviewFlow(bool isInit);
  Task<> StartAndroidReviewFlow(float delay);

  bool hasReviewInfo_ = false;  ///< from a request, until the launch
};

}  // namespace quillon
