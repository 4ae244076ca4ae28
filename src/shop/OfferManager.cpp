/*
 * Builds the special offers on creation and then hands them whatever the game reports. OnCreated
 * fills the list, OnStarted starts each offer, and afterwards the tick of every second updates all
 * of them, while a popup check or a purchase result reaches only an offer of the matching type.
 * The public questions share one lookup, so an offer that was not built answers as disabled,
 * without data and with no time left.
 */
#include "shop/OfferManager.h"

#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "engine/scene/Object.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void OfferManager::OnCreated() {
  MorvelSubscriber::OnCreated();
  Owner().Get<CombinedPopupManager>()->OfferManager = *this;
  const Game& game = PlayedGame();
  for (SpecialOfferType type : {SpecialOfferType::TrendyBundle, SpecialOfferType::MakeoverBundle}) {
    // A bundle without tiers gets no offer at all, so Find returns null for its type and
    // IsOfferDisabled says true.
    if (!OfferDatas[type].empty())
      offers_.push_back(std::make_unique<SpecialOffer>(TieredOffer{type, OfferDatas[type], PurchaserDatas[type]}));
  }
  offers_.push_back(std::make_unique<SuperDealSpecialOffer>());

  using enum SpecialOfferPopupLabel;
  // All three labels are announced, even that of a bundle which was skipped above for want of
  // tiers.
  game.MetaEntity->AddOffers({TrendyBundlePopup, MakeoverBundlePopup, SuperDealPopup});
  game.MetaEntity->IncreaseSessionCount();
}

void OfferManager::OnStarted() {
  for (const auto& offer : offers_) offer->Start();
}

void OfferManager::OnDestroyed() {
  offers_.clear();
  MorvelSubscriber::OnDestroyed();
}

BaseSpecialOffer* OfferManager::Find(SpecialOfferType type) const {
  for (const auto& offer : offers_) {
    if (offer->Type == type) return offer.get();
  }
  return nullptr;
}

// The null test has to come first, because the second Find is dereferenced.
bool OfferManager::IsOfferDisabled(SpecialOfferType type) const { return !Find(type) || Find(type)->IsDisabled(); }

std::shared_ptr<SpecialOfferData> OfferManager::GetSpecialOffer(SpecialOfferType type) const {
  return Find(type) ? Find(type)->CurrentOfferData : nullptr;
}

double OfferManager::GetSpecialOfferTimeLeft(SpecialOfferType type) const {
  return Find(type) ? Find(type)->GetCountdown() : 0;
}

void OfferManager::OnEvent(CommonEvents::UpdateTickSecond) {
  for (const auto& offer : offers_) offer->Update();
}

void OfferManager::OnEvent(MetaEvents::CheckSpecialOfferAutoPopup e) {
  for (const auto& offer : offers_) {
    if (PopupLabelOf(offer->Type) == e.Type) offer->CheckSpecialOfferAutoPopup(*e.Popup);
  }
}

void OfferManager::OnEvent(ShopEvents::PurchaseResult e) {
  if (BaseSpecialOffer* offer = Find(e.SpecialOfferType)) offer->PurchaseResult(e);
}

}  // namespace quillon
