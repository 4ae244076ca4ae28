/*
 * Writes pictures into one binary file: a header, a table of entries, then the pixels of each
 * picture at aligned places. The table comes first, so `WriteAtlas` works out all pixel positions
 * before it writes any pixels. Both loops must therefore advance in the same way, or entries would
 * point to the wrong place.
 */
#include "AtlasWriter.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "engine/draw/AtlasFile.h"

namespace quillon::art {
namespace {

// Rounds up to the next multiple: with an alignment of 16, 17 would become 32 and 32 would stay.
std::uint64_t Aligned(std::uint64_t at) { return (at + AtlasAlignment - 1) / AtlasAlignment * AtlasAlignment; }

std::uint64_t ByteCount(const Picture& picture) {
  return std::uint64_t(picture.Pixels.Width()) * std::uint64_t(picture.Pixels.Height()) * sizeof(std::uint32_t);
}

AtlasEntry Describe(const Picture& picture, std::uint64_t pixelsAt) {
  AtlasEntry entry{.Size = picture.Size,
                   .DrawnFrom = picture.DrawnFrom,
                   .Border = picture.Border,
                   .PixelsPerUnit = picture.PixelsPerUnit,
                   .PixelWidth = picture.Pixels.Width(),
                   .PixelHeight = picture.Pixels.Height(),
                   .Source = picture.Source,
                   .PixelsAt = pixelsAt};
  // A name must be shorter than its field, so that a zero always ends it.
  if (picture.Name.size() >= entry.Name.size()) throw std::runtime_error(picture.Name + " is too long a name");
  std::ranges::copy(picture.Name, entry.Name.begin());
  return entry;
}

}  // namespace

void WriteAtlas(std::span<const Picture> pictures, const std::filesystem::path& file) {
  std::filesystem::path unfinished = file.string() + ".new";
  std::ofstream out(unfinished, std::ios::binary);
  auto write = [&](const void* data, std::size_t size) {
    out.write(static_cast<const char*>(data), std::streamsize(size));
  };

  AtlasHeader header{.Count = std::uint32_t(pictures.size())};
  write(&header, sizeof header);
  std::uint64_t at = sizeof header + pictures.size() * sizeof(AtlasEntry);
  for (const Picture& picture : pictures) {
    AtlasEntry entry = Describe(picture, Aligned(at));
    write(&entry, sizeof entry);
    at = entry.PixelsAt + ByteCount(picture);
  }
  for (const Picture& picture : pictures) {
    static constexpr char gap[AtlasAlignment] = {};
    std::uint64_t end = std::uint64_t(out.tellp());
    // Fills up to the position that the entry has promised.
    write(gap, Aligned(end) - end);
    write(picture.Pixels.Row(0), ByteCount(picture));
  }
  out.close();
  // A failed write leaves its mark on the stream, so one question after closing covers them all.
  if (!out) throw std::runtime_error(unfinished.string() + " cannot be written");
  std::filesystem::rename(unfinished, file);
}

}  // namespace quillon::art
