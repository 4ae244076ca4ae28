#pragma once
#include <string>
#include <utility>

#include "engine/core/json/Json.h"

namespace quillon {

/// One named detail of an event that is reported to analytics: a whole number, a real one or a text. Yes and no travel
/// as 1 and 0.
class EventParam {
 public:
  EventParam(std::string key, JsonValue value)
      : key_(std::move(key)),
        value_(value.Kind() == JsonKind::Bool ? JsonValue(int(value.Bool())) : std::move(value)) {}

  const std::string& Key() const { return key_; }
  const JsonValue& Val() const { return value_; }

  std::string ToString() const {
    return " [ " + key_ + " " + (value_.Kind() == JsonKind::Text ? std::string(value_.Text()) : ToJson(value_)) + " ] ";
  }

 private:
  std::string key_;
  JsonValue value_;
};

}  // namespace quillon
