#pragma once
#include <functional>

#include "data/assets/AnimationData.h"
#include "engine/scene/References.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/tweens/TweenSequenceController.h"

namespace quillon {

/// The way to the designers' animations. It plays them for the scene in front.
class AnimationController : public MorvelSubscriber {
 public:
  Asset<quillon::AnimationData> AnimationData;
  using Members = Fields<Field<&AnimationController::AnimationData>>;

  TweenSequenceController* CurrentSceneSequenceController() const { return current_.Get(); }
  void SetSequenceController(Ref<TweenSequenceController> controller) { current_ = controller; }

  /// Plays nothing before the first level has lent its player.
  Sequence PlaySequence(const AnimationLoop& loop, std::function<void()> callback, Ref<Object> moved,
                        Ref<HasColor> faded = {}, Ref<Image> image = {}, Vec3 target = {});
  void KillAllSequences();

 private:
  Ref<TweenSequenceController> current_;
};

}  // namespace quillon
