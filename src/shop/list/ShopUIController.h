#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "events/CommonEvents.h"
#include "events/FirebaseEvents.h"
#include "events/LocalizationEvents.h"
#include "events/MetaEvents.h"
#include "events/ShopEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/tweens/AnimationLoop.h"
#include "shop/ShopRequest.h"

namespace quillon {

class Object;
class Text;
struct ShopBasePackage;
struct ShopItem;
struct SpecialOfferData;

/// The shop's list, as a page of home or in its popup: a row for each package of the `Assortment`. It buys nothing
/// itself, and is made anew after each purchase. The page also follows the offers as they begin and end.
class ShopUIController : public MorvelSubscriber,
                         public IEventReceiver<MetaEvents::InitializeMetaScrollViews>,
                         public IEventReceiver<MetaEvents::MetaPageEnabled>,
                         public IEventReceiver<MetaEvents::ActiveSeasonStatusChange>,
                         public IEventReceiver<CommonEvents::CoinUpdated>,
                         public IEventReceiver<CommonEvents::UpdateTickSecond>,
                         public IEventReceiver<FirebaseEvents::SetShopTrigger>,
                         public IEventReceiver<ShopEvents::PurchaseResult>,
                         public IEventReceiver<LocalizationEvents::LocaleLanguageChanged> {
 public:
  Ref<Object> BundleSeasonPassTemplate, BundleOffer1Template, BundleOffer2Template, OneTimeOfferTemplate,
      SpecialOfferTemplate, CoinOfferTemplate, RemoveAdsOfferTemplate, PiggyBankOfferTemplate;
  Ref<Object> Content;
  Ref<Text> CoinCountText;               ///< none at home, whose own counter stands above the list
  Asset<AnimationLoop> ShopArrivalLoop;  ///< its step "moveleft" is delayed from row to row
  bool IsPopup = false;

  using Self = ShopUIController;
  using Members =
      Fields<Field<&Self::BundleSeasonPassTemplate>, Field<&Self::BundleOffer1Template>,
             Field<&Self::BundleOffer2Template>, Field<&Self::OneTimeOfferTemplate>, Field<&Self::SpecialOfferTemplate>,
             Field<&Self::CoinOfferTemplate>, Field<&Self::RemoveAdsOfferTemplate>,
             Field<&Self::PiggyBankOfferTemplate>, Field<&Self::Content>, Field<&Self::CoinCountText>,
             Field<&Self::ShopArrivalLoop>, Field<&Self::IsPopup>>;

  /// Only the first call counts. In the popup the rows slide in; at home they come one a frame, unseen.
  void Initialize(const ShopRequest& request);
  std::string Trigger() const { return request_ ? request_->Trigger : ""; }

 private:
  enum class Arrival : std::uint8_t { First, Animated, Plain };

  void OnEvent(MetaEvents::InitializeMetaScrollViews) override;
  void OnEvent(MetaEvents::MetaPageEnabled) override { Refresh(); }
  void OnEvent(MetaEvents::ActiveSeasonStatusChange) override { Refresh(); }
  void OnEvent(CommonEvents::CoinUpdated e) override;
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(FirebaseEvents::SetShopTrigger e) override;
  void OnEvent(ShopEvents::PurchaseResult e) override;
  void OnEvent(LocalizationEvents::LocaleLanguageChanged) override { Refresh(); }

  void Refresh();
  /// In the place of one that is still going on.
  void Rebuild(Arrival arrival);
  Task<> Build(Arrival arrival);
  std::vector<ShopItem> ChooseItems() const;
  void AddRow(const std::shared_ptr<const ShopBasePackage>& package);
  Object& TemplateFor(const ShopBasePackage& package) const;
  Task<> SlideRowsIn();

  std::optional<ShopRequest> request_;
  std::vector<std::shared_ptr<SpecialOfferData>> listedOffers_;
  Task<> build_;
  TokenSource stopBuild_;
  bool isFirstInitCompleted_ = false;
};

}  // namespace quillon
