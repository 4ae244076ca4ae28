#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Text.h"
#include "events/EventPayload.h"

namespace quillon {

// What a designer types.

/// Throws std::invalid_argument for anything but a whole number, with blanks around it or without.
std::int32_t ReadTypedNumber(std::string_view text);
/// The same, but nothing counts as 0.
std::int32_t ReadTypedNumberOrZero(std::string_view text);
/// "3,2"; none in an empty text.
std::vector<std::int32_t> ReadTypedNumbers(std::string_view text);

template <class Number>
std::string JoinWithCommas(const std::vector<Number>& numbers) {
  std::string text;
  for (Number number : numbers) text += JoinText(text.empty() ? "" : ",", number);
  return text;
}

template <class T>
EventList<T> AsEventList(std::vector<T> items) {
  return std::make_shared<std::vector<T>>(std::move(items));
}

}  // namespace quillon
