/*
 * Turns bytes into Base64 text and back, three bytes to four letters. Both ways gather a group in
 * one 24-bit number and cut it up from the top.
 */
#include "framework/encoding/Base64.h"

#include <array>
#include <cstdint>

namespace quillon {

static constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

static constexpr auto Values = [] {
  std::array<std::int8_t, 256> values;
  values.fill(-1);
  // The cast keeps the index from being negative where char is signed.
  for (std::size_t i = 0; i < Alphabet.size(); i++) values[std::uint8_t(Alphabet[i])] = std::int8_t(i);
  return values;
}();

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t at = 0; at < bytes.size(); at += 3) {
    const std::size_t count = std::min<std::size_t>(3, bytes.size() - at);
    std::uint32_t bits = 0;
    for (std::size_t i = 0; i < 3; i++) bits = bits << 8 | (i < count ? std::uint8_t(bytes[at + i]) : 0);
    // A group of n bytes gives n + 1 letters, the rest is padding. The single byte 0x41 becomes
    // 0x410000, whose first two six-bit parts are both 16: "QQ==".
    for (std::size_t i = 0; i < 4; i++) text += i <= count ? Alphabet[bits >> (18 - 6 * i) & 63] : '=';
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  std::uint32_t bits = 0;
  std::size_t letters = 0, padding = 0;
  for (const char letter : text) {
    if (letter == ' ' || letter == '\n' || letter == '\r' || letter == '\t') continue;
    if (letter == '=') {
      padding++;
      bits <<= 6;
    } else {
      const int value = Values[std::uint8_t(letter)];
      // Once padding has begun, no letter may follow.
      if (value < 0 || padding) return {};
      bits = bits << 6 | std::uint32_t(value);
    }
    if (++letters % 4) continue;
    // Bits of earlier groups may still stand above the lowest 24; the casts to char drop them.
    bytes += char(bits >> 16);
    bytes += char(bits >> 8);
    bytes += char(bits);
  }
  if (letters % 4 || padding > 2) return {};
  // Padding counted as zero bits, so "QQ==" gave three bytes and keeps one. At most two are cut,
  // and padding implies a full group, so the size can't fall below zero. Empty text gives empty
  // bytes, not none.
  bytes.resize(bytes.size() - padding);
  return bytes;
}

}  // namespace quillon
