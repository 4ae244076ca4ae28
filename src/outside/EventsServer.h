#pragma once
#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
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

  /// How many events came, for tests.
  std::size_t EventCount() const { return eventCount_; }

 private:
  bool IsSigned(const ServiceRequest& request, const JsonValue& batch) const;

  Settings settings_;
  std::deque<std::string> batches_;  ///< the identifiers of the latest
  std::size_t eventCount_ = 0;
};

}  // namespace quillon
