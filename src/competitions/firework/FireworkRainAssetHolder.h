#pragma once
#include <string>

#include "engine/draw/animation/SkeletonData.h"
#include "engine/scene/Assets.h"
#include "framework/scenes/FeatureAssetHolder.h"

namespace quillon {

struct FeatureContent;

/// The pictures of the competition for fireworks, which come with its content.
struct FireworkRainAssetHolder : FeatureAssetHolder {
  // In a level.
  SpriteRef GameplayCurrency;
  SpriteRef GameplayContainer;
  SpriteRef GameplaySpecialSpot;
  SpriteRef GameplaySpecialSpotExtra;  ///< of the tray's last slot
  SpriteRef GameplaySpotCurrency;
  // Popups.
  SpriteRef PopupExtraHeader;
  SpriteRef JoinPopupMainImage;
  SpriteRef JoinPopupMainBackground;
  SpriteRef MainPopupImage;
  SpriteRef PopupPattern;
  SpriteRef ChestShadow;
  Asset<SkeletonData> ChestSkeleton;
  // The standings.
  SpriteRef SmallChest;
  SpriteRef BoardCurrency;
  SpriteRef BoardSprite;  ///< the row of an opponent
  SpriteRef SeperatorSprite;
  // The icon at home, and its tooltip.
  SpriteRef SubPopupBackground;
  SpriteRef SubPopupCurrency;
  SpriteRef IconRibbonClaim;
  SpriteRef IconSquare;
  SpriteRef IconSquareClaim;
  std::string OpenTextMaterial, CountdownTextMaterial;  ///< text styles

  using Self = FireworkRainAssetHolder;
  using Members =
      Fields<FeatureAssetHolder::Members, Field<&Self::GameplayCurrency>, Field<&Self::GameplayContainer>,
             Field<&Self::GameplaySpecialSpot>, Field<&Self::GameplaySpecialSpotExtra>,
             Field<&Self::GameplaySpotCurrency>, Field<&Self::PopupExtraHeader>, Field<&Self::JoinPopupMainImage>,
             Field<&Self::JoinPopupMainBackground>, Field<&Self::MainPopupImage>, Field<&Self::PopupPattern>,
             Field<&Self::ChestShadow>, Field<&Self::ChestSkeleton>, Field<&Self::SmallChest>,
             Field<&Self::BoardCurrency>, Field<&Self::BoardSprite>, Field<&Self::SeperatorSprite>,
             Field<&Self::SubPopupBackground>, Field<&Self::SubPopupCurrency>, Field<&Self::IconRibbonClaim>,
             Field<&Self::IconSquare>, Field<&Self::IconSquareClaim>, Field<&Self::OpenTextMaterial>,
             Field<&Self::CountdownTextMaterial>>;

  /// None without content, or if its pictures are those of another feature.
  static std::shared_ptr<const FireworkRainAssetHolder> Of(const FeatureContent* content);
};

}  // namespace quillon
