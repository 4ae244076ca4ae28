#pragma once
#include <cstdint>
#include <functional>
#include <mutex>
#include <vector>

namespace quillon {

/// What other threads, and services that take their time, hand back to the game. Every answer runs once, on the main
/// thread, in a later frame than the call that asked for it.
class Answers {
 public:
  using Answer = std::function<void()>;

  /// From any thread: runs with the next delivery.
  void Add(Answer answer);
  /// From the main thread: runs with the first delivery after so many seconds of frames, whatever the time scale.
  void AddAfter(double seconds, Answer answer);

  /// Runs what has arrived, in that order, and then what is due. Answers that come meanwhile wait for the next
  /// delivery. A failure in one is logged and costs only itself. Returns how many ran.
  std::size_t Deliver();

 private:
  struct Delayed {
    double Due;
    Answer Run;
  };

  std::mutex lock_;
  std::vector<Answer> arrived_;
  std::vector<Delayed> delayed_;  ///< by the time they are due, and then in the order in which they were added
};

}  // namespace quillon
