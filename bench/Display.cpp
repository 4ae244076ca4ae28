/*
 * Makes sure that there is a display before a window is opened, so the object has to be made first
 * and outlive the windows. If the environment names none, a forked Xvfb reports its number through
 * a pipe, and that goes into DISPLAY. The destructor stops the server and waits for it.
 */
#include "Display.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <stdexcept>
#include <string>

namespace quillon {

Display::Display() {
  if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) return;
  int ends[2];
  if (pipe(ends) != 0) throw std::runtime_error("no pipe to the invisible display");
  std::string end = std::to_string(ends[1]);
  server_ = fork();
  if (server_ == 0) {
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    close(ends[0]);
    execlp("Xvfb", "Xvfb", "-displayfd", end.c_str(), "-screen", "0", "1440x1280x24", "-nolisten", "tcp", "-noreset",
           nullptr);
    _exit(127);
  }
  // With this copy open, the read below would wait forever if Xvfb failed to start, as the pipe
  // would never end.
  close(ends[1]);
  // The server picks a free number and tells it once it is ready.
  std::string name = ":";
  for (char digit; read(ends[0], &digit, 1) == 1 && digit != '\n';) name += digit;
  close(ends[0]);
  if (name == ":") throw std::runtime_error("there is no display, and Xvfb could not be started");
  setenv("DISPLAY", name.c_str(), 1);
}

Display::~Display() {
  if (server_ <= 0) return;
  kill(server_, SIGTERM);
  waitpid(server_, nullptr, 0);
}

}  // namespace quillon
