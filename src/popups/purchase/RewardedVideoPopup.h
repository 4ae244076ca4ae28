/*
 * Declares the popup that trades an ad for coins; Initialize must set the type before the player
 * watches, as the amount depends on it.
 */
#pragma once
#include "engine/ui/Text.h"
#include "events/SDKEvents.h"
#include "framework/popups/BasePopup.h"
#include "popups/WarningText.h"

namespace quillon {

/// Offers coins for watching an ad.
class RewardedVideoPopup : public BasePopup {
 public:
  using RewardedVideoPopupType = quillon::RewardedVideoPopupType;

  Ref<Text> coinCount;
  Ref<WarningText> warningContainer;
  using Members =
      Fields<BasePopup::Members, Field<&RewardedVideoPopup::coinCount>, Field<&RewardedVideoPopup::warningContainer>>;

  std::string GetName() const override { return "rewarded"; }
  void SetUpSample() override { Initialize(RewardedVideoPopupType::Shop); }

  void Initialize(RewardedVideoPopupType type);
  void ClickActionWatch();
  using Actions = Methods<BasePopup::Actions, Method<&RewardedVideoPopup::ClickActionWatch>>;

 private:
  // Static, so that it can pay without a living popup; the reference serves only to close one that
  // is still there.
  static void GiveReward(RewardedVideoPopupType type, Ref<RewardedVideoPopup> popup);

  // Holds only until Initialize puts in the type it was given.
  RewardedVideoPopupType activeRewardedVideoType_ = RewardedVideoPopupType::LevelWin;
};

}  // namespace quillon
