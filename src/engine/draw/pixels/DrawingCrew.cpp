/*
 * Spreads numbered jobs over the calling thread and a few sleeping helpers, which are started when
 * first needed and then kept. All draw numbers from one counter until it reaches the count, and
 * Work returns when no helper is busy. It serves one caller at a time.
 */
#include "engine/draw/pixels/DrawingCrew.h"

#include <algorithm>
#include <thread>

namespace quillon {

DrawingCrew& DrawingCrew::Shared() {
  static DrawingCrew& crew = *new DrawingCrew;  // never freed: its threads sleep in it until the program is gone
  return crew;
}

std::size_t DrawingCrew::MostHelpers() {
  // An unknown processor count is reported as 0 and gives no helpers; 8 processors give 3.
  static const std::size_t most = std::clamp(std::thread::hardware_concurrency(), 1u, 4u) - 1;
  return most;
}

void DrawingCrew::Work(std::size_t count, std::size_t helpers, const std::function<void(std::size_t)>& job) {
  next_ = 0;
  helpers = std::min(helpers, MostHelpers());
  if (helpers == 0) return TakeJobs(job, count);
  for (; threads_ < helpers; ++threads_) std::thread([this] { Help(); }).detach();
  {
    std::lock_guard lock(mutex_);
    job_ = &job;
    count_ = count;
    seats_ = helpers;
  }
  for (std::size_t i = 0; i < helpers; ++i) wanted_.notify_one();
  TakeJobs(job, count);
  std::unique_lock lock(mutex_);
  // Helpers that wake too late find no seat, so none can touch the caller's job after Work has
  // returned.
  seats_ = 0;
  done_.wait(lock, [this] { return busy_ == 0; });
}

void DrawingCrew::Help() {
  std::unique_lock lock(mutex_);
  while (true) {
    wanted_.wait(lock, [this] { return seats_ > 0; });
    --seats_;
    ++busy_;
    const std::function<void(std::size_t)>& job = *job_;
    std::size_t count = count_;
    lock.unlock();
    TakeJobs(job, count);
    lock.lock();
    if (--busy_ == 0) done_.notify_one();
  }
}

void DrawingCrew::TakeJobs(const std::function<void(std::size_t)>& job, std::size_t count) {
  for (std::size_t i = next_++; i < count; i = next_++) job(i);
}

}  // namespace quillon
