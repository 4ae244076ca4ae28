#pragma once
#include "engine/scene/Component.h"

namespace quillon {

struct FeatureRewardModel;

/// Shows what is in the chest of a row of wins. It shows nothing yet.
class StreakChestDisplay : public Component {
 public:
  virtual void Initialize(const FeatureRewardModel& /*reward*/) {}
};

}  // namespace quillon
