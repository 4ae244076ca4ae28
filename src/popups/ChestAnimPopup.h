#pragma once
#include <functional>

#include "engine/draw/SkeletonView.h"
#include "engine/tween/Ease.h"
#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

/// A chest that flies to the middle of the screen, and what follows.
struct ChestOpening {
  std::function<void()> FinishAction;
  std::function<void()> EntityAction;  ///< when it opens
  float JumpDuration = 0;
  Vec3 Size;
  Curve Jump;
  Ref<SkeletonView> Chest;
  float YOffset = 0;
  bool ShowButton = false;
  std::string ButtonKey;
  float Alpha = 0.8f;
  bool MoveRewardsAtChestOpen = false;
};

/// The stage on which a chest opens. It doesn't open yet.
class ChestAnimPopup : public BaseFeaturePopup {
 public:
  std::string GetName() const override { return "chest_anim_popup"; }
  void Initialize(const ChestOpening& /*opening*/) {}
};

}  // namespace quillon
