#pragma once
#include <cstdint>
#include <functional>
#include <set>
#include <string>

#include "engine/core/json/JsonValue.h"
#include "engine/system/Settings.h"

namespace quillon {

class LocalService;
struct ServiceAnswer;
struct ServiceRequest;

/// The maker's service that tells the time and gathers what happens in the game. It takes each batch of events once,
/// and only from those who can sign it.
class EventsServer {
 public:
  EventsServer(LocalService& service, Settings settings);

  /// Milliseconds UTC; the device's own clock unless a test says otherwise.
  std::function<std::int64_t()> Clock;

  ServiceAnswer TakeBatch(const ServiceRequest& request);

  /// The identifiers of all events that came.
  const std::set<std::string>& Events() const { return events_; }

 private:
  bool IsSigned(const ServiceRequest& request, const JsonValue& batch) const;

  Settings settings_;
  std::set<std::string> batches_;
  std::set<std::string> events_;
};

}  // namespace quillon
