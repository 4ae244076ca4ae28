#pragma once
#include <charconv>
#include <optional>
#include <string_view>

namespace quillon {

/// The number that a text consists of. None for anything else, and for a number that doesn't fit.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  Number number;
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

}  // namespace quillon
