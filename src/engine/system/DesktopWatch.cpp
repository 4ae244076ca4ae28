#include "engine/system/DesktopWatch.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/time.h>
#include <unistd.h>

#include <csignal>
#include <string_view>

namespace quillon {

constexpr int Forever = -1;

/// With 0 no alarm comes.
static void SetAlarm(int milliseconds) {
  const itimerval time{.it_interval = {}, .it_value = {milliseconds / 1000, milliseconds % 1000 * 1000}};
  setitimer(ITIMER_REAL, &time, nullptr);
}

/// An alarm needs no thread. Beside a second thread, the desktop's libraries would lock the long files that they read
/// now anew for each letter, and the start would take a tenth longer.
DesktopWatch::DesktopWatch(std::atomic<bool>& isLost, Patience patience)
    : isLost_(isLost), patience_(patience), bell_(eventfd(0, EFD_CLOEXEC)) {
  std::signal(SIGALRM, [](int) {
    constexpr std::string_view reason = "quillon: The desktop doesn't answer.\n";
    [[maybe_unused]] const auto written = write(STDERR_FILENO, reason.data(), reason.size());
    _exit(1);
  });
  SetAlarm(patience_.Opening);
}

DesktopWatch::~DesktopWatch() {
  if (thread_.joinable()) {
    isOver_ = true;
    eventfd_write(bell_, 1);
    thread_.join();
  } else {
    SetAlarm(0);
  }
  close(bell_);
}

void DesktopWatch::Follow(int socket) {
  SetAlarm(0);
  thread_ = std::thread([this, socket] { Watch(socket); });
}

bool DesktopWatch::Wait(int socket, int milliseconds) const {
  pollfd heard[] = {{.fd = bell_, .events = POLLIN}, {.fd = socket, .events = POLLRDHUP}};
  const bool hasNews = poll(heard, 2, milliseconds) > 0;
  eventfd_t rings;
  if (heard[0].revents) eventfd_read(bell_, &rings);
  return hasNews;
}

/// On a thread of its own.
void DesktopWatch::Watch(int socket) {
  Wait(socket, Forever);
  if (isOver_) return;
  isLost_ = true;
  isLost_.notify_all();
  if (!Wait(-1, patience_.Ending)) _exit(1);  // what was played is saved all the time
}

}  // namespace quillon
