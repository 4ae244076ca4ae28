#pragma once
#include <filesystem>
#include <span>

#include "Picture.h"

namespace quillon::art {

/// Writes the file that Atlas reads; the pictures have to be sorted by name. An old file is replaced only by a finished
/// one.
void WriteAtlas(std::span<const Picture> pictures, const std::filesystem::path& file);

}  // namespace quillon::art
