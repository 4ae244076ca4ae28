#pragma once
#include <filesystem>
#include <memory>
#include <string_view>

#include "engine/draw/text/Font.h"
#include "engine/draw/text/TextStyle.h"

namespace quillon {

/// The fonts and text styles of the game, for everybody. They are read when the first text is set.
class Typefaces {
 public:
  /// Where the lists are: `fonts.json` and `textstyles.json`.
  static void Open(std::filesystem::path fonts, std::filesystem::path styles);
  static void Close();

  /// A plain style for an unknown name, after one message.
  static const TextStyle& Style(std::string_view name);
  static quillon::Fonts& Fonts();
  /// Once a frame, before texts are drawn.
  static void BeginFrame();

  /// Makes all texts anew before they are next seen: after other fallbacks, or another language.
  static void Renew() { ++edition_; }
  static int Edition() { return edition_; }

 private:
  static int edition_;
};

}  // namespace quillon
