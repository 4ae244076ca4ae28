#include "engine/system/DesktopWatch.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <cstdio>

namespace quillon {

constexpr int Forever = -1;

DesktopWatch::DesktopWatch(std::atomic<bool>& isLost, Patience patience)
    : isLost_(isLost), patience_(patience), bell_(eventfd(0, EFD_CLOEXEC)), thread_([this] { Watch(); }) {}

DesktopWatch::~DesktopWatch() {
  isOver_ = true;
  eventfd_write(bell_, 1);
  thread_.join();
  close(bell_);
}

void DesktopWatch::Follow(int socket) {
  socket_ = socket;
  eventfd_write(bell_, 1);
}

bool DesktopWatch::Wait(int socket, int milliseconds) const {
  pollfd heard[] = {{.fd = bell_, .events = POLLIN}, {.fd = socket, .events = POLLRDHUP}};
  const bool hasNews = poll(heard, 2, milliseconds) > 0;
  eventfd_t rings;
  if (heard[0].revents) eventfd_read(bell_, &rings);
  return hasNews;
}

/// On a thread of its own.
void DesktopWatch::Watch() {
  if (!Wait(-1, patience_.Opening)) {
    std::fputs("quillon: The desktop doesn't answer.\n", stderr);
    _exit(1);
  }
  if (!isOver_) Wait(socket_, Forever);
  if (isOver_) return;
  isLost_ = true;
  isLost_.notify_all();
  if (!Wait(-1, patience_.Ending)) _exit(1);  // what was played is saved all the time
}

}  // namespace quillon
