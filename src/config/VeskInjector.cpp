/*
 * Starts the remote configuration when its object is created, and ends it with the object that
 * started it. A link may first choose the service, then the object is kept through the scenes, and
 * then the library starts, unless it already has an instance. The start waits for the analytics
 * record before it goes on.
 */
#include "config/VeskInjector.h"

#include "config/DeeplinkController.h"
#include "config/VeskClient.h"
#include "engine/scene/Scenes.h"
#include "events/FirebaseEvents.h"
#include "framework/core/EventBus.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

void VeskInjector::OnCreated() {
  Component::OnCreated();
  ProcessDeeplink();
  Scenes::Stay(Owner());
  InitializeVesk();
}

void VeskInjector::OnDestroyed() {
  // An object that found the library running must leave it to the one that started it.
  if (isInjector_) Vesk::Destroy();
  Component::OnDestroyed();
}

void VeskInjector::ProcessDeeplink() {
  if (*DeeplinkController::IsInitialized) return;
  DeeplinkController link;
  link.Initialize();
  const bool isDeveloper = link.EnvironmentName == DeeplinkController::DevEnv;
  if (!isDeveloper && link.EnvironmentName != DeeplinkController::ProdEnv) return;

  VeskClient::ChooseService(isDeveloper ? VeskClient::ClientKeyDev() : VeskClient::ClientKeyProd());
}

Task<> VeskInjector::InitializeVesk() {
  if (Vesk::GetInstance()) co_return;
  // Taken before the wait, so that loading the record counts as part of the start.
  const std::int64_t startTime = UtilsDate::CurrentMillisecondUtc();
  EventBus<FirebaseEvents::SessionStartFunnel>::Raise(
      {.StepName = SessionStartFunnelStep::init_vesk, .Status = SessionStartFunnelStatus::start});
  isInjector_ = true;
  co_await VeskClient::SetAnalyticsEntity(VeskClient::Start::Anew);
  VeskClient::InitializeVesk(startTime);
}

}  // namespace quillon
