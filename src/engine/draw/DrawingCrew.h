#pragma once
#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace quillon {

/// A few threads that help the calling one through a row of small jobs, and sleep in between.
class DrawingCrew {
 public:
  ~DrawingCrew();

  /// Runs job(0) … job(count - 1), in any order, and returns when all are done. Helpers that wake up too late are not
  /// waited for. The threads are started when they are first wanted.
  void Work(std::size_t count, std::size_t helpers, const std::function<void(std::size_t)>& job);

  static std::size_t MostHelpers();

 private:
  void Help();
  void TakeJobs(const std::function<void(std::size_t)>& job, std::size_t count);

  std::vector<std::thread> threads_;
  std::mutex mutex_;
  std::condition_variable wanted_, done_;
  const std::function<void(std::size_t)>* job_ = nullptr;
  std::size_t count_ = 0;
  std::size_t seats_ = 0;  ///< helpers still wanted for this row of jobs
  std::size_t busy_ = 0;   ///< helpers at work
  bool closing_ = false;
  std::atomic<std::size_t> next_ = 0;
};

}  // namespace quillon
