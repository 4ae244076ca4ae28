/*
 * Flies a balloon from its tile to the score and plays effects at the start, along the way and on
 * landing. The points don't travel with it: they come by an event of their own, so the flight is
 * only for show. The first balloon also marks the score panel as animated, which decides where
 * later ones fly.
 */
#include "gameplay/fever/BalloonFever.h"

#include "app/Feedback.h"
#include "data/assets/Motions.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Canvas.h"
#include "framework/utils/UtilsSkeleton.h"
#include "rewards/AnimationHelper.h"

namespace quillon {

void BalloonFever::Initialize(bool initializedBySave, bool isDailyChallenge) {
  BalloonSkeleton->Owner().SetActive(true);
  UtilsSkeleton::ChangeSkins(*BalloonSkeleton, {BalloonIdleSkin});
  BalloonSkeleton->Loop(BalloonIdleAnim);
  GameplayFeverController::Initialize(initializedBySave, isDailyChallenge);
  // Only transparent, not switched off: its position is still the target of the flights and the
  // place of the impact.
  FeverScoreImage->Tint.a = 0;  // the balloon stands in its place
}

void BalloonFever::OnEvent(GameplayEvents::IncrementFeverScore e) {
  if (active_) AddScore(e.Score);
}

void BalloonFever::OnEvent(GameplayEvents::AnimateFeverBalloon e) {
  if (auto* picture = e.Balloon->Get<SpriteRenderer>()) picture->Layer = SortingLayer::Canvas;
  if (auto* worth = e.Balloon->GetInChildren<Text>()) worth->Layer = SortingLayer::Canvas;
  // The first one doesn't wait for the panel.
  const bool isPanelThere = std::exchange(scoreParentAnimated_, true);
  // The exchange above sets the flag and hands back its old value, so just the first balloon heads
  // for the default position.
  const Vec3 target = isPanelThere ? FeverScoreImage->Place().Position() : defaultScorePosition_;
  PlaySound(Sounds::BalloonFly);
  Instantiate(BalloonBlast->Owner(), nullptr, e.Balloon->Place().Position());
  // A child of the balloon, so that it moves along and goes when the balloon is destroyed.
  Instantiate(BalloonTrail->Owner(), e.Balloon.Get());
  auto arrive = [this, balloon = e.Balloon] {
    // The balloon may be gone by now; the landing is shown all the same.
    Land();
    if (balloon) balloon->Destroy();
  };
  MotionOf(AnimationLoopLabel::FeverBalloonAnimation).StartAnim(e.Balloon, {}, {}, target).OnCompleted(arrive, this);
}

void BalloonFever::Land() {
  Object& icon = FeverScoreImage->Owner();
  Instantiate(BalloonImpact->Owner(), nullptr, icon.Place().Position() + Vec3(0, 0.25f));
  AnimationHelper::AnimateTarget(&icon);
  // Adds no points, since those come with IncrementFeverScore.
  AddScore(0);
}

void BalloonFever::OnEvent(CommonEvents::TutorialCompleted e) {
  constexpr std::int32_t lesson = 35;
  auto* canvas = FeverScoreParent->Get<Canvas>();
  if (e.Index == lesson && canvas) canvas->OverridesSorting = false;
}

}  // namespace quillon
