/*
 * Checks when coroutine tasks run, wait, hand over results and end. Calling a task function runs
 * it at once up to its first real wait; from then on Frame() drives it, moving the clock and then
 * running the task phase. Most tests collect lines in a shared Story and compare the order, which
 * shows both when a task went on and when its locals were freed. Clock and tasks are global, so
 * the fixture sets up a new clock before each test and unwinds leftover tasks after it.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <memory>

#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/core/Time.h"

namespace quillon {
namespace {

class TaskTest : public testing::Test {
 protected:
  // With this clock, time stands still until Frame() moves it, so the expected frame counts do not
  // depend on the machine.
  void SetUp() override { Time::Begin(std::make_shared<HandClock>()); }
  void TearDown() override { Tasks::UnwindAll(); }

  // The clock must move before the phase runs, or waits would be judged by the time of the
  // previous frame.
  static void Frame(double seconds = 0.1) {
    Time::NextFrame(seconds);
    Tasks::RunPhase();
  }
  // Gives up after 100 frames, so a result of 100 means that the task was still running.
  static int FramesUntilDone(const Task<>& task, double seconds = 0.1) {
    int frames = 0;
    while (task.IsRunning() && frames < 100) Frame(seconds), ++frames;
    return frames;
  }
};

Task<> Nothing() { co_return; }

// Wraps anything that can be awaited in a Task<>, so that the table of waits can hold one type of
// function. The wait is taken by value and lives in the coroutine, not in the caller's expression.
template <class Wait>
Task<> WaitFor(Wait wait) {
  co_await std::move(wait);
}

/// What happened, in order. Tasks take it by value, so it is shared.
struct Story {
  void Add(std::string line) const { Lines->push_back(std::move(line)); }
  std::shared_ptr<std::vector<std::string>> Lines = std::make_shared<std::vector<std::string>>();
};
using Lines = std::vector<std::string>;

/// Tells when a task's locals are freed.
struct Local {
  Story Told;
  std::string Name;
  ~Local() { Told.Add(Name + " freed"); }
};

// Nothing() is over as soon as it is called, so awaiting it costs no frame and "ends" follows
// "goes on" directly.
Task<> TellInSteps(Story story, std::string name) {
  story.Add(name + " begins");
  co_await NextFrame();
  story.Add(name + " goes on");
  co_await Nothing();
  story.Add(name + " ends");
}

TEST_F(TaskTest, RunsToItsFirstWaitAndGoesOnInLaterFrames) {
  Story story;
  // The returned task is dropped, yet it goes on: letting go of the handle does not cancel it.
  TellInSteps(story, "a");
  TellInSteps(story, "b");
  story.Add("caller");
  Frame();
  EXPECT_EQ(*story.Lines, (Lines{"a begins", "b begins", "caller", "a goes on", "a ends", "b goes on", "b ends"}));
}

TEST_F(TaskTest, WaitsTakeTheirTime) {
  struct {
    const char* Name;
    float Scale;
    Task<> (*Start)();
    int Frames;
  } cases[] = {
      {"next frame", 1, [] { return WaitFor(NextFrame()); }, 1},
      {"three frames", 1, [] { return WaitFor(Frames(3)); }, 3},
      {"no time is still a frame", 1, [] { return WaitFor(Seconds(0)); }, 1},
      {"game time", 1, [] { return WaitFor(Seconds(0.5)); }, 5},
      {"slow game time", 0.5f, [] { return WaitFor(Seconds(0.5)); }, 10},
      {"game time that stands still", 0, [] { return WaitFor(Seconds(0.5)); }, 100},
      {"real time", 0, [] { return WaitFor(RealSeconds(0.5)); }, 5},
      {"a condition that holds", 1, [] { return WaitFor(Until([] { return true; })); }, 0},
      {"a condition that comes true", 1,
       [] { return WaitFor(Until([due = Time::Frame() + 4] { return Time::Frame() >= due; })); }, 4},
      {"no task at all", 1, [] { return WaitFor(Task<>()); }, 0},
      {"several tasks", 1, [] { return All({WaitFor(Frames(2)), WaitFor(Frames(6)), WaitFor(Frames(1))}); }, 6},
  };
  for (auto& wait : cases) {
    // Set before the task starts. A frame lasts 0.1 s, so 0.5 s of game time take 5 frames at
    // scale 1 and 10 at scale 0.5; at scale 0 they reach the limit of 100, while real time still
    // needs 5.
    Time::SetScale(wait.Scale);
    EXPECT_EQ(FramesUntilDone(wait.Start()), wait.Frames) << wait.Name;
  }
}

Task<> TellAfter(Task<> awaited, Story story, std::string line) {
  co_await awaited;
  story.Add(line);
}

// The stranger began to wait before this frame, but the parents of child run ahead of it: they
// continue as part of the end of child and not in a later turn.
TEST_F(TaskTest, WhoeverAwaitsATaskGoesOnRightBehindItsEnd) {
  Story story;
  Task<> child = TellAfter(WaitFor(NextFrame()), story, "child ends");
  TellAfter(child, story, "first parent");
  TellAfter(child, story, "second parent");
  TellAfter(WaitFor(NextFrame()), story, "stranger");
  Frame();
  EXPECT_EQ(*story.Lines, (Lines{"child ends", "first parent", "second parent", "stranger"}));

  // Long after its end it can still be awaited, at no cost.
  EXPECT_EQ(FramesUntilDone(TellAfter(child, story, "late")), 0);
}

Task<int> Double(int number) {
  co_await NextFrame();
  co_return number * 2;
}

Task<int> Fail() {
  co_await NextFrame();
  throw std::runtime_error("the tray is gone");
}

// Double and Fail each take one frame, one after the other, so two frames are enough. The
// exception of Fail arrives at the co_await and can be caught there like one from a plain call.
Task<std::string> AskBoth() {
  int eight = co_await Double(4);
  try {
    co_await Fail();
  } catch (const std::exception& failure) {
    co_return std::to_string(eight) + ", " + failure.what();
  }
  co_return "no failure";
}

TEST_F(TaskTest, HandsOverResultsAndFailures) {
  Task<std::string> asked = AskBoth();
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_EQ(asked.Result(), "8, the tray is gone");

  LogCapture log;
  Task<int> kept = Fail();
  Frame();
  EXPECT_TRUE(kept.HasFailed());
  EXPECT_TRUE(log.Errors().empty()) << "somebody may still await it";
  // Replaces the last handle to the failed task. From here no one can receive the failure, so it
  // is logged now, and once.
  kept = Double(1);
  ASSERT_EQ(log.Errors().size(), 1u) << "nobody can any more";
  EXPECT_NE(log.Errors()[0].find("the tray is gone"), std::string::npos);
}

// The local is freed when the token ends the wait, since the coroutine is unwound at that point
// and does not go on behind it.
Task<> Sleep(Token token, Story story) {
  Local local{story, "inner"};
  co_await Seconds(5).Under(token);
  story.Add("never told");
}

// Works for a Task as well as for a Completion. It has no token of its own, so unless the caller
// adds one with Under() it ends only through what it awaits.
template <class Awaited>
Task<> AwaitWithLocal(Awaited awaited, Story story, std::string name = "outer") {
  Local local{story, name};
  co_await awaited;
  story.Add("never told");
}

TEST_F(TaskTest, CancellingFreesTheTaskAndThoseThatAwaitIt) {
  Story story;
  TokenSource source;
  Task<> waiting = Sleep(source.Get(), story);
  AwaitWithLocal(waiting, story);
  Frame();
  source.Cancel();
  EXPECT_TRUE(story.Lines->empty()) << "cancelling only marks the task";
  Frame();
  // The awaited task is unwound first and those awaiting it follow, all within one frame.
  EXPECT_EQ(*story.Lines, (Lines{"inner freed", "outer freed"}));
  EXPECT_TRUE(waiting.IsCancelled());

  // Who comes later and awaits a cancelled task ends as well.
  Task<> late = AwaitWithLocal(waiting, story);
  Frame();
  EXPECT_TRUE(late.IsCancelled());
  EXPECT_EQ(Tasks::Waiting(), 0u);
}

// Counts the locks held at the moment; a global, so that the guard's lambda needs no capture.
int locks = 0;

Task<> HoldLock(Token token, bool fails) {
  ++locks;
  Guard guard([] { --locks; });
  co_await Frames(2).Under(token);
  if (fails) throw std::runtime_error("no such popup");
  // The guard must be disarmed before the lock is given back by hand, or leaving the function
  // would count down twice and end at -1.
  guard.Disarm();
  --locks;
}

TEST_F(TaskTest, AGuardGivesBackWhatAForgottenWayOutHeld) {
  LogCapture log;
  TokenSource source;
  // One task for each way out: reaching the end, throwing and being cancelled.
  HoldLock({}, false), HoldLock({}, true), HoldLock(source.Get(), false);
  EXPECT_EQ(locks, 3);
  source.Cancel();
  for (int i = 0; i < 4; ++i) Frame();
  EXPECT_EQ(locks, 0);
  // The one error is the exception of the second task, whose handle was dropped. Being cancelled
  // is not logged as an error.
  EXPECT_EQ(log.Errors().size(), 1u);
}

Task<int> Ask(Completion<int> answer) { co_return co_await answer; }

TEST_F(TaskTest, ACompletionIsKeptForAllWhoAwaitIt) {
  Completion<int> answer;
  Task<int> first = Ask(answer), second = Ask(answer);
  Frame();
  EXPECT_TRUE(answer.Set(42));
  EXPECT_FALSE(answer.Set(43));
  EXPECT_TRUE(first.IsRunning()) << "waits end in the task phase only";
  Frame();
  EXPECT_EQ(first.Result(), 42);
  EXPECT_EQ(second.Result(), 42);
  // The answer is already there, so the task ends within the call and needs no frame.
  EXPECT_EQ(Ask(answer).Result(), 42);
}

TEST_F(TaskTest, WhoAwaitsWhatNeverComesStillEndsWithItsToken) {
  Story story;
  TokenSource source;
  Completion<int> answer;
  // This task gets no token, so cancelling must leave it waiting for its answer.
  Task<int> question = Ask(answer);
  AwaitWithLocal(answer, story, "direct").Under(source.Get());
  Task<> middle = AwaitWithLocal(question, story, "middle");
  middle.Under(source.Get());
  // Ends through middle, although the token was not given to it.
  AwaitWithLocal(middle, story, "outer");
  Frame();
  source.Cancel();
  Frame();
  // Which of the three is freed first is not part of this test, so the lines are sorted before
  // comparing.
  std::ranges::sort(*story.Lines);
  EXPECT_EQ(*story.Lines, (Lines{"direct freed", "middle freed", "outer freed"}));

  answer.Set(42);
  Frame();
  EXPECT_EQ(question.Result(), 42) << "what they awaited goes on";
  EXPECT_EQ(story.Lines->size(), 3u);
}

}  // namespace
}  // namespace quillon
