#pragma once
#include <filesystem>
#include <vector>

#include "Picture.h"

namespace quillon::art {

/// Pictures out of the colour emoji font: `{"face/fox": "🦊"}` makes the picture "face/fox". Their pixels are taken
/// as the font has them, so nothing is lost. Throws a runtime_error that names the file and the entry.
std::vector<Picture> TakeEmoji(const std::filesystem::path& list, const std::filesystem::path& font);

/// How large an emoji is, in units: three quarters of a tile.
inline constexpr float EmojiSize = 96;

}  // namespace quillon::art
