#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/json/Json.h"

namespace quillon {

/// One named detail of an event: `VeskEventParam("level", 12)`.
struct VeskEventParam {
  VeskEventParam(std::string key, JsonValue value) : Key(std::move(key)), Value(std::move(value)) {}

  std::string Key;
  JsonValue Value;

  /// For logs. Nothing in this game calls it.
  std::string ToString() const;
};

/// The time that goes with events, in milliseconds UTC: the trusted one, or the device's while there is none.
std::int64_t EventTime();

/// Something that happened in the game, as the event service hears of it.
struct VeskEvent {
  VeskEvent() = default;
  VeskEvent(std::string eventName, const std::vector<VeskEventParam>& parameters);

  std::string EventName;
  std::string Parameters;  ///< a JSON object; nothing when there are none
  double Time = 0;         ///< seconds
  std::string EventId;
  std::optional<std::string> Screen;
  std::optional<std::string> PreviousScreen;
  std::optional<std::string> UserProperties;
  bool IsOnline = false;

  using Members =
      Fields<Field<&VeskEvent::EventName, "event_name">, Field<&VeskEvent::Parameters, "ep">,
             Field<&VeskEvent::Time, "ts">, Field<&VeskEvent::EventId, "event_id">, Field<&VeskEvent::Screen, "screen">,
             Field<&VeskEvent::Screen, "screen_class">, Field<&VeskEvent::PreviousScreen, "previous_screen">,
             Field<&VeskEvent::PreviousScreen, "previous_screen_class">, Field<&VeskEvent::UserProperties, "up">,
             Field<&VeskEvent::IsOnline, "is_online">>;
};

}  // namespace quillon
