/*
 * Passes the game's events and properties to one shared handler, which exists only after an
 * enabled Init. Until then events and user properties wait in two containers, and Init empties
 * both, whether it starts the handler or not. Most calls ask Handler(), which is also null while
 * collection is off.
 */
#include "config/vesk/collect/EventCollectorService.h"

#include "config/vesk/collect/EventCollectorHandler.h"
#include "config/vesk/collect/TimeCorrectionService.h"
#include "config/vesk/helper/VeskLogger.h"

namespace quillon {

void EventCollectorService::Init(Account account, bool enabled) {
  VeskLogger::Log("Initializing [EventCollectorService]");
  // Once there is a handler, a further Init changes nothing, not even the status. After an Init
  // with collection off, a later one can still start it.
  if (*handler) return;
  const std::vector<VeskEvent> events = std::exchange(*waitingEvents, {});
  const std::map<std::string, std::string> properties = std::exchange(*waitingUserProperties, {});
  *isEnabled = enabled;
  if (!enabled) return;

  // The clock must be started before the next steps, as SubTimeCheatDetected throws without it.
  TimeCorrectionService::Initialize(TimeCorrectionService::History::Kept);
  *handler = std::make_shared<EventCollectorHandler>(account);
  TimeCorrectionService::SubTimeCheatDetected([](bool timeCheat) { (*handler)->SetTimeCheat(timeCheat); });
  VeskLogger::Log("Initialized [EventCollectorService]");
  (*handler)->LogEvents(events);
  for (const auto& [key, value] : properties) (*handler)->SetUserProperty(key, value);
}

void EventCollectorService::SetStatus(bool enabled) {
  *isEnabled = enabled;
  if (*handler) (*handler)->SetStatus(enabled);
}

void EventCollectorService::LogEvent(const std::string& eventName, std::vector<VeskEventParam> parameters,
                                     Urgency urgency) {
  if (Handler()) {
    Handler()->LogEvent(eventName, std::move(parameters), urgency);
  } else if (*isEnabled) {
    // The event is built here, so it keeps the time and id of this moment and not those of Init.
    // Its urgency isn't kept.
    waitingEvents->emplace_back(eventName, parameters);
  }
}

void EventCollectorService::SetUserProperty(const std::string& key, const std::string& value) {
  if (Handler()) return Handler()->SetUserProperty(key, value);
  if (*handler) return;
  // A later value for the same key replaces the waiting one.
  if (*isEnabled) (*waitingUserProperties)[key] = value;
  VeskLogger::LogWarning("[EventCollectorService.SetUserProperty] EventCollectorService is not initialized");
}

void EventCollectorService::SetSessionProperty(const std::string& key, const std::string& value) {
  if (Handler()) return Handler()->SetSessionProperty(key, value);
  if (*handler) return;
  VeskLogger::LogWarning("[EventCollectorService.SetSessionProperty] EventCollectorService not initialized");
}

void EventCollectorService::SetCurrentScreen(const std::string& screenName) {
  if (Handler()) return Handler()->SetCurrentScreen(screenName);
  if (*handler) return;
  VeskLogger::LogWarning("[EventCollectorService.SetCurrentScreen] EventCollectorService not initialized");
}

void EventCollectorService::UpdateBatchConstants(const BatchConstants& constants) {
  if (*handler) (*handler)->UpdateBatchConstants(constants);
}

void EventCollectorService::OnPause() {
  if (Handler()) Handler()->OnPause();
}

}  // namespace quillon
