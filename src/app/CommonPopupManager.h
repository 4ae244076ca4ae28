#pragma once
#include <memory>
#include <string>

#include "events/SDKEvents.h"
#include "events/ShopEvents.h"
#include "framework/popups/PopupManager.h"

namespace quillon {

class FeatureGenericPopupBase;
struct DownloadRequest;
struct ShopRequest;
struct SpecialOfferData;

/// A popup manager with the openers that every scene has. The body of each stands beside its popup.
class CommonPopupManager : public PopupManager,
                           public IEventReceiver<MetaEvents::OpenLevelStartPopup>,
                           public IEventReceiver<ShopEvents::PurchaseResult>,
                           public IEventReceiver<ShopEvents::TriggerLoadingPopup>,
                           public IEventReceiver<ShopEvents::DismissLoadingPopup>,
                           public IEventReceiver<CommonEvents::OpenTermsOfServicesPopup>,
                           public IEventReceiver<CommonEvents::OpenPrivacyPolicyPopup>,
                           public IEventReceiver<ShopEvents::OpenSeasonPassPurchaseSuccessPopup>,
                           public IEventReceiver<MetaEvents::OpenSeasonPassGenericPopup>,
                           public IEventReceiver<SDKEvents::TriggerRewardedVideoPopup> {
 public:
  static CommonPopupManager* Instance() { return dynamic_cast<CommonPopupManager*>(PopupManager::Instance()); }

  // Levels and their content. Nothing in this game opens the first two.
  void ShowLevelStartPopup(bool restart, bool nextLevel, bool crush);
  static void ShowPreBoosterPopupStatic(PreBoosterType type, bool restart);
  void OpenDownloadPopup(const DownloadRequest& request);
  void OpenFeaturePopup(const FeatureGenericPopupBase& popupTemplate, const PopupOpening& opening,
                        const BasePopup::PopupCallback& callback);

  // The shop and its offers.
  void ShowShopPopup(const ShopRequest& request);
  static void ShowShopPopupStatic(const ShopRequest& request);
  void OpenSpecialOfferPopup(SpecialOfferType type, std::shared_ptr<SpecialOfferData> offerData, bool isUserClick);
  /// Lets the super deal open by itself, once after each of certain numbers of ads.
  void QueueSuperDealPopup();

  // Purchases and ads.
  void ShowPurchaseFailurePopup();  ///< nothing in this game does
  void ShowNotEnoughCosmeticCurrencyPopup();
  /// Answers the new popup, for whoever closes it again.
  BasePopup* ShowInterstitialLoadingScreen();

 protected:
  void OnEvent(MetaEvents::OpenLevelStartPopup e) override;
  void OnEvent(ShopEvents::PurchaseResult e) override;
  void OnEvent(ShopEvents::TriggerLoadingPopup) override;
  void OnEvent(ShopEvents::DismissLoadingPopup) override;
  void OnEvent(CommonEvents::OpenTermsOfServicesPopup) override;
  void OnEvent(CommonEvents::OpenPrivacyPolicyPopup) override;
  void OnEvent(ShopEvents::OpenSeasonPassPurchaseSuccessPopup) override;
  void OnEvent(MetaEvents::OpenSeasonPassGenericPopup e) override;
  void OnEvent(SDKEvents::TriggerRewardedVideoPopup e) override;

 private:
  void ShowPurchaseSuccessPopup();
  void CloseLoadingPopup();

  std::int32_t adsBeforeSuperDeal_ = 0;  ///< when it last opened by itself
  Task<> ReopenSeasonPass();
};

}  // namespace quillon
