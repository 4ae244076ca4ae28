/*
 * Plays tween settings through a TweenAnimation component and stretches the waypoints of a path.
 * Playing new settings on the same component ends the tween it had before, even if the new one
 * moves another object. The paths are scaled around the position of the object that carries them,
 * so it has to be placed first.
 */
#include "engine/core/json/Json.h"
#include "engine/scene/Object.h"
#include "framework/tweens/TweenAnimator.h"
#include "framework/tweens/TweenPath.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class TweenAnimatorTest : public GameTest {
 protected:
  Object& Kite = Object::Make("Kite");
};

TEST_F(TweenAnimatorTest, PlaysItsSettingsInPlaceOfWhatPlayed) {
  auto& animation = Kite.Add<TweenAnimation>();
  Object& tail = Object::Make("Tail");
  const Tween flight =
      TweenAnimator{.Duration = 10, .Ease = Ease::Linear, .SpeedBased = true, .EndValue = {50, 0, 0}}.Play(animation);
  Play(0.2);
  // Based on speed, the duration of 10 means 10 units a second, so 0.2 s make 2 units. As a time
  // of 10 s it would be only 1.
  EXPECT_NEAR(Kite.Place().Position().x, 2, 1e-3f);

  auto grow = FromJson<TweenAnimator>(R"({"Id": "grow", "AnimationType": "Scale", "Delay": 0.2, "Duration": 0.4,
      "Loops": 2, "Ease": "Linear", "EndValue": [3, 3, 1]})")
                  .value();
  grow.Target = tail;
  const Tween growth = grow.Play(animation);
  EXPECT_FALSE(flight.IsActive());
  EXPECT_EQ(animation.Id, "grow");
  // The delay counts once: 0.7 - 0.2 = 0.5 s of play is one round of 0.4 s and 0.1 s of the next,
  // a quarter of the way from 1 to 3. Everything is over after 0.2 + 2 * 0.4 = 1 s.
  Play(0.7);
  EXPECT_NEAR(tail.Place().LocalScale().x, 1.5f, 1e-2f) << "a quarter of the second round";
  Play(0.4);
  EXPECT_TRUE(growth.HasEnded());
  EXPECT_EQ(tail.Place().LocalScale(), Vec3(3, 3, 1));
  EXPECT_EQ(Kite.Place().LocalScale(), Vec3(1, 1, 1));
}

TEST_F(TweenAnimatorTest, APathIsStretchedAroundItsObject) {
  Kite.Place().SetPosition({1, 1, 0});
  auto& path = Kite.Add<TweenPath>();
  path.Waypoints = {{2, 1, 0}, {2, 3, 0}};
  const std::vector<Vec3> original = PathScaler::GetOriginal(path);
  PathScaler::ScalePath({2, -1, 1}, path);
  // Scaling builds on the present waypoints. Seen from (1, 1), the last one is (1, 2), then (2,
  // -2), then (4, -2), which puts it at (5, -1).
  PathScaler::ScalePath({2, 1, 1}, path);
  EXPECT_EQ(path.Waypoints, (std::vector<Vec3>{{5, 1, 0}, {5, -1, 0}}));
  // The waypoints taken before the scaling are a copy and stay as they were.
  EXPECT_EQ(original.back(), Vec3(2, 3, 0));
  path.Play();
  Play(1.1);
  EXPECT_LT((Kite.Place().Position() - Vec3(5, -1, 0)).Length(), 1e-4f);
}

}  // namespace
}  // namespace quillon
