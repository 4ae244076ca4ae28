#pragma once
#include "rewards/chests/AutoOpeningChest.h"
#include "rewards/chests/ChestAnimPopup.h"

namespace quillon {

/// A chest that is borrowed from somewhere on the screen: it jumps to the middle while it grows, shakes, and then opens
/// as any other. Once it is open, a button can take the place of the words that ask for a tap.
class OpeningChest : public AutoOpeningChest {
 public:
  Ref<Object> centerAnchorObject;  ///< where it jumps to
  Ref<Object> Button;
  Ref<Object> Particle;
  Ref<Text> ButtonTextLocalization;
  Ref<Text> RewardText;
  using Members = Fields<AutoOpeningChest::Members, Field<&OpeningChest::centerAnchorObject>,
                         Field<&OpeningChest::Button>, Field<&OpeningChest::Particle>,
                         Field<&OpeningChest::ButtonTextLocalization>, Field<&OpeningChest::RewardText>>;

  /// The chest gets a canvas that lifts it above all popups; whoever takes it back removes that.
  void Initialize(const ChestOpening& opening);
  void ShakeChest() { phase_ = Phase::Shaking; }
  using Actions = Methods<AutoOpeningChest::Actions, Method<&OpeningChest::ShakeChest>>;

  void OnStep() override;

 private:
  void MoveRewards() override;
  void IdleToContinueAction() override;
  void MoveChestToCenter();
  Vec2 RestingPoint() const;
  Task<> ActivateIdle();

  ChestOpening opening_;
};

}  // namespace quillon
