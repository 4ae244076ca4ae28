#pragma once
#include <functional>

#include "engine/draw/animation/SkeletonTrack.h"
#include "engine/scene/Component.h"
#include "engine/scene/References.h"
#include "engine/tween/Sequence.h"

namespace quillon {

class MorvelButton;
class SkeletonView;
class Text;

/// A chest that opens where it stands. It appears, hops until the player taps it open, and sends what it held to the
/// counters with the second tap. It only shows: what it holds is its caller's business. One view serves one opening.
class AutoOpeningChest : public Component {
 public:
  Ref<SkeletonView> EpisodeChest;     ///< it appears with the animation that it begins with
  Ref<MorvelButton> ChestBackground;  ///< as large as the screen; it takes the taps
  Ref<Text> TapText;
  using Members = Fields<Field<&AutoOpeningChest::EpisodeChest>, Field<&AutoOpeningChest::ChestBackground>,
                         Field<&AutoOpeningChest::TapText>>;

  /// Hidden and still, until it is initialized.
  void SetupAndDisable();
  /// `entityAction` runs when it opens, `finishAction` with the second tap. Answers how long its appearing is, in
  /// seconds of that animation.
  float Initialize(std::function<void()> finishAction, std::function<void()> entityAction);

  void ClickActionChest();
  using Actions = Methods<Method<&AutoOpeningChest::ClickActionChest>>;

  /// The chest's animation at rest, whichever way its skeleton spells it.
  static std::string_view IdleAnimationOf(const SkeletonView& chest);

  void OnStep() override;
  void OnDestroyed() override;

 protected:
  enum class Phase { Prepared, Jumping, Shaking, Settling, Idle, Open, Finished };

  virtual void MoveRewards();
  virtual void IdleToContinueAction();

  void ChestIdleJump();
  /// The words come that ask for a tap, and taps are taken.
  void InviteTap();
  /// Stops the beat of those words.
  void KillTextLoop();

  Phase phase_ = Phase::Prepared;
  SkeletonTrack currentChestTrack_;

 private:
  void Open();
  void Finish();

  bool placeSoundPlayed_ = false;
  std::function<void()> entityAction_;
  std::function<void()> finishAction_;
  Sequence tapLoop_;
};

}  // namespace quillon
