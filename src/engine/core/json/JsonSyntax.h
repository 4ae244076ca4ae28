#pragma once
#include <string>
#include <string_view>

namespace quillon {

/// A second, slow look at a text that the fast parser refused.
struct JsonSyntax {
  explicit JsonSyntax(std::string_view text);

  /// What is wrong and where: "line 3, column 14: expected ':'". Empty when the text is right.
  std::string Error;
  /// The text with numbers that the fast parser can't hold as it can: endless whole numbers as real ones, and those
  /// beyond all real numbers as texts.
  std::string Mended;
};

}  // namespace quillon
