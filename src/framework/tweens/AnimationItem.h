#pragma once
#include <optional>

#include "engine/core/Fields.h"
#include "engine/draw/HasColor.h"
#include "engine/scene/Object.h"
#include "engine/tween/Sequence.h"

namespace quillon {

/// What the steps of an animation work on.
struct AnimationTargets {
  Ref<Object> Moved;
  Ref<HasColor> Faded;
  Vec3 Point;                    ///< where those go that move to a point
  std::optional<Vec3> Distance;  ///< dynamic steps last longer, the further it is to here
};

/// One step of an animation, as designers write it. Its class says what it does: AnimationItems.h has them all.
///
///     { "type": "DoScale", "Duration": 0.15, "Ease": "OutBack", "scale": [1.2, 1.2, 1] }
class AnimationItem {
 public:
  float Duration = 0;
  float Delay = 0;
  bool IgnoreDelay = false;
  bool IsDurationDynamic = false;  ///< duration and delay are those of a way as long as the target is high
  bool Join = true;                ///< in a loop: begins together with the step before, else behind it
  quillon::Ease Ease = quillon::Ease::OutQuad;
  using Members =
      Fields<Field<&AnimationItem::Duration>, Field<&AnimationItem::Delay>, Field<&AnimationItem::IgnoreDelay>,
             Field<&AnimationItem::IsDurationDynamic>, Field<&AnimationItem::Join>, Field<&AnimationItem::Ease>>;

  virtual ~AnimationItem() = default;

  /// Plays it alone.
  Tween StartSingle(Ref<Object> transform, std::optional<Vec3> target = std::nullopt);
  /// Makes it a step of a loop. One that has nothing to work on is left out.
  void StartAnim(const AnimationTargets& targets, const Sequence& sequence);

  // All tweens on what it was last started on. The item is shared: the last start counts, whoever made it. Nothing in
  // this game calls these.
  void Pause() const;
  void Kill() const;

 protected:
  Tween Start(const AnimationTargets& targets);

 private:
  virtual Tween Build(const AnimationTargets& targets, float duration) const = 0;
  virtual Ref<Mortal> TargetOf(const AnimationTargets& targets) const { return targets.Moved; }

  Ref<Mortal> target_;
};

}  // namespace quillon
