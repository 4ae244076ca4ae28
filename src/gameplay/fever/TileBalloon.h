#pragma once
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Text.h"

namespace quillon {

class AnimationLoop;
struct DoFade;

/// A balloon that hangs on a tile, with what it is worth. It darkens with the tile, and flies away when that is taken.
/// Nothing hangs one there today.
class TileBalloon : public Component {
 public:
  Ref<SpriteRenderer> BalloonImage;
  Ref<SpriteRenderer> FeverBalloonMask;  ///< its dark side
  Ref<Text> FeverBalloonText;
  Ref<SkeletonView> BalloonSkeleton;
  using Members = Fields<Field<&TileBalloon::BalloonImage>, Field<&TileBalloon::FeverBalloonMask>,
                         Field<&TileBalloon::FeverBalloonText>, Field<&TileBalloon::BalloonSkeleton>>;

  /// A copy of it sets out to the score.
  void SendFeverImage(float ratio);

  void SetBalloonMaskActiveWithAnimation(const DoFade& fade, float alpha);
  void SetBalloonMaskInactiveWithAnimation(const DoFade& fade);
  void KillMaskTween() const { maskTween2_.Kill(); }
  void AnimateActiveScoreScaleLoop(const AnimationLoop& loop);

  void OnDestroyed() override;

 private:
  Tween maskTween2_, activeScoreScaleLoop_;
};

}  // namespace quillon
