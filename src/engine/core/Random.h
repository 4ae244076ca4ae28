#pragma once
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

namespace quillon {

/// A source of random numbers: the same seed gives the same numbers on every machine.
///
/// The game draws from one shared source. Rules that must be repeatable make a source of their own with a seed, and
/// tests can hand in the next answers.
class Random {
 public:
  explicit Random(std::uint64_t seed) { Seed(seed); }

  /// The source for everything that needs no stream of its own. It starts anywhere; main thread only.
  static Random& Shared();

  void Seed(std::uint64_t seed);

  /// From `low` up to, but not including, `high`; `low` when there is nothing in between.
  std::int32_t Int(std::int32_t low, std::int32_t high);
  /// From 0 to 1, both included.
  float Float();
  /// From `low` to `high`, both included.
  float Float(float low, float high);
  /// 64 random bits; these are never scripted.
  std::uint64_t Bits();

  /// A new identifier, like "0f8fad5b-d9cb-469f-a165-70867728950e".
  std::string Guid();

  /// The next calls of `Int` and `Float` give these answers, in this order. An answer outside of the range that was
  /// asked for throws std::out_of_range: the script then no longer fits the code.
  void Script(std::vector<double> answers);

 private:
  double NextAnswer(double low, double high);

  std::uint64_t state_[4];
  std::deque<double> script_;
};

}  // namespace quillon
