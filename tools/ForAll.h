#pragma once
#include <algorithm>
#include <atomic>
#include <exception>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace quillon {

/// Does the work for 0 up to, but not including, `count` on all processors. What one of them throws is thrown again.
inline void ForAll(std::size_t count, const std::function<void(std::size_t)>& work) {
  std::atomic<std::size_t> next = 0;
  std::exception_ptr failure;
  std::mutex mutex;
  auto run = [&] {
    for (std::size_t i; (i = next++) < count;) {
      try {
        work(i);
      } catch (...) {
        std::lock_guard lock(mutex);
        if (!failure) failure = std::current_exception();
      }
    }
  };
  {
    std::vector<std::jthread> workers;
    for (unsigned i = std::max(1u, std::thread::hardware_concurrency()); i > 0; i--) workers.emplace_back(run);
  }
  if (failure) std::rethrow_exception(failure);
}

}  // namespace quillon
