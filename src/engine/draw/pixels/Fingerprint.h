#pragma once
#include <bit>
#include <cstdint>

namespace quillon {

/// A number that stands for everything that was added to it, in that order: to see whether anything changed without
/// keeping it all.
class Fingerprint {
 public:
  constexpr Fingerprint() = default;
  constexpr explicit Fingerprint(std::uint64_t value) : value_(value) {}

  constexpr Fingerprint& Add(std::uint64_t a, std::uint64_t b = 0) {
    // The long product doesn't wait for the value, so several of them are under way at once.
    auto product = static_cast<unsigned __int128>(a ^ 0x9E3779B97F4A7C15) * (b ^ 0xD1B54A32D192ED03);
    value_ = value_ * 0xA0761D6478BD642F + (std::uint64_t(product) ^ std::uint64_t(product >> 64));
    return *this;
  }
  constexpr Fingerprint& Add(float a, float b, float c, float d) { return Add(Pair(a, b), Pair(c, d)); }
  constexpr Fingerprint& Add(int a, int b, int c, int d) { return Add(Pair(a, b), Pair(c, d)); }

  constexpr std::uint64_t Value() const { return value_; }
  constexpr bool operator==(const Fingerprint&) const = default;

 private:
  template <class Number>
  static constexpr std::uint64_t Pair(Number a, Number b) {
    return std::uint64_t(std::bit_cast<std::uint32_t>(a)) << 32 | std::bit_cast<std::uint32_t>(b);
  }

  std::uint64_t value_ = 0;
};

}  // namespace quillon
