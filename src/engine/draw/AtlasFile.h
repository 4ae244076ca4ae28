#pragma once
#include <array>
#include <cstdint>
#include <type_traits>

#include "engine/draw/Sprite.h"

namespace quillon {

/// How the atlas lies on the disk: this header, the entries sorted by name, then the pixels of each picture, rows from
/// top to bottom without gaps. All is written as the processor keeps it in memory, so reading is mapping the file.
struct AtlasHeader {
  static constexpr std::array<char, 8> ExpectedMark{'Q', 'A', 'T', 'L', 'A', 'S', '0', '1'};

  std::array<char, 8> Mark = ExpectedMark;
  std::uint32_t Count = 0;
  std::uint32_t Reserved = 0;
};

/// One picture.
struct AtlasEntry {
  std::array<char, 48> Name{};  ///< ends with a zero
  Vec2 Size{};
  Vec2 DrawnFrom{};  ///< lower left corner of the pixels, see Sprite::Drawn
  SpriteBorder Border{};
  float PixelsPerUnit = 1;
  std::int32_t PixelWidth = 0;
  std::int32_t PixelHeight = 0;
  std::uint32_t Source = 0;    ///< stands for the drawing as it was, so that the baker can tell what is still good
  std::uint64_t PixelsAt = 0;  ///< bytes from the start of the file, a multiple of AtlasAlignment
};

/// Pictures begin at the start of a cache line.
inline constexpr std::uint64_t AtlasAlignment = 64;
inline constexpr int LargestPictureSide = 16384;

static_assert(std::is_trivially_copyable_v<AtlasEntry> && sizeof(AtlasEntry) == 104 && sizeof(AtlasHeader) == 16);

}  // namespace quillon
