#pragma once
#include <cstdint>

#include "engine/scene/References.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// A strip inside a popup, with an offer or news of its own. Those of a popup lie side by side, lower priorities first.
class BaseSubOffer : public MorvelSubscriber {
 public:
  Ref<Object> UIContainer;
  std::int32_t Priority = 0;
  using Members = Fields<Field<&BaseSubOffer::UIContainer>, Field<&BaseSubOffer::Priority>>;

  virtual int CompareTo(const BaseSubOffer* other) const {
    if (other == this) return 0;
    return other ? (Priority > other->Priority) - (Priority < other->Priority) : 1;
  }
};

}  // namespace quillon
