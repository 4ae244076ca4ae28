/*
 * Gives tests typed access to the local services behind OutsideServices::Current() and filters the
 * calls they have recorded. The current services are looked up at each call, so a reference is
 * best fetched anew after a restart. The casts are to references, so a service of another type
 * throws std::bad_cast instead of yielding null.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/core/json/Json.h"
#include "outside/OutsideServices.h"
#include "outside/local/LocalAds.h"
#include "outside/local/LocalNotifications.h"
#include "outside/local/LocalReporting.h"

// The stand-ins of the run that is going on.

namespace quillon {

using Lines = std::vector<std::string>;

inline LocalAds& AdService() { return dynamic_cast<LocalAds&>(*OutsideServices::Current().Ads); }
inline LocalAnalytics& AnalyticsService() {
  return dynamic_cast<LocalAnalytics&>(*OutsideServices::Current().Analytics);
}
inline LocalAttribution& AttributionService() {
  return dynamic_cast<LocalAttribution&>(*OutsideServices::Current().Attribution);
}
inline LocalNotifications& NotificationService() {
  return dynamic_cast<LocalNotifications&>(*OutsideServices::Current().Notifications);
}

/// The details of the calls of one name, from a certain call on.
inline std::vector<JsonValue> CallsOf(const StandIn& service, std::string_view name, std::size_t from = 0) {
  std::vector<JsonValue> details;
  // `from` is a position among the calls of all names, not among the matches. One beyond the end
  // gives an empty list.
  for (std::size_t i = from; i < service.Calls().size(); ++i) {
    if (service.Calls()[i].Name == name) details.push_back(service.Calls()[i].Details);
  }
  return details;
}

inline Lines EventsOf(const StandIn& service, std::size_t from = 0) {
  Lines names;
  for (const JsonValue& event : CallsOf(service, "event", from)) names.emplace_back(event["name"].Text());
  return names;
}

}  // namespace quillon
