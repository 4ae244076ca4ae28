#include "seasonpass/SeasonPassComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterSeasonPassComponents() { ComponentType::Register<>(); }

}  // namespace quillon
