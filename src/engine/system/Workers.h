#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Task.h"
#include "engine/system/Answers.h"

namespace quillon {

/// A few threads for work that would hold up a frame: packing a save, reading a level bundle.
///
///     workers.Run([text] { return Compress(text); },
///                 [](std::future<std::string> packed) { Store(packed.get()); });
///
/// Jobs run side by side and may end in any order. Each ends in exactly one completion on the main thread; if the work
/// threw, `get()` throws the same there. The work touches nothing of the game, only what it was given.
class Workers {
 public:
  explicit Workers(int threads = DefaultThreads());
  /// Carries out what is still queued, so that no file stays unwritten; the completions are dropped.
  ~Workers();

  template <class Work, class Done>
  void Run(Work work, Done done) {
    RunInLine(nullptr, std::move(work), std::move(done));
  }

  /// Jobs with the same `line` run one after another, in the order of these calls.
  template <class Work, class Done>
  void RunInLine(const void* line, Work work, Done done) {
    using Result = std::invoke_result_t<Work&>;
    auto task = std::make_shared<std::packaged_task<Result()>>(std::move(work));
    auto completion = std::make_shared<Done>(std::move(done));
    Enqueue({line, [task] { (*task)(); }, [task, completion] { (*completion)(task->get_future()); }});
  }

  /// The same for tasks: `std::string packed = co_await workers.Do([text] { return Compress(text); });`
  template <class Work>
  auto Do(Work work) {
    using Result = std::future<std::invoke_result_t<Work&>>;
    Completion<std::shared_ptr<Result>> ended;
    Run(std::move(work), [ended](Result result) { ended.Set(std::make_shared<Result>(std::move(result))); });
    return ResultOf(ended);
  }

  /// Runs the completions that have arrived, once a frame.
  void Deliver() { done_.Deliver(); }
  /// Waits until no job is queued or running. Hand-driven clocks do so before each frame.
  void WaitForJobs();
  /// For pause and exit: returns when every job and every completion has run, those they start included.
  void FinishAll();

 private:
  struct Job {
    const void* Line = nullptr;
    std::function<void()> Work;
    std::function<void()> Completion;
  };

  template <class Result>
  static Task<Result> ResultOf(Completion<std::shared_ptr<std::future<Result>>> ended) {
    std::shared_ptr<std::future<Result>> result = co_await ended;
    co_return result->get();
  }

  static int DefaultThreads();
  void Enqueue(Job job);
  void RunThread();
  /// The first job whose line is free, or the end of the queue.
  std::deque<Job>::iterator NextJob();

  Answers done_;
  std::mutex lock_;
  std::condition_variable hasWork_;
  std::condition_variable isIdle_;
  std::deque<Job> queue_;
  std::vector<const void*> busyLines_;
  int running_ = 0;
  bool isEnding_ = false;
  std::vector<std::thread> threads_;
};

}  // namespace quillon
