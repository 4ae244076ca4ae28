#pragma once
#include <functional>

#include "data/assets/AnimationData.h"
#include "engine/scene/References.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/tweens/TweenSequenceController.h"

namespace quillon {

class TweenAnimation;

/// The way to the designers' animations. It plays them for the scene in front.
class AnimationController : public MorvelSubscriber {
 public:
  Asset<quillon::AnimationData> AnimationData;
  using Members = Fields<Field<&AnimationController::AnimationData>>;

  /// Who plays them; each level brings its own. Nothing in this game calls it.
  TweenSequenceController* CurrentSceneSequenceController() const { return current_.Get(); }
  void SetSequenceController(Ref<TweenSequenceController> controller) { current_ = controller; }

  /// Calls back at its end. Before the first level nothing plays, and the end comes at once.
  Sequence PlaySequence(const AnimationLoop& loop, std::function<void()> callback, Ref<Object> moved,
                        Ref<HasColor> faded = {}, Ref<Image> image = {}, Vec3 target = {});
  void KillAllSequences();  ///< nothing in this game calls it

  /// How a tile is sent on its way. None is sent so.
  struct Way {
    float Delay = 0;
    float Duration = 0;
    Vec3 EndPoint;
    bool AutoGenerate = true;  ///< else only the end and the manner of the way are noted
    bool SpeedBased = false;
    bool Regenerate = false;
    bool Play = true;
    quillon::Ease Ease = quillon::Ease::OutQuad;
  };
  /// No tween without an animator, or if none is to be made. Nothing in this game calls it.
  static Tween InitializeAnimator(TweenAnimation* animator, const Way& way, std::function<void()> callback = nullptr);

 private:
  Ref<TweenSequenceController> current_;
};

}  // namespace quillon
