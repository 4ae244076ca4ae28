#pragma once
#include "framework/core/MorvelSubscriber.h"
#include "home/DefaultPlace.h"

namespace quillon {

/// The background of home. It is empty yet.
class BackgroundUI : public MorvelSubscriber {
 public:
  static DefaultPlace GetDefaults() { return {}; }
};

}  // namespace quillon
