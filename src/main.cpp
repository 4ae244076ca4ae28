#include <cstdio>
#include <exception>

#include "app/program/Program.h"

int main(int count, char** arguments) {
  using namespace quillon;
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
