#pragma once
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Text.h"
#include "events/EventPayload.h"

namespace quillon {

// What a designer types.

/// A field for whole numbers, as messages name it, and what it takes.
struct NumberField {
  std::string_view Name;
  std::int32_t Least = std::numeric_limits<std::int32_t>::min();
  std::int32_t Most = std::numeric_limits<std::int32_t>::max();
};

inline constexpr NumberField IdField{.Name = "id"};

/// There may be blanks around it. For anything else that the field doesn't take, it throws a std::invalid_argument
/// which tells what it wants.
std::int32_t ReadTypedNumber(const NumberField& field, std::string_view text);
/// The same, but nothing counts as 0.
std::int32_t ReadTypedNumberOrZero(const NumberField& field, std::string_view text);
/// "3,2"; none in an empty text.
std::vector<std::int32_t> ReadTypedNumbers(const NumberField& field, std::string_view text);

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
