#include "services/ServicesComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "services/SDKController.h"

namespace quillon {

void RegisterServicesComponents() { ComponentType::Register<SDKController>(); }

}  // namespace quillon
