#pragma once
#include <functional>

#include "engine/draw/animation/SkeletonView.h"
#include "engine/tween/Ease.h"
#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

class OpeningChest;

/// A chest that flies to the middle of the screen, and what follows.
struct ChestOpening {
  std::function<void()> FinishAction;
  std::function<void()> EntityAction;  ///< when it opens
  float JumpDuration = 0.8f;
  Vec3 Size{0.6f, 0.6f, 0.6f};
  Curve Jump;
  Ref<SkeletonView> Chest;
  float YOffset = 2;      ///< how far below the middle it comes to rest, in RewardTargets::SpotSize
  std::string ButtonKey;  ///< of the button by which the player goes on; without one, a tap anywhere will do
  bool MoveRewardsAtChestOpen = false;
};

/// The stage on which a chest opens. It borrows the chest from wherever that stands, and puts it back shut.
class ChestAnimPopup : public BaseFeaturePopup {
 public:
  Ref<OpeningChest> ChestAnim;
  using Members = Fields<BaseFeaturePopup::Members, Field<&ChestAnimPopup::ChestAnim>>;

  std::string GetName() const override { return "chest_anim_popup"; }
  void Initialize(const ChestOpening& opening);
  void SetUpSample() override;
  void ClosePopupClick(bool checkMute) override;

 private:
  Ref<SkeletonView> chestSkeleton_;
  Vec3 defaultSize_;
  Vec2 chestAnchoredPosition_;
};

}  // namespace quillon
