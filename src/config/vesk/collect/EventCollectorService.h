#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/vesk/collect/VeskEvent.h"
#include "engine/core/ClassState.h"

namespace quillon {

class EventCollectorHandler;

/// Gathers what happens in the game, and sends it to the maker's event service. Each event is stored until the service
/// has it, through losses of the network and restarts, except for one that keeps answering with errors.
///
///     EventCollectorService::LogEvent("level_win", {{"level", 12}, {"booster", "hint"}});
class EventCollectorService {
 public:
  struct Account {
    std::string UserId;
    std::string App;
    std::string Version;
    std::optional<std::string> AdvertisingId;
    std::string SecretKey;  ///< signs what is sent
  };
  /// Starts sending. What was logged until now goes along, or is forgotten if collection is off.
  static void Init(Account account, bool enabled);
  static bool IsInitialized() { return *handler != nullptr; }  ///< nothing in this game calls it
  /// Events are dropped while collection is off.
  static void SetStatus(bool enabled);

  enum class Urgency { Normal, Critical };
  /// Critical events are sent at once if the network allows.
  static void LogEvent(const std::string& eventName, std::vector<VeskEventParam> parameters = {},
                       Urgency urgency = Urgency::Normal);

  // What goes with every event from now on.
  static void SetUserProperty(const std::string& key, const std::string& value);
  /// Only the demo of the library calls it.
  static void SetSessionProperty(const std::string& key, const std::string& value);
  static void SetCurrentScreen(const std::string& screenName);

  /// How events are sent; what is none stays as it was.
  struct BatchConstants {
    std::optional<std::int32_t> BatchSize = {};
    std::optional<std::int32_t> CriticalBatchSize = {};
    std::optional<std::int32_t> SendIntervalMillis = {};
    std::optional<std::int32_t> BatchCount = {};
    std::optional<std::int32_t> AttemptCount = {};
  };
  static void UpdateBatchConstants(const BatchConstants& constants);

  /// Sends what can still be sent.
  static void OnPause();

 private:
  /// None before the start, and while collection is off.
  static EventCollectorHandler* Handler() { return *isEnabled ? handler->get() : nullptr; }

  static inline ClassState<std::shared_ptr<EventCollectorHandler>> handler;
  static inline ClassState<bool> isEnabled{true};
  static inline ClassState<std::vector<VeskEvent>> waitingEvents;
  static inline ClassState<std::map<std::string, std::string>> waitingUserProperties;
};

}  // namespace quillon
