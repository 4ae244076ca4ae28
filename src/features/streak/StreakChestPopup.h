#pragma once
#include <string>

#include "features/checkpoints/RewardScreen.h"

namespace quillon {

/// A screen of the tower's own for a chest: it covers the tower, opens at a tap, and closes both at the next. The tower
/// holds it ready, but lets its chests fly to the stage that all chests share.
class StreakChestPopup : public ChestScreen {
 public:
  Ref<SkeletonView> ChestSkeleton;
  Ref<Object> Frame;  ///< all of the tower that it covers

  using Self = StreakChestPopup;
  using Members = Fields<ChestScreen::Members, Field<&Self::ChestSkeleton>, Field<&Self::Frame>>;

  Task<> ShowReward(std::string skin);  ///< nothing in this game calls it

  void GoOn() override { ClickActionChest(); }
  void ClickActionChest();
  using Actions = Methods<Method<&StreakChestPopup::ClickActionChest>>;

  void OnDestroyed() override;

 private:
  Task<> LiftLid();
};

}  // namespace quillon
