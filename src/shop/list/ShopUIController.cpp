/*
 * Fills the shop's list with rows and keeps it up to date. Initialize stores the request, without
 * which the list is never built; later events go through Refresh to Rebuild, which stops a running
 * build and starts another. A build notes the running offers, lets Assortment choose the items and
 * makes a row from the template that fits each package. Builds spread over frames, so after each
 * wait they check that the object still exists.
 */
#include "shop/list/ShopUIController.h"

#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/core/Text.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/arranging/LayoutGroup.h"
#include "engine/ui/arranging/LayoutPass.h"
#include "framework/tweens/TweenSequenceController.h"
#include "popups/CombinedPopupManager.h"
#include "popups/GameViewHelper.h"
#include "seasonpass/SeasonLook.h"
#include "shop/OfferManager.h"
#include "shop/list/Assortment.h"
#include "shop/purchases/Grants.h"
#include "shop/views/OfferViews.h"
#include "shop/views/ShopSeasonPassController.h"

namespace quillon {

// The types are asked in a fixed order, so two results can be compared element by element to see
// whether an offer began, ended or moved to another tier.
static std::vector<std::shared_ptr<SpecialOfferData>> RunningOffers() {
  std::vector<std::shared_ptr<SpecialOfferData>> running;
  const CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  for (SpecialOfferType type : {SpecialOfferType::TrendyBundle, SpecialOfferType::MakeoverBundle}) {
    if (popups && popups->OfferManager && !popups->OfferManager->IsOfferDisabled(type) &&
        MainAssetHolder::GetMainAssetHolder()->SpecialOfferUIDatas.ContainsKey(type))
      running.push_back(popups->OfferManager->GetSpecialOffer(type));
  }
  return running;
}

void ShopUIController::Initialize(const ShopRequest& request) {
  // Without a catalogue the request is not stored either, so a later call can still do the work.
  if (request_ || !ShopData::Current()) return;
  request_ = request;
  if (CoinCountText) {
    CoinCountText->Fill = MainAssetHolder::GetCommonAssetHolder()->AltTextColor;
    GameViewHelper::UpdateCoinText(*CoinCountText, PlayedGame().MainCurrencyEntity->Coins, /*increment=*/false);
  }
  Rebuild(IsPopup ? Arrival::Animated : Arrival::First);
}

void ShopUIController::OnEvent(MetaEvents::InitializeMetaScrollViews) {
  Initialize({.IsMeta = true, .Trigger = ShopTriggerOfScreen()});
}

void ShopUIController::OnEvent(CommonEvents::CoinUpdated e) {
  if (CoinCountText && request_) GameViewHelper::UpdateCoinText(*CoinCountText, e.Coins, e.Increment);
}

void ShopUIController::OnEvent(CommonEvents::UpdateTickSecond) {
  // The shared pointers are compared, not their contents. A build under way is left to finish; if
  // the offers still differ, a later tick sees it.
  if (!IsPopup && Owner().IsActive() && !build_.IsRunning() && RunningOffers() != listedOffers_) Refresh();
}

void ShopUIController::OnEvent(FirebaseEvents::SetShopTrigger e) {
  if (!IsPopup && request_) request_->Trigger = e.Trigger;
}

/// A player who buys on the page is led back to the middle one, where the goods fly to their counters.
void ShopUIController::OnEvent(ShopEvents::PurchaseResult e) {
  if (!request_ || !Owner().IsActive()) return;
  // A purchase reported from a popup leads home only if the request has EditPage set and either
  // ForcePopup or this list's IsPopup holds. Any other one leads home from the page, but from the
  // popup only with ForcePopup. The list is refreshed even if the purchase failed.
  const bool leadsHome = e.IsPopup ? request_->EditPage && (e.ForcePopup || IsPopup) : e.ForcePopup || !IsPopup;
  if (e.IsSuccess && leadsHome) EventBus<MetaEvents::GoToHomePage>::Raise({});
  Refresh();
}

void ShopUIController::Refresh() {
  if (request_) Rebuild(Arrival::Plain);
}

// The rows.

void ShopUIController::Rebuild(Arrival arrival) {
  // Renewed before Build is called, because Build passes the current token of stopBuild_ on to the
  // slide and must find the new one there.
  const Token stop = stopBuild_.Renew();
  build_ = Build(arrival);
  build_.Under(stop);
}

Task<> ShopUIController::Build(Arrival arrival) {
  // Offers and the piggy bank hear of a purchase too, perhaps after this list.
  if (arrival == Arrival::Plain) co_await NextFrame();
  if (IsObjectDestroyed()) co_return;

  // Has to come before ChooseItems, which takes the offers from this member. The tick thus
  // compares with exactly what the list was made from.
  listedOffers_ = RunningOffers();
  const std::vector<ShopItem> items = ChooseItems();
  // Walks over a copy, so that destroying rows cannot disturb the loop.
  for (Object* row : std::vector(Content->Children().begin(), Content->Children().end())) row->Destroy();
  // A slide that was stopped halfway leaves the layout switched off.
  Content->Get<LayoutGroup>()->SetEnabled(true);
  for (const ShopItem& item : items) {
    AddRow(item.Package);
    // A list that somebody looks at is replaced at once, so that it stays where it was scrolled to.
    if (arrival != Arrival::First) continue;
    co_await NextFrame();
    if (IsObjectDestroyed()) co_return;
  }

  if (arrival == Arrival::Animated) co_await SlideRowsIn().Under(stopBuild_.Get());
  // Raised once, by the first build of the page that gets this far; one that was stopped earlier
  // leaves the flag unset for the next.
  if (!IsPopup && !std::exchange(isFirstInitCompleted_, true))
    EventBus<MetaEvents::ContentFirstInit>::Raise({.Index = 0});
}

std::vector<ShopItem> ShopUIController::ChooseItems() const {
  const Game& game = PlayedGame();
  const PiggyBankEntity& bank = game.RewardMechanicEntity->PiggyBank;
  Customer customer{.Purchases = *game.ShopEntity,
                    .IsInPopup = IsPopup,
                    .OwnsNoAds = game.UserEntity->NoAdsPurchased,
                    .CanBuyGoldPass = IsGoldPassOnSale(),
                    .CanOpenPiggyBank = bank.IsMInValueAchieved() && bank.CurrentPiggyPoint > 0};
  // Worked out anew for each build: with 900 required and 650 owned, 250 are missing. Once set,
  // even 0 counts as being in need.
  if (request_->IsCoinInsufficient)
    customer.CoinsMissing = request_->CoinAmountRequired - game.MainCurrencyEntity->Coins;

  customer.RunningOffers = listedOffers_;
  return Assortment(*ShopData::Current(), CurrentShopConfig(), customer);
}

Object& ShopUIController::TemplateFor(const ShopBasePackage& package) const {
  if (package.As<ShopSeasonPassPackage>()) return *BundleSeasonPassTemplate;
  if (package.As<SpecialOfferData>()) return *SpecialOfferTemplate;
  if (package.As<ShopPiggyBankPackage>()) return *PiggyBankOfferTemplate;
  if (package.As<ShopNoAdsPackage>()) return *RemoveAdsOfferTemplate;
  const auto* bundle = package.As<ShopBundlePackage>();
  // Coins, and any class not asked for above, get the coin row.
  if (!bundle) return *CoinOfferTemplate;

  const VeskShopBundleItemModel values = bundle->GetValues();
  if (values.IsSpecialOffer) return *OneTimeOfferTemplate;
  const auto& lines = values.BundleBoosterItemsExtra;
  // Only a bundle whose single extra is unlimited life counts; a second line of any kind makes it
  // an ordinary bundle.
  const bool isLives = lines.size() == 1 && lines[0].TimedBoosterType == TimedBoosterType::UnlimitedLife;
  return isLives ? *BundleOffer2Template : *BundleOffer1Template;
}

void ShopUIController::AddRow(const ShopData::Package& package) {
  Object& row = Instantiate(TemplateFor(*package), Content.Get());
  row.SetName(JoinText("Package", package->ID));
  if (auto* pass = row.Get<ShopSeasonPassController>()) {
    pass->Initialize(*this, PlayedGame().ActiveSeason, {.IsPopup = IsPopup, .IsMeta = true});
  } else if (const auto* tier = package->As<SpecialOfferData>()) {
    // RunningOffers lets in only types that have an entry here, so the lookup finds one.
    const SpecialOfferUIData& look =
        MainAssetHolder::GetMainAssetHolder()->SpecialOfferUIDatas.At(tier->SpecialOfferType);
    row.Get<SpecialOfferBundleController>()->Initialize(look, package, {.IsMeta = true});
  } else if (package->As<ShopPiggyBankPackage>()) {
    row.Get<ShopBasePackageController>()->Initialize(package, {.IsMeta = true, .ForcePopup = true});
  } else {
    row.Get<ShopBasePackageController>()->Initialize(package, {.IsPopup = IsPopup, .IsMeta = request_->IsMeta});
  }
}

/// The steps of the loop add up to no move at all, so each row ends where the layout has put it.
Task<> ShopUIController::SlideRowsIn() {
  constexpr float delayBetweenRows = 0.03f;
  // Only the first child is hidden. The row itself stays active, so the layout can still give it
  // its place.
  for (Object* row : Content->Children()) row->Children().front()->SetActive(false);
  co_await NextFrame();
  if (IsObjectDestroyed()) co_return;

  LayoutPass::RebuildNow(*Content);
  // Off while the rows move, or the layout could put them back in their places during the slide.
  Content->Get<LayoutGroup>()->SetEnabled(false);
  AnimationItem& slide = *ShopArrivalLoop->AnimationItems.At("moveleft");
  // The step belongs to a shared asset and keeps the delay of the last run. From 0, three rows get
  // 0, 0.03 and 0.06, and 0.09 is left behind.
  slide.Delay = 0;
  Sequence last;
  for (Object* row : Content->Children()) {
    row->Children().front()->SetActive(true);
    last = row->Get<TweenSequenceController>()->StartLoop(*ShopArrivalLoop, row);
    slide.Delay += delayBetweenRows;
  }
  // The last row has the longest delay in the same loop, so waiting for it covers the others.
  co_await last;
  if (!IsObjectDestroyed()) Content->Get<LayoutGroup>()->SetEnabled(true);
}

}  // namespace quillon
