/*
 * Keeps strips in sorted order, a page each, and lets the dots show how many there are and which
 * one is current. Filling comes before the layout and the dots, so strips that drop out while
 * being filled are no longer counted.
 */
#include "popups/purchase/SubOfferView.h"

#include "engine/scene/Instantiate.h"
#include "framework/utils/UtilsList.h"

namespace quillon {

void SubOfferView::OnCreated() {
  MorvelSubscriber::OnCreated();
  HorizontalPager->PageChanged.Add([this](int page) { OnScrollValueChangedChangeDotSprites(page); }, this);
}

BaseSubOffer& SubOfferView::AddSubOffer(const BaseSubOffer& stripTemplate,
                                        BaseSubOffer::SubOfferAction initializeAction) {
  BaseSubOffer& strip = Instantiate(stripTemplate, ScrollContent.Get());
  strip.InitializeActions(std::move(initializeAction), *this);
  // The place in the sorted list is also the place among the siblings, which keeps the pages in
  // the order of subOffers_.
  strip.Owner().SetSiblingIndex(UtilsList::InsertSorted(subOffers_, strip));
  return strip;
}

void SubOfferView::Initialize() {
  for (const Ref<BaseSubOffer>& strip : std::vector(subOffers_)) strip->Enable();  // one may take itself out
  UpdateScrollView();
  OnScrollValueChangedChangeDotSprites(0);
}

void SubOfferView::UpdateScrollView() {
  HorizontalPager->LayOut();
  for (std::size_t i = 0; i < DotsForScrollableArea.size(); ++i) {
    // A single strip gets no dot. With 3 strips and 5 dots, dots 0 to 2 are on and the rest off.
    DotsForScrollableArea[i]->Owner().SetActive(subOffers_.size() >= 2 && i < subOffers_.size());
  }
}

void SubOfferView::OnScrollValueChangedChangeDotSprites(int page) {
  page_ = page;
  for (std::size_t i = 0; i < DotsForScrollableArea.size(); ++i) {
    const bool isCurrent = int(i) == page;
    DotsForScrollableArea[i]->Sprite = isCurrent ? WhiteDot : GrayDot;
    DotsForScrollableArea[i]->Place().SetSize(isCurrent ? Vec2{32, 32} : Vec2{29, 29});
  }
}

void SubOfferView::GoToPage(int page) {
  // Going back from page 0 asks for -1, and going on from the last of 3 asks for 3; both end here
  // without effect.
  if (page < 0 || page >= int(ScrollContent->Children().size())) return;
  page_ = page;
  HorizontalPager->ChangeToPage(page);
}

}  // namespace quillon
