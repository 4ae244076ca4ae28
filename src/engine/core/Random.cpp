/*
 * Produces repeatable random numbers from four words of state, which `Seed` fills and `Bits`
 * advances. `Int` and `Float` shape those bits into a range, unless a script is waiting: then they
 * take its next answer and leave the state alone. `Guid` draws its bits directly, so a script
 * doesn't touch it. Nothing here locks, so one source must not be used by two threads at once.
 */
#include "engine/core/Random.h"

#include <bit>
#include <random>
#include <stdexcept>

#include "engine/core/Text.h"

namespace quillon {

Random& Random::Shared() {
  static Random shared([] {
    std::random_device device;
    return std::uint64_t(device()) << 32 | device();
  }());
  return shared;
}

void Random::Seed(std::uint64_t seed) {
  // Splitmix64 spreads any seed, 0 too, over the whole state.
  for (std::uint64_t& word : state_) {
    // `seed` itself moves on with each round, which gives every word a different start.
    std::uint64_t z = seed += 0x9E3779B97F4A7C15;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    word = z ^ z >> 31;
  }
}

std::uint64_t Random::Bits() {
  // xoshiro256++
  const std::uint64_t result = std::rotl(state_[0] + state_[3], 23) + state_[0];
  const std::uint64_t shifted = state_[1] << 17;
  state_[2] ^= state_[0];
  state_[3] ^= state_[1];
  state_[1] ^= state_[2];
  state_[0] ^= state_[3];
  state_[2] ^= shifted;
  state_[3] = std::rotl(state_[3], 45);
  return result;
}

std::int32_t Random::Int(std::int32_t low, std::int32_t high) {
  if (low >= high) return low;
  // The script's limits are inclusive, hence one less: `Int(0, 6)` accepts 0 to 5. As a double,
  // `high - 1.0` can't overflow.
  if (!script_.empty()) return static_cast<std::int32_t>(NextAnswer(low, high - 1.0));

  // The high half of a product falls evenly into the range except for a few low halves, which are drawn again.
  const std::uint32_t range = static_cast<std::uint32_t>(high) - static_cast<std::uint32_t>(low);
  // This is 2^32 modulo `range`. For 6 it is 4, so low halves 0 to 3 are drawn again; for a power
  // of two it is 0 and nothing is.
  const std::uint32_t uneven = -range % range;
  std::uint64_t product;
  do {
    product = (Bits() >> 32) * range;
  } while (static_cast<std::uint32_t>(product) < uneven);
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(low) + static_cast<std::uint32_t>(product >> 32));
}

float Random::Float() { return Float(0, 1); }

float Random::Float(float low, float high) {
  if (!script_.empty()) return static_cast<float>(NextAnswer(low, high));
  constexpr double steps = (1 << 24) - 1;
  // The top 24 bits divided by their largest value, so that both 0 and 1 can come up.
  const double share = static_cast<double>(Bits() >> 40) / steps;
  // Two statements, since some processors would round a joined product and sum differently.
  const double part = share * (static_cast<double>(high) - low);
  return static_cast<float>(low + part);
}

std::string Random::Guid() {
  std::uint64_t halves[] = {Bits(), Bits()};
  halves[0] = (halves[0] & ~0xF000ull) | 0x4000;         // version 4: random
  halves[1] = (halves[1] & ~(3ull << 62)) | 2ull << 62;  // the usual variant
  std::string guid;
  for (int digit = 0; digit < 32; digit++) {
    if (digit == 8 || digit == 12 || digit == 16 || digit == 20) guid += '-';
    // Digits are taken from the top down: digit 0 shifts by 60, digit 15 by 0, and digit 16 starts
    // the second half.
    guid += "0123456789abcdef"[halves[digit / 16] >> (60 - digit % 16 * 4) & 0xF];
  }
  return guid;
}

void Random::Script(std::vector<double> answers) { script_.assign(answers.begin(), answers.end()); }

// Needs a script that isn't empty. The answer is used up even if it is out of range and throws.
double Random::NextAnswer(double low, double high) {
  const double answer = script_.front();
  script_.pop_front();
  if (answer >= low && answer <= high) return answer;
  throw std::out_of_range(JoinText("scripted random answer ", answer, " is not from ", low, " to ", high));
}

}  // namespace quillon
