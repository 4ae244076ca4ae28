#include "competitions/CompetitionsComponents.h"

#include "competitions/FireworkRainAssetHolder.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterCompetitionsComponents() {
  AddKinds<FeatureAssetHolder, FireworkRainAssetHolder>();
  ComponentType::Register<>();
}

}  // namespace quillon
