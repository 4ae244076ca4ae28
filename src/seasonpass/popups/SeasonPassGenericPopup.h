#pragma once

#include "data/records/shop/ActiveSeason.h"
#include "events/MetaEvents.h"
#include "events/kinds/SeasonPassGenericContent.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

/// A frame for one of the things that a season has to say: the offer of its gold pass, its start, its end, or what was
/// earned in it. What follows when it closes depends on which.
class SeasonPassGenericPopup : public BaseFeaturePopup {
 public:
  Ref<Object> PopupHolder;
  SerializableDictionary<SeasonPassGenericContent, Ref<Object>> Contents;  ///< templates
  SerializableDictionary<SeasonPassGenericContent, std::string> GenericPopUpNames;
  SeasonPassGenericContent SampleContent = SeasonPassGenericContent::GOLD_PASS_PURCHASE;  ///< for the gallery
  using Self = SeasonPassGenericPopup;
  using Members = Fields<BaseFeaturePopup::Members, Field<&Self::PopupHolder>, Field<&Self::Contents>,
                         Field<&Self::GenericPopUpNames>, Field<&Self::SampleContent>>;

  std::shared_ptr<quillon::ActiveSeason> ActiveSeason;

  std::string GetName() const override;
  void Initialize(const MetaEvents::OpenSeasonPassGenericPopup& wish);
  void SetUpSample() override { ShowSample().Under(LifeToken()); }

  void ProcessGoldPassPurchase();
  void ClosePopupClick(bool checkMute) override;
  void OnDestroyed() override;

 private:
  Task<> ShowSample();
  void CloseClicked();
  void CloseAndStartNextSeason();

  SeasonPassGenericContent type_{};
};

}  // namespace quillon
