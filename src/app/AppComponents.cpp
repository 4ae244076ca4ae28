#include "app/AppComponents.h"

#include "app/ContentDownloader.h"
#include "app/DelayedFunctionRunner.h"
#include "app/GameController.h"
#include "app/Localizer.h"
#include "engine/scene/ComponentType.h"

namespace quillon {

void RegisterAppComponents() {
  ComponentType::Register<ContentDownloader, DelayedFunctionRunner, FontManager, GameController, Localizer>();
}

}  // namespace quillon
