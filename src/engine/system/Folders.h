#pragma once
#include <filesystem>

namespace quillon {

/// Where this build of the game finds its things.
struct Folders {
  /// What designers made: layouts, texts, tuning.
  static std::filesystem::path Assets();
  /// What the build made of it: pictures, sounds, levels.
  static std::filesystem::path Built();
};

}  // namespace quillon
