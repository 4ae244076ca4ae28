#pragma once
#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>

namespace quillon {

/// A few threads that help the main one through a row of small jobs, and sleep in between. They are started when they
/// are first wanted, and end with the program.
class DrawingCrew {
 public:
  static DrawingCrew& Shared();
  static std::size_t MostHelpers();

  /// Runs job(0) … job(count - 1), in any order, and returns when all are done. Helpers that wake up too late are not
  /// waited for.
  void Work(std::size_t count, std::size_t helpers, const std::function<void(std::size_t)>& job);

 private:
  DrawingCrew() = default;

  [[noreturn]] void Help();
  void TakeJobs(const std::function<void(std::size_t)>& job, std::size_t count);

  std::mutex mutex_;
  std::condition_variable wanted_, done_;
  const std::function<void(std::size_t)>* job_ = nullptr;
  std::size_t count_ = 0;
  std::size_t threads_ = 0;
  std::size_t seats_ = 0;  ///< helpers still wanted for this row of jobs
  std::size_t busy_ = 0;   ///< helpers at work
  std::atomic<std::size_t> next_ = 0;
};

}  // namespace quillon
