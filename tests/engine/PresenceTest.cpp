/*
 * Steps a Run by hand through more than a minute of game time and checks what comes to rest while
 * no input arrives: looping skeletons, particles, endless tweens and the drawing of changed
 * pictures. A mouse that moves wakes them again, while one-shot animations and ordinary tweens go
 * on to their end. Time passes through Play alone, so the durations in a test simply add up.
 */
#include <gtest/gtest.h>

#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/system/Input.h"
#include "engine/tween/Tweens.h"

namespace quillon {
namespace {

class PresenceTest : public testing::Test {
 protected:
  // A step is 0.05 seconds, twenty to the second, so Play(0.05) is exactly one frame.
  void Play(double seconds) {
    for (int frame = 0; frame < seconds * 20; ++frame) run_.Step(0.05);
  }

  // The qualified name is needed because testing::Test has a member called Run.
  quillon::Run run_{RunSurroundings{.Clock = std::make_shared<HandClock>(), .ScreenSize = {100, 100}}};
};

}  // namespace

TEST_F(PresenceTest, WhatMovesForShowRestsUntilThePlayerIsBack) {
  SkeletonView& person = Object::Make("person").Add<SkeletonView>();
  person.Data = std::make_shared<SkeletonData>(*FromJson<SkeletonData>(R"({
    "Bones": [{"Name": "head"}], "Animations": {"BREATHE": {"Duration": 4, "Bones": [{"Bone": "head", "Turn": [[0, 0], [2, 90], [4, 0]]}]}}})"));
  person.Loop("BREATHE");
  ParticleSystem& sparks = Object::Make("sparks").Add<ParticleSystem>();
  sparks.Emitter = std::make_shared<ParticleEmitter>(
      *FromJson<ParticleEmitter>(R"({"Rate": 9, "Duration": 1, "Loops": true, "Life": 1})"));
  Object& badge = Object::Make("badge");
  Tweens::Scale(&badge, 2, 1.5f).Loops(-1, Loop::BackAndForth);
  Object& guest = Object::Make("guest");
  Tweens::LocalMove(&guest, {90, 0, 0}, 90).Ease(Ease::Linear);
  const auto turn = [&] { return person.PlaceOf("head").b; };

  Play(59);
  EXPECT_GT(std::abs(turn()), 0.001f);
  EXPECT_GT(sparks.Count(), 0u);
  EXPECT_GT(badge.Place().LocalScale().x, 1);

  // Now 65 seconds have passed without input, and a mouse event that repeats the old position
  // doesn't count as a return.
  Play(6);
  Input::MoveMouse(Input::MousePosition());  // what the desktop tells when a window over the game has closed
  for (int frame = 0; frame < 40; ++frame) {
    Play(0.05);
    ASSERT_NEAR(turn(), 0, 0.001f);
    ASSERT_NEAR(badge.Place().LocalScale().x, 1, 0.001f);
    ASSERT_EQ(sparks.Count(), 0u);
  }
  // The guest goes one unit a second: 59 + 6 + 40 * 0.05 seconds give 67, so this tween never
  // rested.
  EXPECT_NEAR(guest.Place().LocalPosition().x, 67, 0.2f) << "who is on his way somewhere arrives all the same";

  Input::MoveMouse({5, 5});
  Play(1);
  EXPECT_GT(std::abs(turn()), 0.001f);
  EXPECT_GT(sparks.Count(), 0u);
  EXPECT_GT(badge.Place().LocalScale().x, 1);
}

TEST_F(PresenceTest, WhatBeginsWhileALoopRestsIsPlayedToItsEnd) {
  SkeletonView& chest = Object::Make("chest").Add<SkeletonView>();
  chest.Data = std::make_shared<SkeletonData>(*FromJson<SkeletonData>(R"({
    "Bones": [{"Name": "lid"}], "Animations": {"WAIT": {"Duration": 4}, "OPEN": {"Duration": 1}}})"));
  chest.Loop("WAIT");
  Play(70);
  bool isOpen = false;
  // OPEN lasts one second, so two are enough if it isn't held back along with the loop.
  chest.Play("OPEN").OnCompleted([&] { isOpen = true; }, &chest);
  Play(2);
  EXPECT_TRUE(isOpen);

  chest.Loop("WAIT");
  Play(5);
  chest.FadeOut(0.5f);
  Play(1);
  EXPECT_EQ(chest.CurrentFrame(), -1);
}

TEST_F(PresenceTest, APictureThatChangesWhileNobodyIsThereIsSoonShown) {
  Bitmap red(10, 10), screen(100, 100);
  std::fill_n(red.Row(0), 100, 0xFFFF0000u);
  const Sprite sprite{"red", {10, 10}, {0, 0, 10, 10}, {}, red.View(), 1};
  run_.SetTarget(TargetOf(screen));
  Play(70);
  EXPECT_TRUE(run_.Changed().empty());

  Object::Make("lamp").Add<SpriteRenderer>().Sprite = &sprite;
  bool isShown = false;
  // The change may take a few frames to show, but no more than six, which is 0.3 seconds.
  for (int frame = 0; frame < 6; ++frame) {
    Play(0.05);
    isShown |= !run_.Changed().empty();
  }
  EXPECT_TRUE(isShown);

  Play(1);
  // RedrawAll has to show in the very next frame, without that delay.
  run_.RedrawAll();
  Play(0.05);
  EXPECT_FALSE(run_.Changed().empty()) << "what the desktop has lost can't wait";
}

}  // namespace quillon
