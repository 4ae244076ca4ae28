/*
 * Sends a copy of a balloon's picture on its way, and fades a dark mask over the balloon in and
 * out. Both fades share one tween, so the later call wins. The balloon kills its tweens when it is
 * destroyed, since they work on its parts.
 */
#include "gameplay/fever/TileBalloon.h"

#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "events/GameplayEvents.h"
#include "framework/core/EventBus.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/tweens/AnimationLoop.h"

namespace quillon {

void TileBalloon::SendFeverImage(float ratio) {
  Object& copy = Instantiate(BalloonImage->Owner(), nullptr, BalloonImage->Place().Position());
  copy.Place().SetLocalScale(ratio);
  // The copy is fully opaque, however faded the original is; its skeleton is hidden, while the
  // original's stays.
  copy.Get<SpriteRenderer>()->Tint.a = 1;
  if (auto* skeleton = copy.GetInChildren<SkeletonView>()) skeleton->Owner().SetActive(false);
  EventBus<GameplayEvents::AnimateFeverBalloon>::Raise({.Balloon = &copy});
}

void TileBalloon::SetBalloonMaskActiveWithAnimation(const DoFade& fade, float alpha) {
  if (!BalloonImage->Owner().IsActive()) return;
  FeverBalloonMask->Owner().SetActive(true);
  FeverBalloonMask->Tint.a = 0;
  // A fade-out that still runs would switch the mask off at its end, although it has just been
  // switched on.
  maskTween2_.Kill();
  maskTween2_ = Tweens::Fade(FeverBalloonMask, alpha, fade.Duration).Ease(fade.Ease).Delay(fade.Delay);
}

void TileBalloon::SetBalloonMaskInactiveWithAnimation(const DoFade& fade) {
  maskTween2_.Kill();
  maskTween2_ = Tweens::Fade(FeverBalloonMask, fade.alpha, fade.Duration).Ease(fade.Ease).Delay(fade.Delay);
  // The mask stays active until it has faded, or the fade would not be seen.
  maskTween2_.OnCompleted([this] { FeverBalloonMask->Owner().SetActive(false); }, this);
}

void TileBalloon::AnimateActiveScoreScaleLoop(const AnimationLoop& loop) {
  activeScoreScaleLoop_.Kill();
  activeScoreScaleLoop_ = loop.StartAnim(&FeverBalloonText->Owner());
}

void TileBalloon::OnDestroyed() {
  maskTween2_.Kill();
  activeScoreScaleLoop_.Kill();
}

}  // namespace quillon
