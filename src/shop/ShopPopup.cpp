/*
 * Runs the shop popup from opening to closing. Initialize announces the trigger, fills the list
 * and remembers whether a level was lost. The close and back buttons go through
 * CloseButtonClicked, which may put a rewarded video offer in the way of leaving empty-handed,
 * while a successful purchase goes straight to ClosePopupClick. Both ways end in the same
 * dismissal.
 */
#include "shop/ShopPopup.h"

#include "config/models/shop/VeskRewardedConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "events/SDKEvents.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/start/BoosterPurchasePopup.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "popups/purchase/RewardedVideoPopup.h"
#include "shop/list/ShopUIController.h"

namespace quillon {

void ShopPopup::Initialize(const ShopRequest& request, bool isLevelLost) {
  EventBus<MetaEvents::SetCoinUISorting>::Raise({.Forward = false});
  EventBus<FirebaseEvents::SetShopTrigger>::Raise({.Trigger = request.Trigger});
  ShopUIController->Initialize(request);
  isLevelLost_ = isLevelLost;
}

void ShopPopup::CloseButtonClicked() {
  const auto config = VeskRewardedConfig::GetRewardedConfig();
  // The config must be there, the offer enabled and the level reached; otherwise the shop just
  // closes.
  if (config && config->ShopOffer.IsEnabled && PlayedGame().UserEntity->Level >= config->ShopOffer.UnlockLevel) {
    PreventAutoPopup = true;
    EventBus<SDKEvents::TriggerRewardedVideoPopup>::Raise({.Type = RewardedVideoPopupType::Shop});
  }
  ClosePopupClick(true);
}

void ShopPopup::BackButtonAction() {
  if (!DisableBackButton) CloseButtonClicked();
}

void ShopPopup::ClosePopupClick(bool checkMute) {
  EventBus<CommonEvents::DismissBasePopup>::Raise(
      {.Popup = this, .DoNotSetBackground = isLevelLost_, .CheckMute = checkMute});
  // Comes after the dismissal has been raised, so that the manager is asked about the next popup
  // with this one already on its way out.
  PlayedGame().AutoPopupManager->IsNextPopupOpened();
}

void ShopPopup::OnEvent(ShopEvents::PurchaseResult e) {
  if (e.IsSuccess) ClosePopupClick(true);
}

// Hides or shows the list only; the popup itself stays open.
void ShopPopup::OnEvent(ShopEvents::ToggleShopPopup e) { ShopUIController->Owner().SetActive(!e.Hide); }

void ShopPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  const CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  // Takes back the Forward = false of Initialize, but only at home and with the booster purchase
  // popup still there. The manager may already be gone at this point, hence the null test.
  if (MorvelBase::IsMeta() && popups && popups->FindPopup<BoosterPurchasePopup>())
    EventBus<MetaEvents::SetCoinUISorting>::Raise({.Forward = true});
}

void ShopPopupView::OnCreated() {
  const auto holder = MainAssetHolder::GetPopupAssetHolder();
  // Without the asset holder the header and title keep the look they already have.
  if (!holder) return;
  Header->Sprite = holder->FullscreenHeaderBackground;
  Title->Style = holder->FullscreenTitleMaterial;
}

}  // namespace quillon
