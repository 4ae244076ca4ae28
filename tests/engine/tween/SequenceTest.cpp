/*
 * Checks sequences, which play tweens, pauses and actions on one common timeline. Time moves only
 * when a test asks for a frame, which advances the clock, updates the tweens, lets the world
 * remove what was destroyed and then lets the tweens clean up. Most results are compared as a row
 * of positions, one for each frame, or as a list of lines that callbacks have written. The last
 * test lets random callbacks interfere with each other and checks that each tween still ends once.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "engine/tween/Sequence.h"
#include "engine/tween/Tweens.h"

namespace quillon {
namespace {

using Places = std::vector<int>;

class SequenceTest : public testing::Test {
 protected:
  void SetUp() override { Time::Begin(std::make_shared<HandClock>()); }
  // Tweens go before the objects that they move.
  void TearDown() override { Tweens::Clear(), World::Clear(); }

  static void Frame(double seconds = 0.1) {
    Time::NextFrame(seconds);
    Tweens::Update();
    World::EndFrame();
    Tweens::EndFrame();
  }

  static Tween MoveX(Object& object, float to, float duration) {
    return Tweens::LocalMoveX(object, to, duration).Ease(Ease::Linear);
  }
  static Tween MoveY(Object& object, float to, float duration) {
    return Tweens::LocalMoveY(object, to, duration).Ease(Ease::Linear);
  }
  /// X and Y, as tens and ones, after each of the next frames.
  Places Steps(int frames) {
    Places steps;
    for (int i = 0; i < frames; ++i) {
      Frame();
      Vec3 at = object_.Place().LocalPosition();
      // With x at 2 and y at 1 this gives 21. Rounding hides the small errors of adding up frame
      // times.
      steps.push_back(int(std::lround(at.x)) * 10 + int(std::lround(at.y)));
    }
    return steps;
  }
  std::function<void()> Tell(std::string line) {
    return [this, line] { story_.push_back(line); };
  }
  // Hands over the lines and empties the story, so each check sees only what came since the last
  // one.
  std::vector<std::string> Told() { return std::exchange(story_, {}); }

  Object& object_ = Object::Make("object");
  std::vector<std::string> story_;
};

using Lines = std::vector<std::string>;

TEST_F(SequenceTest, StepsTakeTheirPlacesInTime) {
  struct {
    const char* Name;
    std::function<Tween()> Make;
    // Six frames of 0.1 seconds. A joined step starts together with the last appended one: behind
    // a pause of 0.1 both begin there, giving 0, 11, 22. By speed, 2 units at 10 a second take 0.2
    // seconds, and the step without duration lands in the same frame, hence 21.
    Places Way;
  } cases[] = {
      {"append",
       [&] { return Sequence::Make().Append(MoveX(object_, 2, 0.2f)).Append(MoveY(object_, 2, 0.2f)); },
       {10, 20, 21, 22, 22, 22}},
      {"join",
       [&] { return Sequence::Make().Append(MoveX(object_, 2, 0.2f)).Join(MoveY(object_, 2, 0.2f)); },
       {11, 22, 22, 22, 22, 22}},
      {"join the last",
       [&] { return Sequence::Make().AppendPause(0.1f).Append(MoveX(object_, 2, 0.2f)).Join(MoveY(object_, 2, 0.2f)); },
       {0, 11, 22, 22, 22, 22}},
      {"join behind a leading pause alone",
       [&] { return Sequence::Make().LeadingPause(0.2f).Join(MoveX(object_, 2, 0.2f)); },
       {0, 0, 10, 20, 20, 20}},
      {"a step's own delay",
       [&] {
         // The steps share their starting point but wait separately: at 0.2 seconds x is at 1 and
         // y about to begin, at 0.3 x is at 2 and y at 1.
         return Sequence::Make().Append(MoveX(object_, 2, 0.2f).Delay(0.1f)).Join(MoveY(object_, 2, 0.2f).Delay(0.2f));
       },
       {0, 10, 21, 22, 22, 22}},
      {"insert",
       [&] { return Sequence::Make().Append(MoveX(object_, 2, 0.2f)).Insert(0.1f, MoveY(object_, 2, 0.2f)); },
       {10, 21, 22, 22, 22, 22}},
      {"delayed as a whole",
       [&] { return Sequence::Make().Append(MoveX(object_, 2, 0.2f)).Delay(0.3f); },
       {0, 0, 0, 10, 20, 20}},
      {"rounds, with the pause in each",
       [&] { return Sequence::Make().Append(MoveX(object_, 2, 0.2f)).LeadingPause(0.1f).Loops(2); },
       {0, 10, 20, 0, 10, 20}},
      {"endless",
       [&] { return Sequence::Make().Append(MoveX(object_, 1, 0.1f)).Append(MoveY(object_, 1, 0.1f)).Loops(-1); },
       {10, 11, 10, 11, 10, 11}},
      {"relative",
       [&] {
         // Each step adds 1 to where it began, giving 1 and 2. The second round goes through the
         // same places again and doesn't climb on to 3.
         return Sequence::Make().Append(MoveX(object_, 1, 0.1f)).Append(MoveX(object_, 1, 0.1f)).Relative().Loops(2);
       },
       {10, 20, 10, 20, 20, 20}},
      {"nested",
       [&] {
         // Up and down twice takes 0.4 seconds, so the last step of the outer sequence begins only
         // after the fifth frame.
         Sequence hop = Sequence::Make().Append(MoveY(object_, 1, 0.1f)).Append(MoveY(object_, 0, 0.1f));
         return Sequence::Make().Append(MoveX(object_, 1, 0.1f)).Append(hop.Loops(2)).Append(MoveX(object_, 2, 0.1f));
       },
       {10, 11, 10, 11, 10, 20}},
      {"by speed",
       [&] { return Sequence::Make().Append(MoveX(object_, 2, 10).SpeedBased()).Append(MoveY(object_, 1, 0)); },
       {10, 21, 21, 21, 21, 21}},
  };
  for (auto& c : cases) {
    object_.Place().SetLocalPosition({0, 0});
    Tween sequence = c.Make();
    EXPECT_EQ(Steps(6), c.Way) << c.Name;
    // Ends the endless case, which would otherwise go on moving the object during the next one.
    sequence.Kill();
  }
}

TEST_F(SequenceTest, TellsOfItselfAndItsSteps) {
  // A step completes in each round, but it ends only once, in the last round, because until then
  // it will be played again.
  auto step = [&](const std::string& name) {
    return MoveX(object_, 2, 0.1f).OnCompleted(Tell(name)).OnEnded(Tell(name + " ended"));
  };
  Tween sequence = Sequence::Make()
                       .Append(step("first"))
                       .AppendAction(Tell("action"))
                       .Append(step("second"))
                       .Loops(2)
                       .OnCompleted(Tell("completed"))
                       .OnEnded(Tell("ended"));
  Frame(), Frame();
  EXPECT_EQ(Told(), (Lines{"first", "action", "second"}));
  // One round of 0.2 seconds is over, out of two.
  EXPECT_FLOAT_EQ(sequence.ElapsedShare(), 0.5f);
  Frame(), Frame();
  EXPECT_EQ(Told(), (Lines{"first", "first ended", "action", "second", "second ended", "completed", "ended"}));

  // A long frame leaves nothing out.
  sequence =
      Sequence::Make().Append(step("first")).AppendAction(Tell("action")).Loops(3).OnCompleted(Tell("completed"));
  // Five seconds are far more than the three rounds of 0.1, and yet each callback is heard, in
  // order.
  Frame(5);
  EXPECT_EQ(Told(), (Lines{"first", "action", "first", "action", "first", "first ended", "action", "completed"}));
}

TEST_F(SequenceTest, IsKilledWithTheLastStepThatMovesSomething) {
  Object& other = Object::Make("other");
  Tween sequence = Sequence::Make()
                       .Append(MoveX(object_, 2, 0.2f).OnEnded(Tell("object ended")))
                       .Join(MoveX(other, 2, 0.4f).OnEnded(Tell("other ended")))
                       .AppendAction(Tell("never"))
                       .OnCompleted(Tell("never"))
                       .OnEnded(Tell("sequence ended"));
  Frame();
  EXPECT_TRUE(Tweens::IsTweening(other));
  // The step on this object ends with it, while the sequence goes on for the sake of the other.
  // Once that is killed as well, only an action is left, which moves nothing; the sequence then
  // ends without running it and without completing.
  object_.Destroy();
  Frame();
  EXPECT_EQ(Told(), (Lines{"object ended"}));
  EXPECT_TRUE(sequence.IsPlaying());
  Tweens::Kill(other);
  EXPECT_EQ(Told(), (Lines{"other ended", "sequence ended"}));
  EXPECT_FALSE(sequence.IsActive());
}

TEST_F(SequenceTest, RestartsAsAWhole) {
  // Without Kept the sequence would be gone once it has ended, and there would be nothing to
  // restart.
  Tween sequence = Sequence::Make().Append(MoveX(object_, 1, 0.1f)).Append(MoveY(object_, 1, 0.1f)).Kept();
  EXPECT_EQ(Steps(3), (Places{10, 11, 11}));
  // Restarting puts the object back at once, before the next frame.
  sequence.Restart();
  EXPECT_EQ(object_.Place().LocalPosition(), Vec3(0, 0));
  EXPECT_EQ(Steps(1), (Places{10}));
  sequence.Pause();
  EXPECT_EQ(Steps(2), (Places{10, 10}));
  sequence.Resume();
  EXPECT_EQ(Steps(1), (Places{11}));
}

/// Hundreds of tweens and sequences whose callbacks start, kill, restart and pause others, and destroy objects.
TEST_F(SequenceTest, StandsWhateverCallbacksDo) {
  // The fixed seed makes a failure come back in the same way on each run.
  Random random(7);
  std::vector<Ref<Object>> objects(20);
  std::vector<Tween> tweens(200);
  Tween sequence;
  int begun = 0, ended = 0;
  auto object = [&]() -> Ref<Object>& { return objects[std::size_t(random.Int(0, 20))]; };
  auto tween = [&]() -> Tween& { return tweens[std::size_t(random.Int(0, 200))]; };

  // Declared empty before the functions that use it and filled after them, because the deeds call
  // make, and make hands out act as a callback that picks from the deeds.
  std::vector<std::function<void()>> deeds;
  auto act = [&] {
    if (!deeds.empty()) deeds[std::size_t(random.Int(0, int(deeds.size())))]();
  };
  auto make = [&] {
    Ref<Object>& target = object();
    if (!target) target = Object::Make("random");
    // From 0 to 0.35 seconds, so some tweens have no duration at all and end in the frame in which
    // they begin.
    float duration = 0.05f * float(random.Int(0, 8));
    Tween made =
        random.Int(0, 2) ? Tweens::Scale(target, 2, duration) : Tweens::BlendLocalMove(target, {1, 1}, duration);
    ++begun;
    // The count is attached before the random callback, so an end is counted even if that callback
    // then kills or restarts something.
    made.OnEnded([&] { ++ended; }).Loops(random.Int(1, 3)).Delay(0.05f * float(random.Int(0, 3)));
    int event = random.Int(0, 4);
    if (event == 0) made.OnStarted(act);
    if (event == 1) made.OnUpdate([&](float) { act(); });
    if (event == 2) made.OnCompleted(act);
    if (event == 3) made.OnEnded(act);
    return made;
  };
  // Making a tween stands here twice so that enough of them are begun to keep up with those that
  // are killed. Replacing a handle does not end the tween it stood for, which still has to be
  // counted when it ends.
  deeds = {
      [&] { tween() = make(); },
      [&] { tween() = make(); },
      [&] { sequence = Sequence::Make().Append(make()).Join(make()).Append(Sequence::Make().Append(make())); },
      [&] { sequence.Pause(); },
      [&] { tween().Pause(); },
      [&] { tween().Resume(); },
      [&] { tween().Restart(); },
      [&] { tween().OnCompleted(act); },
      [&] { tween().Kill(); },
      [&] { Tweens::Kill(object()); },
      [&] {
        if (Object* doomed = object().Get()) doomed->Destroy();
      },
  };
  for (int frame = 0; frame < 400; ++frame) {
    for (int i = 0; i < 5; ++i) act();
    Frame(0.02);
  }
  EXPECT_GT(begun, 1000);

  // With no deeds left, act does nothing, so callbacks that run during the last ends can't begin
  // anything new.
  deeds.clear();
  for (Ref<Object>& last : objects) {
    if (last) last->Destroy();
  }
  // The tweens lose their targets in this frame, paused ones too, and each must be told of its end
  // here if it has not ended before.
  Frame();
  EXPECT_EQ(begun, ended) << "each has ended exactly once";
}

}  // namespace
}  // namespace quillon
