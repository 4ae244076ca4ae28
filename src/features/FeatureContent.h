#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Assets.h"
#include "engine/system/web/ContentPacks.h"
#include "features/FeatureGenericPopupBase.h"
#include "framework/scenes/FeatureAssetHolder.h"
#include "framework/utils/SerializableDictionary.h"
#include "home/icons/BaseHomeIcon.h"
#include "popups/ScreenTypeObjectHandler.h"
#include "popups/purchase/BaseSubOffer.h"

namespace quillon {

/// What a feature looks like: its icon at home, its popups and its pictures. The pack with the label "Feature" and the
/// feature's number leads to it:
///
///     { "Content": "StreakContent" }
struct FeatureContent {
  virtual ~FeatureContent() = default;

  quillon::FeatureID FeatureID = quillon::FeatureID::None;
  std::string FeatureName;              ///< nobody reads it
  std::string FeatureNameAbbreviation;  ///< in the names of its popups
  Ref<BaseHomeIconOuter> IconTemplate;
  std::shared_ptr<ScreenTypeObjectModel> IconModel;  ///< on which screens the icon is seen
  SerializableDictionary<FeaturePopupTypeEnum, Ref<FeatureGenericPopupBase>> PopupTemplates;
  // What it could add to the popups of others, which nobody asks for.
  std::vector<Ref<BaseSubOffer>> LifePopupSubOffers;
  std::vector<Ref<BaseSubOffer>> FailPopupSubOffers;

  Asset<quillon::FeatureAssetHolder> FeatureAssetHolder;

  using Self = FeatureContent;
  using Members =
      Fields<Field<&Self::FeatureID>, Field<&Self::FeatureName>, Field<&Self::FeatureNameAbbreviation>,
             Field<&Self::IconTemplate>, Field<&Self::IconModel>, Field<&Self::PopupTemplates>,
             Field<&Self::LifePopupSubOffers>, Field<&Self::FailPopupSubOffers>, Field<&Self::FeatureAssetHolder>>;
};

struct FireworkRainContent : FeatureContent {};
struct LadderOfFameContent : FeatureContent {};

/// A pack that leads to no feature's content can't be loaded.
template <>
std::shared_ptr<FeatureContent> ReadContent<FeatureContent>(const std::filesystem::path& file);

}  // namespace quillon
