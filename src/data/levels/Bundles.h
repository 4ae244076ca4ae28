#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "data/levels/LevelCreateBundleData.h"

namespace quillon {

/// Reads a bundle as the game ships it, or packed as a server sends it. Values that don't fit are added to `problems`.
/// Throws std::runtime_error, without the file's name, if there is no bundle at all.
LevelCreateBundleData ReadBundle(const std::filesystem::path& file, std::vector<std::string>& problems);

/// The packed form of a bundle's text, for whoever makes levels.
std::string PackBundle(std::string_view text, int index);

}  // namespace quillon
