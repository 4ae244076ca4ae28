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
