#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "Picture.h"

namespace quillon::art {

/// Renders one SVG file. A file without `view` elements is one picture, named like the file. Otherwise every
/// `<view id="close" viewBox="40 40 110 110"/>` is a window into the drawing and becomes the picture "file/close";
/// what reaches out of the window, as shadows do, belongs to it up to ViewMargin units.
///
/// `data-border="top right bottom left"` (or one number for all) on a view, or on the root for all of them, marks the
/// strips that keep their size when the picture is stretched; `data-pixels-per-unit` on the root makes soft pictures
/// smaller. Letters are drawn as paths, since text would depend on the fonts of whoever builds the game.
///
/// Throws a runtime_error that names the file when anything in it is wrong.
std::vector<Picture> RenderDrawing(const std::filesystem::path& file, const std::string& name);

inline constexpr float ViewMargin = 48;
inline constexpr float UsualPixelsPerUnit = 1.5f;

}  // namespace quillon::art
