#include "features/FeaturesComponents.h"

#include "features/FeatureContent.h"

namespace quillon {

void RegisterFeaturesComponents() { AddKinds<FeatureContent, FireworkRainContent, LadderOfFameContent>(); }

}  // namespace quillon
