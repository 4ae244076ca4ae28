/*
 * Registers the two component types of the configuration with the engine in a single call.
 */
#include "config/ConfigComponents.h"

#include "config/VeskInjector.h"
#include "config/vesk/VeskComponent.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterConfigComponents() { ComponentType::Register<VeskComponent, VeskInjector>(); }

}  // namespace quillon
