/*
 * Checks how AnimationController sets up a TweenAnimation on a single tile and how it ends a
 * sequence that has nothing to play. Play lets time pass between the steps.
 */
#include "data/assets/AnimationController.h"
#include "framework/tweens/TweenAnimation.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class AnimationControllerTest : public GameTest {
 protected:
  Object& Tile = Object::Make("Tile");
  TweenAnimation& Animator = Tile.Add<TweenAnimation>();
};

TEST_F(AnimationControllerTest, SendsATileOnItsWayAndThenOnAnother) {
  int arrivals = 0;
  AnimationController::InitializeAnimator(&Animator, {.Duration = 0.4f, .EndPoint = {4, 0, 0}}, [&] { ++arrivals; });
  Play(0.2);
  // With SpeedBased the 10 is a speed. Read as seconds, it would leave the tile short of its goal
  // after Play(1).
  AnimationController::InitializeAnimator(
      &Animator, {.Duration = 10, .EndPoint = {0, 2, 0}, .SpeedBased = true, .Regenerate = true}, [&] { ++arrivals; });
  Play(1);
  EXPECT_EQ(Tile.Place().Position(), Vec3(0, 2, 0));
  EXPECT_EQ(arrivals, 1) << "the first way was given up";
}

TEST_F(AnimationControllerTest, NotesAWayWithoutGoingIt) {
  EXPECT_FALSE(AnimationController::InitializeAnimator(nullptr, {}).IsActive());
  Animator.Delay = 3;
  // Without AutoGenerate the end point is noted, but the animator keeps its own Delay of 3 and the
  // tile stays where it is.
  AnimationController::InitializeAnimator(&Animator, {.Delay = 1, .EndPoint = {4, 0, 0}, .AutoGenerate = false});
  EXPECT_EQ(Animator.Delay, 3);
  EXPECT_EQ(Animator.EndValue, Vec3(4, 0, 0));
  Play(0.5);
  EXPECT_EQ(Tile.Place().Position(), Vec3());
}

TEST_F(AnimationControllerTest, EndsAtOnceWhatNobodyCanPlayYet) {
  auto& animations = Object::Make("Animations").Add<AnimationController>();
  bool hasEnded = false;
  animations.PlaySequence(AnimationLoop(), [&] { hasEnded = true; }, Tile);
  EXPECT_TRUE(hasEnded);
  animations.KillAllSequences();
}

}  // namespace
}  // namespace quillon
