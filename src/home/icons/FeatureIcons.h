#pragma once

#include "engine/ui/Image.h"
#include "home/icons/BaseHomeIcon.h"
#include "popups/WarningText.h"

namespace quillon {

/// Offers coins for an ad, every few wins.
class RewardedVideoIcon : public BaseHomeIconOuter, public IEventReceiver<MetaEvents::MetaDataInitialized> {
 public:
  /// Shows or hides the icon, and tells which.
  bool CheckUnlock();
  Task<IconInitResponse> InitAction(IconTurn) override { co_return IconInitResponse::Continue; }

 private:
  void OnEvent(MetaEvents::MetaDataInitialized) override { CheckUnlock(); }
  void OnEvent(MetaEvents::MetaPageEnabled) override { CheckUnlock(); }
};

/// Shows the ad, pays for it, and goes.
class RewardedVideoInner : public BaseHomeIconInner, public IEventReceiver<MetaEvents::MetaDataInitialized> {
 public:
  Ref<Text> CoinCount;
  Ref<WarningText> Warning;

  using Members = Fields<Field<&RewardedVideoInner::CoinCount>, Field<&RewardedVideoInner::Warning>>;

  void SetName() override { IconName = "RewardedVideo"; }
  void ClickActionIcon() override;
  void ClickActionWatch();
  void RewardResultAction(bool earned);

 private:
  void OnEvent(MetaEvents::MetaDataInitialized) override;
};

/// The player's own picture, once there are ranks to appear in. It leads to the profile.
class ProfileIconOuter : public MorvelSubscriber,
                         public IEventReceiver<MetaEvents::ActiveSeasonStatusChange>,
                         public IEventReceiver<MetaEvents::SeasonFinished>,
                         public IEventReceiver<MetaEvents::LeaderboardNameChangeSuccessful> {
 public:
  Ref<Object> InnerParent;
  Ref<Image> ProfileImage;
  Ref<Image> FrameImage;
  Ref<Object> FrameShine;

  using Members = Fields<Field<&ProfileIconOuter::InnerParent>, Field<&ProfileIconOuter::ProfileImage>,
                         Field<&ProfileIconOuter::FrameImage>, Field<&ProfileIconOuter::FrameShine>>;

  void CheckForEligibility();
  void SetProfileImage();
  void ProfileClick();
  using Actions = Methods<Method<&ProfileIconOuter::ProfileClick>>;

  void OnEnabled() override;

 private:
  void OnEvent(MetaEvents::ActiveSeasonStatusChange) override { SetProfileImage(); }
  void OnEvent(MetaEvents::SeasonFinished) override { SetProfileImage(); }
  void OnEvent(MetaEvents::LeaderboardNameChangeSuccessful) override { SetProfileImage(); }
};

/// What the icons of special offers share.
class BaseOfferIconOuter : public BaseHomeIconOuter, public IEventReceiver<MetaEvents::CheckSpecialOfferAutoPopup> {
 public:
  /// Whether the icon itself should queue the offer's popup. Always false, and nothing asks: `AskSpecialOffers` in
  /// popups/SelfOpening.cpp has them queued.
  static bool CheckVeskOfferPopupConfigValidity(TriggerPoint triggerPoint, SpecialOfferPopupLabel offerType,
                                                bool& checkPrevious);
  static void ResetPopupCheckCounts(SpecialOfferPopupLabel offerType);

 protected:
  void OnEvent(MetaEvents::CheckSpecialOfferAutoPopup) override {}
};

}  // namespace quillon
