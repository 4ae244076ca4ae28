/*
 * Registers the component types of the services and the outside windows with the engine's
 * ComponentType in a single call.
 */
#include "services/ServicesComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "outside/OutsideWindow.h"
#include "outside/local/TestAd.h"
#include "outside/local/TestStore.h"
#include "services/SDKController.h"
#include "services/ads/AdDelayPopup.h"

namespace quillon {

void RegisterServicesComponents() {
  ComponentType::Register<SDKController, AdDelayPopup, OutsideWindow, TestAd, TestStore>();
}

}  // namespace quillon
