#pragma once
#include <atomic>
#include <thread>

namespace quillon {

/// Sees to it that no game stays behind when its desktop is gone. The desktop's own libraries may wait for it for ever
/// then, or turn in a circle, and while they do so nothing else of the game gets its turn.
class DesktopWatch {
 public:
  struct Patience {
    int Opening = 30'000, Ending = 10'000;  ///< milliseconds
  };

  /// From here on the window is being opened. If that takes too long, the program ends.
  DesktopWatch(std::atomic<bool>& isLost, Patience patience);
  /// All is well, or at an end.
  ~DesktopWatch();
  DesktopWatch(const DesktopWatch&) = delete;
  DesktopWatch& operator=(const DesktopWatch&) = delete;

  /// The window is open. When the connection to the desktop breaks, `isLost` says so, and the game has some seconds to
  /// end in order.
  void Follow(int socket);

 private:
  void Watch(int socket);
  /// Until something has been told, or the other end of the socket is gone. False if neither happens in time.
  bool Wait(int socket, int milliseconds) const;

  std::atomic<bool>& isLost_;
  const Patience patience_;
  const int bell_;
  std::atomic<bool> isOver_ = false;
  std::thread thread_;
};

}  // namespace quillon
