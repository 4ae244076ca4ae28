#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace quillon {

// Bytes as letters, in the common alphabet with "+" and "/", padded with "=".

std::string ToBase64(std::string_view bytes);
/// None for what isn't Base64. Blanks and line ends are passed over.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace quillon
