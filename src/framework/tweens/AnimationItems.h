/*
 * Turns the steps that designers write down into tweens. Each struct holds the settings of one
 * kind of step, and its `Members` adds them to those of `AnimationItem`, so a field has to stand
 * there as well as in the struct. `Build` is const and keeps nothing: it takes the object, place
 * or colour from `AnimationTargets`, adds its own settings and returns a new tween of the given
 * duration. One step can therefore be started many times and for many objects. Steps that go to a
 * place read `Point`, while offsets come from the step itself.
 */
#pragma once
#include "engine/tween/Tweens.h"
#include "framework/tweens/AnimationItem.h"

namespace quillon {

class CharAnimator;

// All kinds of steps that an animation can have.

/// Enters them, so that designers' files can name them.
void RegisterAnimationItems();

// Scale.

struct DoScale final : AnimationItem {
  // The scale to end at, not a factor: after a step to 1.1, a step to 1 brings back the plain
  // size.
  Vec3 scale;
  using Members = Fields<AnimationItem::Members, Field<&DoScale::scale>>;

  using AnimationItem::StartAnim;
  /// The same for one letter of a text.
  void StartAnim(CharAnimator& charAnimator, const Sequence& sequence, int index) const;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::Scale(targets.Moved, scale, duration);
  }
};

// Nothing in this game scales single letters by these two.

struct DoScaleX final : AnimationItem {
  float scale = 0;
  using Members = Fields<AnimationItem::Members, Field<&DoScaleX::scale>>;

  using AnimationItem::StartAnim;
  // The using line above is needed because declaring this overload would otherwise hide the
  // inherited ones.
  void StartAnim(CharAnimator& charAnimator, const Sequence& sequence, int index) const;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::ScaleX(targets.Moved, scale, duration);
  }
};

struct DoScaleY final : AnimationItem {
  float scale = 0;
  using Members = Fields<AnimationItem::Members, Field<&DoScaleY::scale>>;

  using AnimationItem::StartAnim;
  void StartAnim(CharAnimator& charAnimator, const Sequence& sequence, int index) const;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::ScaleY(targets.Moved, scale, duration);
  }
};

/// Adds to the scale, together with whatever else changes it.
struct DoBlendableScaleBy final : AnimationItem {
  // An amount, not an end: two of these with 0.2, both run from scale 1, end at 1.4.
  Vec3 scale;
  using Members = Fields<AnimationItem::Members, Field<&DoBlendableScaleBy::scale>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::BlendScale(targets.Moved, scale, duration);
  }
};

struct DoShakeScale final : AnimationItem {
  Vec3 strength;
  std::int32_t vibrato = 10;  ///< swings a second
  float randomness = 90;
  bool fadeOut = true;
  using Members = Fields<AnimationItem::Members, Field<&DoShakeScale::strength>, Field<&DoShakeScale::vibrato>,
                         Field<&DoShakeScale::randomness>, Field<&DoShakeScale::fadeOut>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    // The braces fill the shake's settings by position, so their order matters.
    return Tweens::ShakeScale(targets.Moved, strength, duration, {vibrato, randomness, fadeOut});
  }
};

struct DoPunchScale final : AnimationItem {
  // How far the scale swings out, not a scale to end at.
  Vec3 punch;
  std::int32_t vibrato = 10;  ///< swings a second
  float elasticity = 1;
  using Members = Fields<AnimationItem::Members, Field<&DoPunchScale::punch>, Field<&DoPunchScale::vibrato>,
                         Field<&DoPunchScale::elasticity>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::PunchScale(targets.Moved, punch, duration, vibrato, elasticity);
  }
};

// Places in the world. Where `SpeedBased` is on, the duration is a speed, in units a second.

struct DoMove final : AnimationItem {
  bool SpeedBased = false;
  using Members = Fields<AnimationItem::Members, Field<&DoMove::SpeedBased>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    // Builds the tween as if duration were seconds, then lets the flag change its meaning. For a
    // way of 12 units and a duration of 4, that is 4 seconds without the flag and 3 with it.
    Tween move = Tweens::Move(targets.Moved, targets.Point, duration);
    return SpeedBased ? move.SpeedBased() : move;
  }
};

struct DoMoveXTarget final : AnimationItem {
  using Members = AnimationItem::Members;

  // Hands on the x of `Point` alone; its y and z play no part.
  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::MoveX(targets.Moved, targets.Point.x, duration);
  }
};

struct DoMoveYTarget final : AnimationItem {
  using Members = AnimationItem::Members;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::MoveY(targets.Moved, targets.Point.y, duration);
  }
};

struct DoMoveXOffset final : AnimationItem {
  float Offset = 0;
  bool SpeedBased = false;
  using Members = Fields<AnimationItem::Members, Field<&DoMoveXOffset::Offset>, Field<&DoMoveXOffset::SpeedBased>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    // `Relative` makes `Offset` a distance instead of a place: from x 3, an `Offset` of 2 ends at
    // 5. Without it the object would go to x 2.
    Tween move = Tweens::MoveX(targets.Moved, Offset, duration).Relative();
    return SpeedBased ? move.SpeedBased() : move;
  }
};

/// Counts from where the object is when this is called, not from where it is when the step begins.
struct DoMoveYOffset final : AnimationItem {
  float offset = 0;
  using Members = Fields<AnimationItem::Members, Field<&DoMoveYOffset::offset>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    // The end is worked out here, as a fixed place in the world. Built while the object is at y 1,
    // an offset of 2 ends at 3, even if an earlier step has brought it to 4 by then. The object is
    // read at once, so there must be one.
    return Tweens::MoveY(targets.Moved, targets.Moved->Place().Position().y + offset, duration);
  }
};

struct DoJump final : AnimationItem {
  float JumpPower = 0;
  std::int32_t NumberOfJumps = 1;
  // Does what `SpeedBased` does in the moves, but has its own name in `Members`.
  bool IsSpeedBased = false;
  using Members = Fields<AnimationItem::Members, Field<&DoJump::JumpPower>, Field<&DoJump::NumberOfJumps>,
                         Field<&DoJump::IsSpeedBased>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    Tween jump = Tweens::Jump(targets.Moved, targets.Point, JumpPower, NumberOfJumps, duration);
    return IsSpeedBased ? jump.SpeedBased() : jump;
  }
};

// Places beside the parent.

struct DoLocalMove final : AnimationItem {
  using Members = AnimationItem::Members;

  // Reads `Point` beside the parent, so the caller must give it in those terms and not as a place
  // in the world.
  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::LocalMove(targets.Moved, targets.Point, duration);
  }
};

struct DoLocalMoveX final : AnimationItem {
  float end = 0;  ///< from where it is
  using Members = Fields<AnimationItem::Members, Field<&DoLocalMoveX::end>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    // `end` is a distance because of `Relative`: from a local x of −4, an `end` of 10 stops at 6.
    return Tweens::LocalMoveX(targets.Moved, end, duration).Relative();
  }
};

struct DoLocalMoveY final : AnimationItem {
  float end = 0;  ///< from where it is
  using Members = Fields<AnimationItem::Members, Field<&DoLocalMoveY::end>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::LocalMoveY(targets.Moved, end, duration).Relative();
  }
};

/// Moves by the target point, together with whatever else moves the object.
struct DoBlendableLocalMoveBy final : AnimationItem {
  bool SpeedBased = false;
  using Members = Fields<AnimationItem::Members, Field<&DoBlendableLocalMoveBy::SpeedBased>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    // `Point` is a distance here, not a place. With (0, 2, 0), and another blended move of (1, 0,
    // 0) at the same time, the object ends (1, 2, 0) from where it was.
    Tween move = Tweens::BlendLocalMove(targets.Moved, targets.Point, duration);
    return SpeedBased ? move.SpeedBased() : move;
  }
};

struct DoAnchorPosX final : AnimationItem {
  float End = 0;  ///< from where it is
  using Members = Fields<AnimationItem::Members, Field<&DoAnchorPosX::End>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    // Changes the anchored position, where `DoLocalMoveX` changes the local one.
    return Tweens::AnchoredMoveX(targets.Moved, End, duration).Relative();
  }
};

struct DoRotate final : AnimationItem {
  // `Build` asks only for `Shortest`, so a further mode would spin until it gets a branch of its
  // own.
  enum class RotateMode : std::int32_t { Shortest, AllTheWay };

  RotateMode Mode = RotateMode::Shortest;
  Vec3 EndValue;  ///< degrees beside the parent
  using Members = Fields<AnimationItem::Members, Field<&DoRotate::Mode>, Field<&DoRotate::EndValue>>;

  Tween Build(const AnimationTargets& targets, float duration) const override {
    // Both functions must keep the same signature, or this choice no longer compiles. A call
    // through the pointer can't use default arguments either.
    auto* turn = Mode == RotateMode::Shortest ? &Tweens::Rotate : &Tweens::Spin;
    return turn(targets.Moved, EndValue, duration);
  }
};

// Looks.

struct DoFade final : AnimationItem {
  // The opacity to end at; left at 0, the step fades the thing out.
  float alpha = 0;
  using Members = Fields<AnimationItem::Members, Field<&DoFade::alpha>>;

  // Sets nothing but `Faded`, which is enough because `Build` and `TargetOf` of this step read no
  // other target.
  Tween StartSingle(Ref<HasColor> thing) { return Start({.Faded = thing}); }

  Tween Build(const AnimationTargets& targets, float duration) const override {
    return Tweens::Fade(targets.Faded, alpha, duration);
  }
  Ref<Mortal> TargetOf(const AnimationTargets& targets) const override {
    // This step changes `Faded` and not `Moved`, so that is what it names as its target. The cast
    // crosses from the colour side of the object to its `Mortal` side, and gives null if there is
    // nothing to fade.
    return dynamic_cast<Mortal*>(targets.Faded.Get());
  }
};

}  // namespace quillon
