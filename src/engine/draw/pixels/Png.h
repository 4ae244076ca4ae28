#pragma once
#include <filesystem>

#include "engine/draw/pixels/Bitmap.h"

namespace quillon {

/// Writes a picture as a PNG file; throws std::runtime_error that names the file if it can't be written.
void WritePng(const std::filesystem::path& path, const PixelView& picture);

}  // namespace quillon
