/*
 * Keeps its object through scene changes and passes steps and pauses on to the time correction and
 * the event collector.
 */
#include "config/vesk/VeskComponent.h"

#include "config/vesk/Vesk.h"
#include "config/vesk/collect/EventCollectorService.h"
#include "config/vesk/collect/TimeCorrectionService.h"
#include "engine/scene/Object.h"
#include "engine/scene/Scenes.h"

namespace quillon {

void VeskComponent::OnCreated() {
  Component::OnCreated();
  Scenes::Stay(Owner());
}

void VeskComponent::OnStep() { TimeCorrectionService::OnUpdate(); }

void VeskComponent::OnPause(bool isPaused) {
  // Time data is saved on the way into a pause and synced on the way out.
  isPaused ? TimeCorrectionService::SaveSessionTimeData() : TimeCorrectionService::SyncSessionTimeData();
}

void VeskComponent::OnPaused() { EventCollectorService::OnPause(); }

}  // namespace quillon
