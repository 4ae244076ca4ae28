#pragma once

#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/ShopEvents.h"
#include "events/kinds/ResultType.h"
#include "framework/popups/BasePopup.h"
#include "popups/purchase/BaseSubOffer.h"

namespace quillon {

class LevelFailPopup;
class SeasonPassBank;
struct ActiveSeason;
struct ShopSeasonPassPackage;

/// A strip below another popup that leads to the offer of the gold pass. No popup that opens in this game has one.
class SeasonPassSubOffer : public BaseSubOffer {
 public:
  Ref<Text> HeaderText, DescriptionText, ButtonText;
  using Self = SeasonPassSubOffer;
  using Members =
      Fields<BaseSubOffer::Members, Field<&Self::HeaderText>, Field<&Self::DescriptionText>, Field<&Self::ButtonText>>;

  virtual void ActivateClicked();
  using Actions = Methods<Method<&Self::ActivateClicked>>;

 protected:
  void Fill(std::shared_ptr<ActiveSeason> activeSeason, std::string_view descriptionKey);

  std::shared_ptr<ActiveSeason> activeSeason_;
};

/// Below the popup of lives, which nothing in this game opens.
class SeasonPassLifeSubOffer : public SeasonPassSubOffer {
 public:
  void Initialize(std::shared_ptr<ActiveSeason> activeSeason) {
    Fill(std::move(activeSeason), "key_season_life_suboffer_desc");
  }
};

/// For the popup of a lost level: who buys the pass here plays on for nothing. That popup doesn't add it today.
class SeasonPassFailSubOffer : public SeasonPassSubOffer,
                               public IEventReceiver<CommonEvents::SeasonGenericPurchaseDismissed>,
                               public IEventReceiver<ShopEvents::OpenSeasonPassPurchaseSuccessPopup>,
                               public IEventReceiver<CommonEvents::SeasonPurchaseSuccessDismissed> {
 public:
  std::vector<Ref<Object>> FailTypes;
  using Self = SeasonPassFailSubOffer;
  using Members = Fields<SeasonPassSubOffer::Members, Field<&Self::FailTypes>>;

  void Initialize(Ref<LevelFailPopup> levelFailPopup, std::shared_ptr<ActiveSeason> activeSeason,
                  ResultType resultType);
  void ActivateClicked() override;

 private:
  void OnEvent(CommonEvents::SeasonGenericPurchaseDismissed) override { waitingPurchase_ = false; }
  void OnEvent(ShopEvents::OpenSeasonPassPurchaseSuccessPopup e) override;
  void OnEvent(CommonEvents::SeasonPurchaseSuccessDismissed) override;

  Ref<LevelFailPopup> levelFailPopup_;
  bool waitingPurchase_ = false;
  bool purchaseSuccess_ = false;
};

/// For the gallery: the two strips, and the row of the bank.
class SeasonSamplesPopup : public BasePopup {
 public:
  std::string GetName() const override { return ""; }
  void SetUpSample() override { ShowSample().Under(LifeToken()); }

 private:
  Task<> ShowSample();
};

}  // namespace quillon
