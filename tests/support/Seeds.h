#pragma once
#include <cstdlib>

// What the players who live by chance are told from outside.
namespace quillon {

/// With another `QUILLON_SEED` they live other lives.
inline int FirstSeed(int usual = 0) {
  const char* seed = std::getenv("QUILLON_SEED");
  return seed ? std::atoi(seed) : usual;
}

/// `./check --long`: they live longer, or there are more of them.
inline bool IsLongCheck() { return std::getenv("QUILLON_LONG") != nullptr; }

}  // namespace quillon
