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
/// With `data-layered="true"` on the root the pictures lie over each other, as the parts of a figure do: every group
/// with an id right below the root becomes the picture "file/id", whose rectangle is the whole page. A view then is a
/// snapshot, cut off at its edges and `data-width` units wide, of the layers that `data-shows` lists from back to
/// front (all of them if it is absent).
///
/// Throws a runtime_error that names the file when anything in it is wrong.
std::vector<Picture> RenderDrawing(const std::filesystem::path& file, const std::string& name);

inline constexpr float ViewMargin = 48;
inline constexpr float UsualPixelsPerUnit = 1.5f;

}  // namespace quillon::art
