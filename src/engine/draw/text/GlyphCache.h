#pragma once
#include <cstdint>
#include <unordered_map>

#include "engine/draw/text/FontFile.h"

namespace quillon {

/// Everything that a letter's picture depends on; lengths are in 64ths of a screen pixel.
struct GlyphKey {
  FontFile* File = nullptr;
  std::uint32_t Glyph = 0;
  std::int32_t Size = 0;
  std::int32_t Shift = 0;
  std::int32_t Outline = 0;
  std::int32_t Blur = 0;
  std::uint32_t Top = ~0u, Bottom = ~0u;  ///< 0xAARRGGBB at the height of capitals and on the baseline
  bool Bold = false;

  bool operator==(const GlyphKey&) const = default;
};

/// A picture ready to be drawn. Left and Top lead from the pen to its corner, y down.
struct GlyphPicture {
  PixelView Pixels;  ///< empty for letters without ink
  int Left = 0;
  int Top = 0;
};

/// The letters drawn so far. Pictures stay in place until the second frame after their last use, so that the draw
/// lists of this frame and of the one before may point to them; beyond that the oldest go when memory runs short.
class GlyphCache {
 public:
  explicit GlyphCache(std::size_t byteLimit = 12u << 20) : byteLimit_(byteLimit) {}

  /// Once a frame, before its draw list is made.
  void BeginFrame();
  const GlyphPicture& Find(const GlyphKey& key);

  // For tests.
  std::size_t Bytes() const { return bytes_; }
  std::size_t Count() const { return entries_.size(); }

 private:
  struct Hash {
    std::size_t operator()(const GlyphKey& key) const;
  };
  struct Entry {
    Bitmap Pixels;
    GlyphPicture Picture;
    std::size_t Bytes = 0;
    std::uint64_t LastFrame = 0;
  };

  GlyphImage Draw(const GlyphKey& key);

  std::unordered_map<GlyphKey, Entry, Hash> entries_;
  std::size_t byteLimit_;
  std::size_t bytes_ = 0;
  std::uint64_t frame_ = 2;
};

}  // namespace quillon
