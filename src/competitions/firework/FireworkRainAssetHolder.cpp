/*
 * Finds the firework pictures in a feature's content by a shared cast, so the result keeps them
 * alive.
 */
#include "competitions/firework/FireworkRainAssetHolder.h"

#include "features/FeatureContent.h"

namespace quillon {

std::shared_ptr<const FireworkRainAssetHolder> FireworkRainAssetHolder::Of(const FeatureContent* content) {
  return content ? std::dynamic_pointer_cast<FireworkRainAssetHolder>(content->FeatureAssetHolder.Shared()) : nullptr;
}

}  // namespace quillon
