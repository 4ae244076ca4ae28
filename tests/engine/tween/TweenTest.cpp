/*
 * Checks single tweens: what they change, which way they take, when their callbacks run and how
 * they end. A hand-driven clock makes frames exact, and each frame runs tasks, tweens, the world's
 * removals and the tweens' own clean-up, in that order. Tests mostly read the object's x after
 * each frame, or a story that callbacks have written line by line. Handles are kept to see whether
 * a tween is still active, playing or over, as this differs for tweens that are paused, kept or
 * killed.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <ctime>

#include "engine/core/Log.h"
#include "engine/core/Presence.h"
#include "engine/core/Task.h"
#include "engine/core/Time.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "engine/tween/Sequence.h"
#include "engine/tween/Tweens.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

/// Has a colour and a value.
class Lamp : public Component, public HasColor, public HasValue {
 public:
  Color GetColor() const override { return color_; }
  void SetColor(Color color) override { color_ = color; }
  float GetValue() const override { return value_; }
  void SetValue(float value) override { value_ = value; }

 private:
  // Red and opaque: the fade first takes the opacity to 0, and the tint to white then brings green
  // and opacity up from 0 together, so both are at a half midway.
  Color color_{1, 0, 0, 1};
  float value_ = 0;
};

class TweenTest : public testing::Test {
 protected:
  void SetUp() override {
    Time::Begin(std::make_shared<HandClock>());
    Presence::Notice();  // without anybody there, what goes on for ever rests
  }
  // Tasks go first because they may still be awaiting a tween, and tweens go before the objects
  // they move.
  void TearDown() override { Tasks::UnwindAll(), Tweens::Clear(), World::Clear(); }

  static void Frame(double seconds = 0.1) {
    Time::NextFrame(seconds);
    Tasks::RunPhase();
    Tweens::Update();
    // Destroyed objects go here, before the tweens clean up, so a tween whose target has died ends
    // in the same frame.
    World::EndFrame();
    Tweens::EndFrame();
  }
  static void Frames(int count) {
    while (count-- > 0) Frame();
  }

  std::function<void()> Tell(std::string line) {
    return [this, line] { story_.push_back(line); };
  }
  /// Has a tween tell all that happens to it.
  Tween Follow(Tween tween, const std::string& name) {
    // Adds its callbacks behind those the tween already has, and what a test adds to the result is
    // heard after these.
    return tween.OnStarted(Tell(name + " started"))
        .OnCompleted(Tell(name + " completed"))
        .OnEnded(Tell(name + " ended"));
  }
  Lines Told() { return std::exchange(story_, {}); }

  float X() const { return object_.Place().LocalPosition().x; }
  /// X after each of the next frames.
  std::vector<int> Steps(int frames) {
    std::vector<int> steps;
    // The x is read after the whole frame. Halves are rounded away from zero, so 482.5 is reported
    // as 483.
    for (int i = 0; i < frames; ++i) Frame(), steps.push_back(int(std::lround(X())));
    return steps;
  }
  Tween MoveTo(float x, float duration) { return Tweens::LocalMoveX(object_, x, duration).Ease(Ease::Linear); }

  Object& object_ = Object::Make("object");
  Lines story_;
};

using Places = std::vector<int>;

TEST_F(TweenTest, MovesEveryValue) {
  Object& parent = Object::Make("parent");
  parent.Place().SetLocalPosition({100, 0});
  // The parent stands at 100, so world and local places differ and a mix-up of the two would show.
  object_.SetParent(&parent);
  Lamp& lamp = object_.Add<Lamp>();
  Transform& place = object_.Place();
  float told = 0;
  struct {
    const char* Name;
    Tween Made;
    std::function<Vec3()> Now;
    // Each case begins where the one before it has left the object. After the full spin to 700
    // degrees, which is 20 short of two turns, the shortest way back to 0 passes -10.
    Vec3 Half, End;
  } cases[] = {
      {"world", Tweens::Move(object_, {200, 20, 2}, 1), [&] { return place.Position(); }, {150, 10, 1}, {200, 20, 2}},
      {"world x", Tweens::MoveX(object_, 0, 1), [&] { return place.Position(); }, {100, 20, 2}, {0, 20, 2}},
      {"world y", Tweens::MoveY(object_, 0, 1), [&] { return place.Position(); }, {0, 10, 2}, {0, 0, 2}},
      {"local", Tweens::LocalMove(object_, {0, 0}, 1), [&] { return place.LocalPosition(); }, {-50, 0, 1}, {}},
      {"local x", Tweens::LocalMoveX(object_, 8, 1), [&] { return place.LocalPosition(); }, {4, 0}, {8, 0}},
      {"local y", Tweens::LocalMoveY(object_, 8, 1), [&] { return place.LocalPosition(); }, {8, 4}, {8, 8}},
      {"anchored", Tweens::AnchoredMove(object_, {0, 0}, 1), [&] { return place.AnchoredPosition(); }, {4, 4}, {}},
      {"anchored x", Tweens::AnchoredMoveX(object_, 8, 1), [&] { return place.AnchoredPosition(); }, {4, 0}, {8, 0}},
      {"anchored y", Tweens::AnchoredMoveY(object_, 8, 1), [&] { return place.AnchoredPosition(); }, {8, 4}, {8, 8}},
      {"scale", Tweens::Scale(object_, 3, 1), [&] { return place.LocalScale(); }, {2, 2, 2}, {3, 3, 3}},
      {"scale x", Tweens::ScaleX(object_, 5, 1), [&] { return place.LocalScale(); }, {4, 3, 3}, {5, 3, 3}},
      {"scale y", Tweens::ScaleY(object_, 5, 1), [&] { return place.LocalScale(); }, {5, 4, 3}, {5, 5, 3}},
      {"turns", Tweens::Spin(object_, {0, 0, 700}, 1), [&] { return place.LocalRotation(); }, {0, 0, 350}, {0, 0, 700}},
      {"shortest turn", Tweens::Rotate(object_, {0, 0, 0}, 1), [&] { return place.LocalRotation(); }, {0, 0, -10}, {}},
      {"opacity",
       Tweens::Fade(lamp, 0, 1),
       [&] { return Vec3(lamp.GetColor().r, lamp.GetColor().a); },
       {1, .5},
       {1, 0}},
      {"colour",
       Tweens::Tint(lamp, White, 1),
       [&] { return Vec3(lamp.GetColor().g, lamp.GetColor().a); },
       {.5, .5},
       {1, 1}},
      {"value", Tweens::Value(lamp, 6, 1), [&] { return Vec3(lamp.GetValue(), 0); }, {3, 0}, {6, 0}},
      {"number",
       Tweens::Number(object_, 2, 4, 1, [&](float n) { told = n; }),
       [&] { return Vec3(told, 0); },
       {3, 0},
       {4, 0}},
  };
  // All tweens exist from the beginning but are held, and each is let go in turn. This works only
  // because a tween reads its start when it begins, not when it is made.
  for (auto& c : cases) c.Made.Pause();
  for (auto& c : cases) {
    if (std::string(c.Name) == "size") place.AddRect(), place.SetSize({0, 0});
    c.Made.Ease(Ease::Linear).Resume();
    Frame(0.5);
    // Half way a small error is allowed, but the end must be met exactly.
    EXPECT_LT((c.Now() - c.Half).Length(), 1e-3) << c.Name << ", half way";
    Frame(0.5);
    EXPECT_EQ(c.Now(), c.End) << c.Name << ", at its end";
    EXPECT_FALSE(c.Made.IsActive()) << c.Name;
  }
}

TEST_F(TweenTest, TakesItsWay) {
  object_.Place().SetLocalPosition({10, 0});
  auto at = [&] { return object_.Place().Position(); };

  // Two arcs in one second, from 10 to 30: the first one is at its top after a quarter, at 15, and
  // comes down at 20.
  Tweens::Jump(object_, {30, 0}, 8, 2, 1);
  Frame(0.25);
  EXPECT_EQ(at(), Vec3(15, 8)) << "on top of the first arc";
  Frame(0.25);
  EXPECT_EQ(at(), Vec3(20, 0)) << "between two arcs";
  Frame(0.5);
  EXPECT_EQ(at(), Vec3(30, 0));

  // Two corners, 10 and 30 away: the speed is even, not the time for each part.
  Tweens::Path(object_, {{30, 10}, {60, 10}}, 4);
  Frame(1);
  EXPECT_EQ(at(), Vec3(30, 10));
  Frame(1.5);
  EXPECT_EQ(at(), Vec3(45, 10));
  Frame(1.5);
  EXPECT_EQ(at(), Vec3(60, 10));

  // The curve is at 2 half way, so twice the distance is added to (60, 10), giving (-60, -10),
  // before it settles at (0, 0).
  Tweens::Move(object_, {-60, -10}, 0.5f).Relative().Ease(Curve{{0, 2, 1}});
  Frame(0.25);
  EXPECT_EQ(at(), Vec3(-60, -10)) << "the drawn curve goes too far and comes back";
  Frame(0.25);
  EXPECT_EQ(at(), Vec3(0, 0));

  // With SpeedBased the third argument is a speed. The distance is 50, from legs of 30 and 40, so
  // it takes half a second.
  Tween fast = Tweens::Move(object_, {30, 40}, 100).SpeedBased();
  Frame(0.4);
  EXPECT_TRUE(fast.IsActive());
  Frame(0.1);
  EXPECT_FALSE(fast.IsActive()) << "50 units at 100 a second";
}

TEST_F(TweenTest, PunchesAndShakesEndWhereTheyBegan) {
  struct {
    const char* Name;
    std::function<Tween()> Make;
    std::function<Vec3()> Now;
    // The greatest distance from the start that is allowed. The object must also go at least a
    // fifth of it, or a tween that does nothing would pass.
    float Reach;
  } cases[] = {
      {"punch", [&] { return Tweens::PunchScale(object_, {2, 0}, 0.5f, 1); },
       [&] { return object_.Place().LocalScale(); }, 2},
      {"turn", [&] { return Tweens::PunchRotation(object_, {0, 0, 5}, 0.5f); },
       [&] { return object_.Place().LocalRotation(); }, 5},
      {"shake", [&] { return Tweens::ShakePosition(object_, {4, 0}, 0.5f); },
       [&] { return object_.Place().LocalPosition(); }, 4},
      {"shaken scale", [&] { return Tweens::ShakeScale(object_, {1, 0}, 0.5f); },
       [&] { return object_.Place().LocalScale(); }, 1},
  };
  for (auto& c : cases) {
    Vec3 start = c.Now();
    c.Make();
    float farthest = 0;
    // 49 frames of 0.01 stop just before the end at 0.5 seconds; the fiftieth must bring back the
    // start exactly.
    for (int i = 0; i < 49; ++i) Frame(0.01), farthest = std::max(farthest, (c.Now() - start).Length());
    EXPECT_GT(farthest, c.Reach * 0.2f) << c.Name;
    EXPECT_LE(farthest, c.Reach * 1.001f) << c.Name;
    Frame(0.01);
    EXPECT_EQ(c.Now(), start) << c.Name;
  }
}

TEST_F(TweenTest, BlendedMovesAddUpAndOthersOverrule) {
  Tweens::BlendLocalMove(object_, {10, 0}, 0.2f).Ease(Ease::Linear);
  Tweens::BlendLocalMove(object_, {100, 0}, 0.2f).Ease(Ease::Linear);
  EXPECT_EQ(Steps(2), (Places{55, 110}));
  MoveTo(0, 0.2f);
  // In the first frame the earlier tween takes x from 110 to 55. This one begins after it and
  // reads 55, so it is at 482.5 half way to 910.
  MoveTo(910, 0.2f);
  EXPECT_EQ(Steps(2), (Places{483, 910})) << "the later one wins, from where the first has brought it";
}

TEST_F(TweenTest, ReadsItsStartOnceWhenItBegins) {
  Tween tween = MoveTo(10, 0.2f).Delay(0.2f).Loops(2).Kept();
  Frame();
  object_.Place().SetLocalPosition({6, 0});
  // The delay ends at 0.2 seconds with x at 6, which becomes the start. Both rounds then go 8, 10,
  // and the delay isn't repeated between them.
  EXPECT_EQ(Steps(5), (Places{6, 8, 10, 8, 10}));
  object_.Place().SetLocalPosition({0, 0});
  // Restarting puts back the start that was read the first time, 6, and not the 0 that was set
  // just now.
  tween.Restart();
  EXPECT_EQ(Steps(6), (Places{6, 6, 8, 10, 8, 10})) << "the delay is repeated, the start value kept";
}

TEST_F(TweenTest, GoesOnAfterARound) {
  struct {
    const char* Name;
    int Count;
    Loop Kind;
    // Seven frames of 0.1 seconds, two for each round. At the end of a round its last value is
    // shown, 10, and not the start of the next; Incremental adds 10 in each round and so stops at
    // 30.
    Places Way;
  } cases[] = {
      {"once", 1, Loop::Restart, {5, 10, 10, 10, 10, 10, 10}},
      {"again", 3, Loop::Restart, {5, 10, 5, 10, 5, 10, 10}},
      {"for ever", -1, Loop::Restart, {5, 10, 5, 10, 5, 10, 5}},
      {"back and forth", 2, Loop::BackAndForth, {5, 10, 5, 0, 0, 0, 0}},
      {"on and on", 3, Loop::Incremental, {5, 10, 15, 20, 25, 30, 30}},
  };
  for (auto& c : cases) {
    object_.Place().SetLocalPosition({0, 0});
    Tween tween = MoveTo(10, 0.2f).Loops(c.Count, c.Kind);
    EXPECT_EQ(Steps(7), c.Way) << c.Name;
    EXPECT_EQ(tween.IsActive(), c.Count < 0) << c.Name;
    tween.Kill();
  }
}

TEST_F(TweenTest, NothingHappensInsideTheCallThatMakesIt) {
  // Even without a duration nothing runs until the next frame, so callbacks can be added after the
  // tween is made and still hear everything.
  Follow(MoveTo(5, 0), "first").OnCompleted([&] {
    Follow(MoveTo(7, 0), "second");
    Follow(Tweens::LocalMoveY(object_, 1, 1), "slow");
  });
  EXPECT_TRUE(Told().empty());
  Frame();
  EXPECT_EQ(X(), 5);
  EXPECT_EQ(Told(), (Lines{"first started", "first completed", "first ended"}));
  Frame();
  EXPECT_EQ(X(), 7) << "what is made while tweens move goes on in the next frame";
  EXPECT_EQ(Told(), (Lines{"second started", "second completed", "second ended", "slow started"}));
}

TEST_F(TweenTest, TellsWhatHappensInOrder) {
  Tween a = Follow(MoveTo(10, 0.2f), "a").Loops(2).OnUpdate([&](float elapsed) {
    story_.push_back("a at " + std::to_string(int(std::lround(elapsed * 10))));
  });
  Follow(MoveTo(20, 0.4f), "b");
  Tween late = Follow(MoveTo(0, 1), "late").Delay(0.3f);
  Frames(3);
  // Tweens take their turns in the order in which they were made, and the elapsed time runs on
  // through the rounds: a at 3 is already in the second one. The late one starts in the very frame
  // in which its delay of 0.3 is over.
  EXPECT_EQ(Told(), (Lines{"a started", "a at 1", "b started", "a at 2", "a at 3", "late started"}));
  EXPECT_FLOAT_EQ(a.ElapsedShare(), 0.75f);
  // Added while the tween is under way, it is called behind the completion that was there already.
  a.OnCompleted(Tell("a completed again"));
  Frame();
  EXPECT_EQ(Told(), (Lines{"a at 4", "a completed", "a completed again", "a ended", "b completed", "b ended"}));
  late.Kill();
  late.Kill();
  EXPECT_EQ(Told(), (Lines{"late ended"})) << "a kill never completes";
}

TEST_F(TweenTest, CallbacksMayDoAnythingToTheirOwnTween) {
  Tween doomed = Follow(MoveTo(10, 1), "doomed");
  // The kill takes effect at once, so the second callback of the same update isn't called any
  // more. The end is told once, although the next line kills again from inside it.
  doomed.OnUpdate([&](float) { doomed.Kill(); }).OnUpdate([&](float) { ADD_FAILURE() << "it was killed before"; });
  doomed.OnEnded([&] { EXPECT_FALSE(doomed.IsActive()), doomed.Kill(); });
  Frame();
  EXPECT_EQ(Told(), (Lines{"doomed started", "doomed ended"}));

  // Once more from its own completion, which then waits for the true end.
  int rounds = 0;
  // Declared first because the callback refers to the variable, which holds the tween only after
  // the assignment.
  Tween again;
  again = Follow(MoveTo(10, 0.1f), "again").OnCompleted([&] {
    if (++rounds < 3) again.Restart();
  });
  Frames(5);
  EXPECT_EQ(rounds, 3);
  // The completion restarts the tween twice. Its end is held back until a completion leaves it
  // finished, so it is told once and not three times.
  EXPECT_EQ(std::count(story_.begin(), story_.end(), "again ended"), 1);
  // Throws away what has been told, so that the next check starts empty.
  Told();

  // A completion that is added by another is heard too.
  Tween flight = MoveTo(10, 0.1f);
  flight.OnCompleted([&] { flight.OnCompleted(Tell("verdict")); });
  // One that replaces all before leaves only itself.
  Follow(MoveTo(10, 0.1f), "replaced").OnlyOnCompleted(Tell("instead"));
  Frame();
  EXPECT_EQ(Told(), (Lines{"verdict", "replaced started", "instead", "replaced ended"}));
}

TEST_F(TweenTest, AFailingCallbackIsLoggedAndTheNextGoesOn) {
  LogCapture log;
  // The failing callback is added first, and the others follow it: the one for the start is still
  // called and the tween goes on to its end.
  Follow(MoveTo(1, 0).OnStarted([] { throw std::runtime_error("no coins"); }), "a");
  Frame();
  EXPECT_EQ(Told(), (Lines{"a started", "a completed", "a ended"}));
  EXPECT_EQ(log.Errors(), (Lines{"Failure in a tween on object: no coins"}));
}

TEST_F(TweenTest, CanBePausedKeptAndRestarted) {
  Tween press = Follow(MoveTo(4, 0.2f).Relative().Delay(0.1f).Kept().Pause(), "press");
  Frames(3);
  EXPECT_TRUE(Told().empty() && press.IsActive() && !press.IsPlaying() && !Tweens::IsTweening(object_));
  for (int i = 0; i < 2; ++i) {
    // A restart also undoes the pause. The move is relative, but both rounds run from 0 to 4,
    // because the start is read once and then kept.
    press.Restart();
    EXPECT_TRUE(Tweens::IsTweening(object_));
    EXPECT_EQ(Steps(4), (Places{0, 2, 4, 4}));
    EXPECT_EQ(Told(), (Lines{"press started", "press completed", "press ended"}));
    // Being kept, it stays active after its end, but it no longer counts as playing or as moving
    // the object.
    EXPECT_TRUE(press.IsActive() && press.HasEnded() && !press.IsPlaying() && !Tweens::IsTweening(object_));
  }
  press.Kill();
  EXPECT_TRUE(Told().empty()) << "it had ended already";
  EXPECT_FALSE(press.IsActive());

  Tween late = MoveTo(10, 0.2f).Delay(5);
  Frame();
  // The time already waited counts: 0.1 has gone, so one more frame ends the delay with x at 4,
  // and the next is half way to 10.
  late.Delay(0.2f);
  EXPECT_EQ(Steps(2), (Places{4, 7}));
  Tweens::Pause(object_);
  EXPECT_EQ(Steps(2), (Places{7, 7}));
  Tweens::Resume(object_);
  EXPECT_EQ(Steps(1), (Places{10}));

  Tween step = MoveTo(6, 0.2f);
  // Inside a sequence the step follows whatever happens to the whole, so pausing everything stops
  // it too.
  Sequence::Make().Append(step).Loops(-1);
  EXPECT_EQ(Steps(1), (Places{8}));
  Tweens::PauseAll();
  EXPECT_EQ(Steps(1), (Places{8}));
  EXPECT_FALSE(step.IsPlaying());
  // Starts from the beginning, at 10, and not from the 8 where the pause has held it.
  Tweens::RestartAll();
  EXPECT_EQ(Steps(2), (Places{8, 6}));
}

TEST_F(TweenTest, DiesWithItsTargetAtTheEndOfTheFrame) {
  Lamp& lamp = object_.Add<Lamp>();
  Object& other = Object::Make("other");
  Tween onObject = Follow(MoveTo(10, 1), "move");
  Tween onLamp = Follow(Tweens::Fade(lamp, 0, 1), "fade").OnEnded(Tell("never: its owner is dead"), lamp);
  // The second argument names an owner for the callback, apart from the tween's target. When the
  // lamp dies, this callback falls silent, but the tween on the other object goes on.
  Tween onOther = Tweens::LocalMoveX(other, 5, 1).OnUpdate([&](float) { ADD_FAILURE() << "its owner is dead"; }, lamp);
  lamp.Remove();
  // Held during the frame in which the lamp is removed, so that it first moves again when the
  // owner is surely gone.
  Tweens::Pause(other);
  Frame();
  EXPECT_EQ(Told(), (Lines{"move started", "fade started", "fade ended"}));
  EXPECT_FALSE(onLamp.IsActive());
  Tweens::Resume(other);
  object_.SetActive(false);
  Frame();
  EXPECT_FLOAT_EQ(onObject.Elapsed(), 0.2f) << "it goes on while its object is inactive";
  object_.Destroy();
  // Destroying only marks the object for now; the tween ends when the frame does.
  EXPECT_TRUE(Told().empty());
  Frame();
  EXPECT_EQ(Told(), (Lines{"move ended"}));
  EXPECT_FALSE(onObject.IsActive());
  EXPECT_TRUE(onOther.IsActive());

  // One on something dead ends with the frame, and so does one on nothing.
  Follow(Tweens::Scale(Ref<Object>(), 2, 1), "nothing");
  Frame();
  EXPECT_EQ(Told(), (Lines{"nothing ended"}));
}

/// Cleans up after itself, as popups do.
class Tidy : public Component {
 public:
  void OnDestroyed() override { Tweens::Kill(Owner()); }
};

TEST_F(TweenTest, ADyingObjectMayKillItsTweensItself) {
  object_.Add<Tidy>();
  Follow(MoveTo(10, 1), "move");
  object_.Destroy();
  // Runs the frame's last steps one by one to see which of them ends the tween. The component does
  // so while the object is being removed, and the tweens' clean-up must not tell of it a second
  // time.
  Time::NextFrame(0.1);
  World::EndFrame();
  EXPECT_EQ(Told(), (Lines{"move ended"}));
  Tweens::EndFrame();
  EXPECT_TRUE(Told().empty());
}

TEST_F(TweenTest, IsFoundByObjectAndByComponent) {
  Lamp& lamp = object_.Add<Lamp>();
  Follow(MoveTo(10, 1), "move");
  Follow(Tweens::Fade(lamp, 0, 1), "fade");
  Follow(Tweens::Scale(Object::Make("other"), 2, 1), "other");
  // Killing by component leaves the object's other tweens alone, while killing by object, further
  // down, also reaches those on its components.
  Tweens::Kill(lamp);
  EXPECT_EQ(Told(), (Lines{"fade ended"}));
  EXPECT_FALSE(Tweens::IsTweening(lamp));
  EXPECT_TRUE(Tweens::IsTweening(object_));
  // Whoever starts a new one when the old one ends does not wait for ever.
  Follow(Tweens::Fade(lamp, 0, 1), "fade").OnEnded([&] { Follow(Tweens::Fade(lamp, 1, 1), "new fade"); });
  Tweens::Kill(object_);
  EXPECT_EQ(Told(), (Lines{"move ended", "fade ended"}));
  EXPECT_TRUE(Tweens::IsTweening(lamp));
  Tweens::KillSilently(object_);
  EXPECT_TRUE(Told().empty());
  EXPECT_FALSE(Tweens::IsTweening(object_));
}

TEST_F(TweenTest, AnObjectMayHaveAnyNumberOfThem) {
  const std::clock_t begin = std::clock();
  Object& pile = Object::Make("pile");
  std::vector<Tween> tweens;
  for (int i = 0; i < 100'000; ++i) tweens.push_back(Tweens::LocalMove(&pile, {1, 0, 0}, 1));
  // Kills every second tween, beginning with the last. The index is unsigned and counts down by 2,
  // so the number of tweens must be even for it to meet 0.
  for (std::size_t i = tweens.size(); i > 0; i -= 2) tweens[i - 1].Kill();
  Frame(0.1);
  EXPECT_TRUE(Tweens::IsTweening(&pile));
  Tweens::Kill(&pile);
  EXPECT_FALSE(Tweens::IsTweening(&pile));
  Frame(0.1);
  // Looking through all of them for each one would take half a minute.
  EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 3);
}

TEST_F(TweenTest, FollowsGameTimeOrRealTime) {
  Tween scaled = MoveTo(10, 0.2f), real = Tweens::LocalMoveY(object_, 10, 0.2f).RealTime();
  Time::SetScale(0);
  Frames(2);
  // With a scale of 0 game time stands still, yet two frames of 0.1 in real time were enough for
  // this one.
  EXPECT_FALSE(real.IsActive());
  EXPECT_TRUE(scaled.IsActive());
  Time::SetScale(0.5f);
  // At half speed a frame is worth 0.05 seconds, so three make 0.15 and the fourth reaches 0.2.
  Frames(3);
  EXPECT_TRUE(scaled.IsActive());
  Frame();
  EXPECT_FALSE(scaled.IsActive());
}

Task<> Await(Tween tween) { co_await tween; }

TEST_F(TweenTest, CanBeAwaitedHoweverItEnds) {
  Object& other = Object::Make("other");
  Task<> completed = Await(MoveTo(1, 0.2f)), killed = Await(Tweens::Scale(object_, 2, 9));
  Task<> orphaned = Await(Tweens::Scale(other, 2, 9)), silent = Await(Tweens::ScaleX(object_, 2, 9));
  // This one stays alive after completing, so whoever awaits it must be woken by its completion
  // and not by its removal.
  Task<> kept = Await(MoveTo(2, 0.1f).Kept());
  Frame();
  EXPECT_TRUE(completed.IsRunning() && killed.IsRunning() && orphaned.IsRunning() && silent.IsRunning());
  Frame();
  // The tween was over in the first frame, but tasks run before tweens there, so the task went on
  // only in the second.
  EXPECT_TRUE(kept.IsDone());
  Tweens::Kill(object_), other.Destroy();
  Frames(2);
  EXPECT_TRUE(completed.IsDone() && killed.IsDone() && orphaned.IsDone() && silent.IsDone());
  // A handle without a tween has nothing to wait for, so the task is done without a single frame.
  EXPECT_TRUE(Await(Tween()).IsDone());
}

}  // namespace
}  // namespace quillon
