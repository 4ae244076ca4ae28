/*
 * Turns what a designer types into whole numbers, or throws a message that can be shown as it
 * stands. The readers for lists and for optional numbers go through ReadTypedNumber, so limits and
 * blanks are treated alike.
 */
#include "devtools/editor/DesignersInput.h"

#include <ranges>
#include <stdexcept>

#include "engine/core/ParseNumber.h"

namespace quillon {

static std::string WishOf(const NumberField& field) {
  const bool hasLeast = field.Least > std::numeric_limits<std::int32_t>::min();
  const bool hasMost = field.Most < std::numeric_limits<std::int32_t>::max();
  const std::string range = hasMost    ? JoinText(" from ", field.Least, " to ", field.Most)
                            : hasLeast ? JoinText(" from ", field.Least, " on")
                                       : "";
  return JoinText(field.Name, ": a whole number", range);
}

std::int32_t ReadTypedNumber(const NumberField& field, std::string_view text) {
  while (text.starts_with(' ')) text.remove_prefix(1);
  while (text.ends_with(' ')) text.remove_suffix(1);
  const std::optional<std::int32_t> number = ParseNumber<std::int32_t>(text);
  if (number && *number >= field.Least && *number <= field.Most) return *number;
  // An x typed as an id gives: id: a whole number, not "x".
  throw std::invalid_argument(JoinText(WishOf(field), text.empty() ? "." : JoinText(", not \"", text, "\".")));
}

std::int32_t ReadTypedNumberOrZero(const NumberField& field, std::string_view text) {
  // Only a wholly empty text is 0, whatever Least says; blanks alone throw.
  return text.empty() ? 0 : ReadTypedNumber(field, text);
}

std::vector<std::int32_t> ReadTypedNumbers(const NumberField& field, std::string_view text) {
  std::vector<std::int32_t> numbers;
  // An entry left empty, as in "3,,2", throws too.
  for (const auto entry : std::views::split(text, ',')) {
    numbers.push_back(ReadTypedNumber(field, {entry.begin(), entry.end()}));
  }
  return numbers;
}

}  // namespace quillon
