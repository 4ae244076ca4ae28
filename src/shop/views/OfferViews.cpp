/*
 * Fills the views that sell special offers and takes them away when their time window closes.
 * Initialize or Offer writes the tier's values and works out the window; the tick of each second
 * then rewrites the countdown and, at zero, closes the popup or hides the row or strip. The strip
 * also picks its tier from what was bought before, and notes a purchase under the start of the
 * window so that the same window doesn't sell twice. The super deal card has no countdown.
 */
#include "shop/views/OfferViews.h"

#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/core/Text.h"
#include "engine/scene/Object.h"
#include "events/FirebaseEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/BasePopup.h"
#include "popups/purchase/BaseSubOffer.h"
#include "rewards/AnimationHelper.h"
#include "rewards/Countdown.h"
#include "shop/catalogue/ShopData.h"

namespace quillon {

static void ShowOfferBadge(Object& badge, Text& words, const std::string& text) {
  badge.SetActive(!text.empty());
  words.SetContent(text);
}

void SpecialOfferPackageController::Initialize(Package package, SalePlace place) {
  ShopBasePackageController::Initialize(package, place);
  const auto* tier = package ? package->As<SpecialOfferData>() : nullptr;
  // A missing package, or one of another class, leaves the offer's own texts and window untouched.
  if (!tier) return;
  const VeskShopSpecialItemModel values = tier->GetValues();

  ShowOfferBadge(*Badge, *BadgeText, values.BadgeText);
  CoinCountText->SetContent(std::to_string(values.CoinAmount));
  for (const Ref<Text>& count : {MagnetCountText, LightBulbCountText, FanCountText})
    count->SetContent(JoinText("x", values.GameplayBoosterAmount));

  // Hidden first, then shown again by the first line that has time. With 3600 seconds of unlimited
  // life and 0 for the other three, the area shows one line; with four zeros it stays hidden.
  TimedRewardArea->SetActive(false);
  for (const auto& [text, seconds] : {std::pair(UnlimitedLifeText, values.UnlimitedLifeSeconds),
                                      std::pair(UnlimitedJokerText, values.UnlimitedJokerSeconds),
                                      std::pair(UnlimitedVacuumText, values.UnlimitedVacuumSeconds),
                                      std::pair(UnlimitedPlusOneText, values.UnlimitedPlusOneSeconds)}) {
    text->Owner().Parent()->SetActive(seconds > 0);
    if (seconds <= 0) continue;
    text->SetContent(AnimationHelper::GetDisplayStringFromSeconds(seconds, AnimationHelper::Days::AsHours));
    TimedRewardArea->SetActive(true);
  }

  window_ = OfferWindowAt(values, Game::CurrentTime());
  CountdownText->SetContent(CountdownWords(window_->SecondsLeft(Game::CurrentTime())));
}

void SpecialOfferPackageController::OnEvent(CommonEvents::UpdateTickSecond e) {
  ShopBasePackageController::OnEvent(e);
  if (!window_) return;
  const double left = window_->SecondsLeft(Game::CurrentTime());
  CountdownText->SetContent(CountdownWords(left));
  if (left > 0) return;
  // Emptied before closing, so that later ticks stop at the check above and the popup isn't closed
  // a second time.
  window_.reset();
  ParentPopup ? ParentPopup->ClosePopupClick(true) : Owner().SetActive(false);
}

void SpecialOfferBundleController::Initialize(const SpecialOfferUIData& look, Package package, SalePlace place) {
  Background->Sprite = look.BackgroundSprite;
  ClockBackground->Sprite = look.ClockAreaSprite;
  OfferSpecificImage->Sprite = look.OfferSpecificImage;
  OfferSpecificImage->SetNativeSize();
  BundleName->SetKey(look.BundleNameLocalizationKey);
  // The look is set first, then the inherited two-argument Initialize fills in the values. Of the
  // place, the two flags named here are handed on; ForcePopup is left at its default.
  Initialize(std::move(package), {.IsPopup = place.IsPopup, .IsMeta = place.IsMeta});
}

void SuperDealOffer::Initialize(Package package, SalePlace place) {
  ShopBasePackageController::Initialize(package, place);
  if (const auto* deal = package->As<SpecialOfferData>())
    CoinCountText->SetContent(std::to_string(deal->GetValues().CoinAmount));
}

// Strips.

bool AttachedSpecialOfferPackageController::Offer(const OfferTiers& tiers, SalePlace place, bool edit) {
  const ShopEntity& shop = *PlayedGame().ShopEntity;
  edit_ = edit;
  const TiersBought bought = FindTiersBought(shop, tiers);
  // Once the final tier has been bought it is the one offered again; before that it is the tier
  // after the highest bought. With tier 2 as the highest, tier 3 is looked up.
  const auto tier = bought.Final ? bought.Final : FindTier(tiers, bought.Highest + 1);
  if (!tier || !ShopData::Current()->IsOnSale(*tier)) return false;

  const VeskShopSpecialItemModel values = tier->GetValues();
  const double now = Game::CurrentTime();
  type_ = values.SpecialOfferType;
  window_ = OfferWindowAt(values, now);
  // The start of the window is the key under which a purchase was noted. If it was bought in the
  // window that starts at 1000, the strip is refused until a window with another start comes
  // round.
  if (!window_.Holds(now) || shop.IsOfferPurchasedForStartDate(type_, window_.Start)) return false;

  isOfferActive_ = true;
  OfferContainer->SetActive(true);
  ShowOfferBadge(*Badge, *BadgeText, values.BadgeText);
  CountdownText->SetContent(CountdownWords(window_.SecondsLeft(now)));
  SetDisplays(values);
  // At home ForcePopup is set as well; it travels with the place into the purchase request when
  // the button is clicked.
  Initialize(tier, {.IsPopup = place.IsPopup, .IsMeta = place.IsMeta, .ForcePopup = place.IsMeta});
  return true;
}

bool AttachedSpecialOfferPackageController::IsOfferDisabled() const { return !OfferContainer->IsActive(); }

void AttachedSpecialOfferPackageController::OnEvent(CommonEvents::UpdateTickSecond e) {
  ShopBasePackageController::OnEvent(e);
  if (!isOfferActive_) return;
  const double left = window_.SecondsLeft(Game::CurrentTime());
  CountdownText->SetContent(CountdownWords(left));
  if (left > 0) return;
  // Switched off first, so this closing step runs once and later ticks return early.
  isOfferActive_ = false;
  OfferContainer->SetActive(false);
  if (SubOffer) SubOffer->Disable(/*updateScrollView=*/true);
}

void AttachedSpecialOfferPackageController::OnEvent(ShopEvents::PurchaseResult e) {
  // Results reach this strip for other purchases too; it answers to a success of its own offer
  // type while it is active.
  if (!isOfferActive_ || !e.IsSuccess || e.SpecialOfferType != type_) return;
  // Must be the same start that Offer checks, or the offer could be sold again within this window.
  PlayedGame().ShopEntity->AddSpecialOfferPurchaseTime(type_, window_.Start);
  if (MorvelBase::IsGameplay())
    EventBus<FirebaseEvents::PurchaseSuccess>::Raise(
        {e.PackageID, e.AmountList, TriggerPrefix::Gameplay, e.TransactionID});
  if (!e.IsPopup || edit_) EventBus<MetaEvents::GoToHomePage>::Raise({});
  OfferContainer->SetActive(false);
}

bool AttachedLifePopupOffer::Initialize(bool edit) {
  // The first tier's level decides for the whole offer. The check for an empty list has to come
  // first, since front() needs an element.
  if (OfferDataList.empty() || PlayedGame().UserEntity->Level < OfferDataList.front()->GetValues().Level) return false;

  const VeskShopConfig* config = CurrentShopConfig();
  if (const std::int32_t id = OfferDataList.front()->ID; config && config->GetSpecialPackage(id))
    std::erase_if(OfferDataList, [&](const auto& tier) { return !config->GetSpecialPackage(id, tier->Tier); });

  const bool isHome = MorvelBase::IsMeta();
  if (!Offer(OfferDataList, {.IsPopup = true, .IsMeta = isHome}, edit)) return false;
  // Set after Offer has succeeded, so a strip that isn't shown leaves the trigger as it was.
  if (isHome) EventBus<FirebaseEvents::SetShopTrigger>::Raise({.Trigger = TriggerPrefix::RefillLivesMeta});
  return true;
}

}  // namespace quillon
