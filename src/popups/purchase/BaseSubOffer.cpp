/*
 * Runs the life of one strip: its action and view are stored first, then it can be shown and
 * filled, and hiding it also destroys it.
 */
#include "popups/purchase/BaseSubOffer.h"

#include "popups/purchase/SubOfferView.h"

namespace quillon {

void BaseSubOffer::InitializeActions(SubOfferAction initializeAction, SubOfferView& view) {
  initializeAction_ = std::move(initializeAction);
  subOfferView_ = view;
}

void BaseSubOffer::InitializeSubOffer() {
  // Calling an empty std::function would throw, so a strip without an action is left unfilled.
  if (initializeAction_) initializeAction_(*this);
}

void BaseSubOffer::Enable() {
  UIContainer->SetActive(true);
  InitializeSubOffer();
}

void BaseSubOffer::Disable(bool updateScrollView) {
  UIContainer->SetActive(false);
  DestroyAction(updateScrollView);
}

void BaseSubOffer::DestroyAction(bool updateScrollView) {
  Owner().Destroy();  // first, so that the pager counts it no more
  if (!subOfferView_) return;
  subOfferView_->RemoveSubOffer(*this);
  if (updateScrollView) subOfferView_->UpdateScrollView();
}

}  // namespace quillon
