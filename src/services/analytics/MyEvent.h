#pragma once
#include <string>
#include <vector>

#include "services/EventParam.h"

namespace quillon {

struct VeskEventParam;

/// Something that happened, as analytics hears of it.
struct MyEvent {
  std::string EventName;
  std::vector<EventParam> EventParams = {};

  // Its parameters for the platform and for the collector. Each list ends with the time at which it was made, unless it
  // is empty.
  JsonValue GetFirebaseParams() const;
  std::vector<VeskEventParam> GetVeskEventParams() const;

  std::string ToString() const;
};

}  // namespace quillon
