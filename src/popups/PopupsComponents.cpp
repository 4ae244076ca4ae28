#include "popups/PopupsComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "popups/WarningText.h"

namespace quillon {

void RegisterPopupsComponents() { ComponentType::Register<WarningText>(); }

}  // namespace quillon
