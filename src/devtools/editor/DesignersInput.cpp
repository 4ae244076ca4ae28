#include "devtools/editor/DesignersInput.h"

#include <ranges>
#include <stdexcept>

#include "engine/core/ParseNumber.h"

namespace quillon {

std::int32_t ReadTypedNumber(std::string_view text) {
  while (text.starts_with(' ')) text.remove_prefix(1);
  while (text.ends_with(' ')) text.remove_suffix(1);
  const std::optional<std::int32_t> number = ParseNumber<std::int32_t>(text);
  if (!number) throw std::invalid_argument(JoinText("\"", text, "\" is no whole number."));
  return *number;
}

std::int32_t ReadTypedNumberOrZero(std::string_view text) { return text.empty() ? 0 : ReadTypedNumber(text); }

std::vector<std::int32_t> ReadTypedNumbers(std::string_view text) {
  std::vector<std::int32_t> numbers;
  for (const auto entry : std::views::split(text, ',')) {
    numbers.push_back(ReadTypedNumber({entry.begin(), entry.end()}));
  }
  return numbers;
}

}  // namespace quillon
