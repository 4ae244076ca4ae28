#pragma once
#include <filesystem>
#include <span>

#include "Picture.h"

namespace quillon::art {

/// Draws all pictures with their names into one PNG for a designer to look at.
void WriteContactSheet(std::span<const Picture> pictures, const std::filesystem::path& file);

}  // namespace quillon::art
