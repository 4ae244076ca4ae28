#include "app/AppComponents.h"

#include "app/DelayedFunctionRunner.h"
#include "app/Localizer.h"
#include "engine/scene/ComponentType.h"

namespace quillon {

void RegisterAppComponents() { ComponentType::Register<DelayedFunctionRunner, FontManager, Localizer>(); }

}  // namespace quillon
