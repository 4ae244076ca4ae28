#pragma once
#include <vector>

#include "framework/tweens/AnimationLoop.h"

namespace quillon {

/// Starts animations for its object and remembers them, so that they can be ended all at once; they end with it too.
class TweenSequenceController : public Component {
 public:
  /// Of the things that can fade, it takes pictures and texts of the world, and images.
  Sequence StartLoop(const AnimationLoop& loop, Ref<Object> transformItem, Ref<HasColor> optionalObject = {},
                     Ref<Image> image = {}, Vec3 target = {}, Vec3 dynamicTarget = {});
  /// Leaves everything where it is.
  void KillActiveLoops();

  // Nothing in this game asks for these.
  std::vector<Sequence> GetActiveSequences() const;
  const std::vector<Sequence>& Sequences() const { return sequences_; }

  void OnDestroyed() override { KillActiveLoops(); }

 private:
  std::vector<Sequence> sequences_;  ///< finished ones too
};

}  // namespace quillon
