#pragma once
#include "engine/core/Task.h"
#include "framework/core/MorvelSubscriber.h"
#include "home/DefaultPlace.h"

namespace quillon {

/// The backgrounds of home and of the board. They don't change yet.
class BackgroundUI : public MorvelSubscriber {
 public:
  static DefaultPlace GetDefaults() { return {}; }
  /// Fades from one to the other.
  virtual Task<> ChangeBackground(bool /*fromMeta*/, float /*duration*/) { co_return; }
};

}  // namespace quillon
