#pragma once
#include <string>
#include <utility>

#include "engine/core/JsonValue.h"

namespace quillon {

/// One named detail of an event that is reported to analytics: a whole number, a real one or a text.
class EventParam {
 public:
  EventParam(std::string key, JsonValue value) : key_(std::move(key)), value_(std::move(value)) {}

  const std::string& Key() const { return key_; }
  const JsonValue& Val() const { return value_; }

 private:
  std::string key_;
  JsonValue value_;
};

}  // namespace quillon
