#include "features/FeaturesComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterFeaturesComponents() { ComponentType::Register<>(); }

}  // namespace quillon
