#pragma once
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Counts what a fever earns in a level. None counts anything yet.
class GameplayFeverController : public MorvelSubscriber {
 public:
  virtual void Initialize(bool /*initializedBySave*/, bool /*isDailyChallenge*/) {}
  virtual void Reset(float /*multiplier*/, bool /*initializedBySave*/, bool /*isDailyChallenge*/) {}
  virtual void SetPlusOne(bool /*active*/) {}
  /// Where the slots of the tray are.
  void AddPointPositions(const std::vector<Vec3>& /*positions*/) {}
  void ClearPointPositions() {}
  virtual void ScaleAnim(int /*tilesInTray*/, bool /*hide*/) {}
  virtual std::string GetScore() const { return ""; }
  virtual void AddEarnedFeverRewards() {}
  virtual void AnimateScoreParent() {}
};

}  // namespace quillon
