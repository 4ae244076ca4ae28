#pragma once
#include "framework/scenes/FeatureAssetHolder.h"

namespace quillon {

/// The pictures of the competition for fireworks, which come with its content.
struct FireworkRainAssetHolder : FeatureAssetHolder {
  SpriteRef GameplayCurrency;
  SpriteRef GameplayContainer;
  SpriteRef GameplaySpecialSpot;
  SpriteRef GameplaySpecialSpotExtra;
  SpriteRef GameplaySpotCurrency;

  using Self = FireworkRainAssetHolder;
  using Members = Fields<FeatureAssetHolder::Members, Field<&Self::GameplayCurrency>, Field<&Self::GameplayContainer>,
                         Field<&Self::GameplaySpecialSpot>, Field<&Self::GameplaySpecialSpotExtra>,
                         Field<&Self::GameplaySpotCurrency>>;
};

}  // namespace quillon
