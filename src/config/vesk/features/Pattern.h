#pragma once
#include <string>
#include <string_view>

namespace quillon {

/// Regular expressions from outside. Each is compiled once, and a match gives up before it holds up the game.
class Pattern {
 public:
  /// Whether the expression fits somewhere in the text. One that can't be compiled fits nowhere.
  static bool Matches(const std::string& expression, std::string_view text);
};

}  // namespace quillon
