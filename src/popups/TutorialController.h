#pragma once
#include <cstdint>
#include <memory>

#include "framework/core/MorvelSubscriber.h"

namespace quillon {

struct TutorialStep {
  std::int32_t Index = 0;
};

/// Leads the player through what is new, one step after the other. It has no steps yet.
class TutorialController : public MorvelSubscriber {
 public:
  /// The step now running; none when there is none.
  std::shared_ptr<TutorialStep> ActiveStep;

  /// A tap on the dim. Tells whether it has completed the step.
  bool ProcessBackgroundClick() { return false; }
};

}  // namespace quillon
