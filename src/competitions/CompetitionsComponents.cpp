#include "competitions/CompetitionsComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterCompetitionsComponents() { ComponentType::Register<>(); }

}  // namespace quillon
