#pragma once
#include "engine/draw/Art.h"

namespace quillon {

/// The pictures of the competition for fireworks, which come with its content.
struct FireworkRainAssetHolder {
  SpriteRef GameplayCurrency;
  SpriteRef GameplayContainer;
  SpriteRef GameplaySpecialSpot;
  SpriteRef GameplaySpecialSpotExtra;
  SpriteRef GameplaySpotCurrency;
};

}  // namespace quillon
