#include "engine/system/Workers.h"

#include <algorithm>

namespace quillon {

/// One or two may wait for the disk while a frame waits for another.
int Workers::DefaultThreads() { return std::clamp(int(std::thread::hardware_concurrency()) - 1, 3, 4); }

Workers::Workers(int threads) {
  for (int i = 0; i < threads; ++i) threads_.emplace_back([this] { RunThread(); });
}

Workers::~Workers() {
  {
    std::lock_guard guard(lock_);
    isEnding_ = true;
  }
  hasWork_.notify_all();
  for (std::thread& thread : threads_) thread.join();
}

void Workers::Enqueue(Job job) {
  {
    std::lock_guard guard(lock_);
    queue_.push_back(std::move(job));
  }
  hasWork_.notify_one();
}

std::deque<Workers::Job>::iterator Workers::NextJob() {
  return std::find_if(queue_.begin(), queue_.end(), [this](const Job& job) {
    return !job.Line || std::find(busyLines_.begin(), busyLines_.end(), job.Line) == busyLines_.end();
  });
}

void Workers::RunThread() {
  std::unique_lock guard(lock_);
  while (true) {
    hasWork_.wait(guard, [this] { return NextJob() != queue_.end() || (isEnding_ && queue_.empty()); });
    if (queue_.empty()) {
      hasWork_.notify_all();  // the others can go as well
      return;
    }

    auto next = NextJob();
    Job job = std::move(*next);
    queue_.erase(next);
    if (job.Line) busyLines_.push_back(job.Line);
    ++running_;
    guard.unlock();

    job.Work();
    // The main thread is to be the last to hold what the job was given.
    job.Work = nullptr;
    done_.Add(std::move(job.Completion));

    guard.lock();
    --running_;
    if (job.Line) {
      busyLines_.erase(std::find(busyLines_.begin(), busyLines_.end(), job.Line));
      hasWork_.notify_all();
    }
    if (queue_.empty() && running_ == 0) isIdle_.notify_all();
  }
}

void Workers::WaitForJobs() {
  std::unique_lock guard(lock_);
  isIdle_.wait(guard, [this] { return queue_.empty() && running_ == 0; });
}

void Workers::FinishAll() {
  do {
    WaitForJobs();
  } while (done_.Deliver() > 0);
}

}  // namespace quillon
