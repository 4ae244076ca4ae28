/*
 * Checks when delayed functions run and that routines stop with their runner. Calls are counted,
 * and time passes only through Frame and Play, so each count belongs to a known moment.
 */
#include "app/time/DelayedFunctionRunner.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class DelayedFunctionRunnerTest : public GameTest {};

int started = 0;
Task<> CountFrames() {
  for (;;) {
    ++started;
    co_await NextFrame();
  }
}

TEST_F(DelayedFunctionRunnerTest, RunsFunctionsWhenTheirTimeHasCome) {
  int calls = 0;
  DelayedFunctionRunner::RunFunctionWithDelay(0, [&] { ++calls; });
  EXPECT_EQ(calls, 1) << "at once";
  DelayedFunctionRunner::RunFunctionWithDelay(0.1f, [&] { ++calls; });
  // Adds 10 where the others add 1, so the sum tells who ran: 11 after a frame, 12 once the delay
  // is over.
  DelayedFunctionRunner::RunFunctionAfterFrame([&] { calls += 10; });
  EXPECT_EQ(calls, 1);
  Frame();
  EXPECT_EQ(calls, 11);
  Play(0.2);
  EXPECT_EQ(calls, 12);
}

TEST_F(DelayedFunctionRunnerTest, ItsRoutinesEndWithIt) {
  Object& object = Object::Make("Runner");
  object.Add<DelayedFunctionRunner>();
  Object& second = Object::Make("Second");
  second.Add<DelayedFunctionRunner>();
  // A second runner gives way to the first.
  EXPECT_TRUE(second.IsDying());

  started = 0;
  DelayedFunctionRunner::RunRoutineWithDelay(0.1f, CountFrames);
  Frame();
  EXPECT_EQ(started, 0);
  Play(0.2);
  EXPECT_GT(started, 1);
  object.Destroy();
  // Lets the destruction take effect before the count is noted.
  Frame();
  Frame();
  const int last = started;
  Play(0.2);
  EXPECT_EQ(started, last);
}

}  // namespace
}  // namespace quillon
