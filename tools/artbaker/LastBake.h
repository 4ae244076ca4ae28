#pragma once
#include <filesystem>
#include <vector>

#include "Picture.h"
#include "engine/draw/AtlasFile.h"

namespace quillon::art {

/// The atlas that is about to be replaced. Most drawings have not changed since, and need not be rendered again.
class LastBake {
 public:
  /// An atlas that is missing or of another kind has nothing to give.
  explicit LastBake(std::filesystem::path atlas);

  /// All pictures of the drawing with that stamp; none when it has changed, or when they cannot be read.
  std::vector<Picture> PicturesOf(std::uint32_t stamp) const;

 private:
  std::filesystem::path atlas_;
  std::vector<AtlasEntry> entries_;
};

/// A number, never 0, that changes with the drawing's name, with its text and with the baker itself.
std::uint32_t StampOf(const std::filesystem::path& drawing);

}  // namespace quillon::art
