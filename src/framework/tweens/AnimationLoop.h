#pragma once
#include "engine/scene/Assets.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Image.h"
#include "framework/tweens/AnimationItem.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

class CharAnimator;

/// An animation that designers made of steps. Each start builds a new sequence, to which callers add what should happen
/// at its end.
///
///     { "Delay": 0.1, "AnimationItems": {
///         "up": { "type": "DoScale", "Join": false, "Duration": 0.2, "scale": [1.1, 1.1, 1] },
///         "down": { "type": "DoScale", "Join": false, "Duration": 0.1, "scale": [1, 1, 1] } } }
class AnimationLoop {
 public:
  std::int32_t RetryCount = 1;  ///< −1 goes on for ever
  float Delay = 0;              ///< before each round
  bool IgnoreDelay = false;
  SerializableDictionary<std::string, Asset<AnimationItem>> AnimationItems;
  using Members = Fields<Field<&AnimationLoop::RetryCount>, Field<&AnimationLoop::Delay>,
                         Field<&AnimationLoop::IgnoreDelay>, Field<&AnimationLoop::AnimationItems>>;

  /// Steps that fade take `spriteOrMaterial`, or else the image; without either they are left out. Those that go
  /// somewhere go to `target`, and dynamic ones measure their way to `dynamicTarget`.
  Sequence StartAnim(Ref<Object> transform, Ref<HasColor> spriteOrMaterial = {}, Ref<Image> image = {},
                     Vec3 target = {}, Vec3 dynamicTarget = {}) const;
  /// For one letter of a text, of which only `DoScale` steps know anything.
  Sequence StartAnim(CharAnimator& charAnimator, int index) const;

  // Every tween of the game. Nothing calls these.
  static void PauseAll() { Tweens::PauseAll(); }
  static void RestartAll() { Tweens::RestartAll(); }

 private:
  Sequence Begin() const;
};

}  // namespace quillon
