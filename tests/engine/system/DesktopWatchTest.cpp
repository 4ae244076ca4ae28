/*
 * Uses a pair of sockets as the connection to a desktop: when one end closes, DesktopWatch has to
 * raise its flag, and a program that then doesn't end in time is ended with code 1.
 */
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/system/DesktopWatch.h"

namespace quillon {
namespace {

/// A desktop that does nothing but be there.
struct Connection {
  Connection() { socketpair(AF_UNIX, SOCK_STREAM, 0, ends); }
  ~Connection() {
    close(ends[0]);
    Break();
  }
  void Break() {
    // The -1 keeps the destructor from closing the number a second time, when it may already
    // belong to another file.
    if (ends[1] >= 0) close(std::exchange(ends[1], -1));
  }
  int ends[2];
};

TEST(DesktopWatch, AGameThatHasLostItsDesktopMayEndInOrder) {
  Connection desktop;
  std::atomic<bool> isLost = false;
  DesktopWatch watch(isLost, {});
  watch.Follow(desktop.ends[0]);
  EXPECT_FALSE(isLost);
  desktop.Break();
  // Returns only once the flag is true.
  isLost.wait(false);
}

TEST(DesktopWatch, AGameThatItsDesktopKeepsIsEnded) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  constexpr DesktopWatch::Patience little{.Opening = 10, .Ending = 10};
  std::atomic<bool> isLost = false;
  auto open = [&] {
    const DesktopWatch watch(isLost, little);
    // Waits for a signal, so that only the watch can bring about the exit.
    pause();
  };
  EXPECT_EXIT(open(), testing::ExitedWithCode(1), "The desktop doesn't answer");
  auto play = [&] {
    Connection desktop;
    DesktopWatch watch(isLost, {.Ending = little.Ending});
    watch.Follow(desktop.ends[0]);
    desktop.Break();
    pause();
  };
  EXPECT_EXIT(play(), testing::ExitedWithCode(1), "");
}

}  // namespace
}  // namespace quillon
