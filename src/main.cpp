#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <exception>

#include "program/Program.h"

/// A log that is written to a closed stream would land in whatever was opened in its place.
static void OpenStreams() {
  int stream = STDIN_FILENO;
  while (stream >= 0 && stream <= STDERR_FILENO) stream = open("/dev/null", O_RDWR);
  close(stream);
}

int main(int count, char** arguments) {
  using namespace quillon;
  OpenStreams();
  try {
    ProgramOptions options = ReadOptions({arguments + 1, std::size_t(count - 1)});
    if (options.Help) return std::fputs(ProgramHelp, stdout), 0;
    return Play(options);
  } catch (const WrongOption& wrong) {
    std::fprintf(stderr, "quillon: %s\n", wrong.what());
    return 2;
  } catch (const std::exception& failure) {
    std::fprintf(stderr, "quillon: %s\n", failure.what());
    return 1;
  }
}
