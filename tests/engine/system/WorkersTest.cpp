/*
 * Checks that jobs run on worker threads while their completions run on the thread that asks for
 * them, and that failures travel through the future. Delivering runs completions of jobs that are
 * done, finishing also runs the jobs which those completions start, and coroutines can await a job
 * in between frames. The last test covers jobs tied to one line, which must keep their order.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/system/Workers.h"

namespace quillon {

TEST(Workers, EveryJobEndsInOneCompletionOnTheMainThread) {
  Workers workers(4);
  std::thread::id mainThread = std::this_thread::get_id();
  int sum = 0, failures = 0;
  for (int i = 1; i <= 100; ++i) {
    workers.Run(
        [i] {
          if (i % 10 == 0) throw std::runtime_error("every tenth fails");
          return i;
        },
        [&](std::future<int> result) {
          EXPECT_EQ(std::this_thread::get_id(), mainThread);
          try {
            sum += result.get();
          } catch (const std::runtime_error&) {
            ++failures;
          }
        });
  }
  workers.WaitForJobs();
  EXPECT_EQ(sum, 0) << "completions wait for the frame";
  workers.Deliver();
  // The numbers 1 to 100 add up to 5050; the ten failing ones, 10 to 100, would have given 550 of
  // it.
  EXPECT_EQ(sum, 5050 - 550);
  EXPECT_EQ(failures, 10);
}

TEST(Workers, FinishingRunsWhatCompletionsStartAndSurvivesTheirFailures) {
  LogCapture log;
  Workers workers(2);
  int steps = 0;
  std::function<void()> next = [&] {
    workers.Run([] {},
                [&](std::future<void>) {
                  // The next job is queued before the throw, so the chain reaches five although
                  // each completion fails.
                  if (++steps < 5) next();
                  throw std::runtime_error("a completion that fails");
                });
  };
  next();
  workers.FinishAll();
  EXPECT_EQ(steps, 5);
  EXPECT_EQ(log.Errors().size(), 5u);
}

Task<int> AddUp(Workers* workers) {
  int sum = co_await workers->Do([] { return 5; });
  co_await workers->Do([] {});
  try {
    co_await workers->Do([]() -> int { throw std::runtime_error("a job that fails"); });
  } catch (const std::runtime_error&) {
    sum += 10;
  }
  co_return sum;
}

TEST(Workers, TasksCanAwaitThem) {
  Workers workers(2);
  Task<int> sum = AddUp(&workers);
  // The task stops at its first await, and the frames below carry it past three jobs: 5 from the
  // first, and 10 for the failure it catches.
  EXPECT_TRUE(sum.IsRunning());
  for (int frame = 0; frame < 5; ++frame) {
    Time::NextFrame(0.02);
    workers.FinishAll();
    Tasks::RunPhase();
  }
  ASSERT_TRUE(sum.IsDone());
  EXPECT_EQ(sum.Result(), 15);
}

TEST(Workers, JobsOfOneLineRunOneAfterAnotherWhileOthersGoOn) {
  std::vector<int> order;
  std::promise<void> gate;
  std::atomic<bool> overtook = false;
  {
    Workers workers(3);
    int line = 0;
    std::shared_future<void> opened = gate.get_future().share();
    // The first job blocks its line until an unrelated job opens the gate, so this could not end
    // if a waiting line held up the other workers. The vector has no lock because jobs of one line
    // never overlap.
    workers.RunInLine(&line, [&order, opened] { opened.wait(), order.push_back(0); }, [](std::future<void>) {});
    for (int i = 1; i < 20; ++i)
      workers.RunInLine(&line, [&order, i] { order.push_back(i); }, [](std::future<void>) {});
    workers.Run([&] { overtook = true, gate.set_value(); }, [](std::future<void>) {});
  }
  EXPECT_TRUE(overtook);
  ASSERT_EQ(order.size(), 20u) << "ending the workers carries out what is queued";
  EXPECT_TRUE(std::is_sorted(order.begin(), order.end()));
}

}  // namespace quillon
