#pragma once
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/arranging/Pager.h"
#include "events/CommonEvents.h"
#include "popups/purchase/BaseSubOffer.h"

namespace quillon {

/// The strips of a popup, a page each, with a dot for every page. Its host adds those that apply, then initializes it.
/// No popup that opens in this game has any.
///
///     view.AddSubOffer(*SeasonStrip, [](BaseSubOffer& strip) { … });
///     view.Initialize();
class SubOfferView : public MorvelSubscriber, public IEventReceiver<CommonEvents::PurchaseSuccessContinueClicked> {
 public:
  Ref<Pager> HorizontalPager;
  Ref<Object> ScrollContent;
  std::vector<Ref<Image>> DotsForScrollableArea;
  SpriteRef GrayDot, WhiteDot;  ///< the other pages, and this one
  using Members = Fields<Field<&SubOfferView::HorizontalPager>, Field<&SubOfferView::ScrollContent>,
                         Field<&SubOfferView::DotsForScrollableArea>, Field<&SubOfferView::GrayDot>,
                         Field<&SubOfferView::WhiteDot>>;

  BaseSubOffer& AddSubOffer(const BaseSubOffer& stripTemplate, BaseSubOffer::SubOfferAction initializeAction);
  void RemoveSubOffer(BaseSubOffer& strip) { std::erase(subOffers_, Ref(strip)); }
  /// Nothing calls it.
  int ActiveSubOfferCount() const { return int(subOffers_.size()); }
  void Initialize();
  void UpdateScrollView();

  void GoToPage(int page);
  void NextPage() { GoToPage(page_ + 1); }
  void PreviousPage() { GoToPage(page_ - 1); }
  using Actions = Methods<Method<&SubOfferView::NextPage>, Method<&SubOfferView::PreviousPage>>;

  void OnCreated() override;

 private:
  void OnEvent(CommonEvents::PurchaseSuccessContinueClicked) override { GoToPage(0); }
  void OnScrollValueChangedChangeDotSprites(int page);

  std::vector<Ref<BaseSubOffer>> subOffers_;
  int page_ = 0;
};

}  // namespace quillon
