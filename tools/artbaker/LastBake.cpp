/*
 * Reads pictures back from the previous atlas by the stamp of their drawing. The constructor loads
 * just the table of entries, and PicturesOf opens the file again for the pixels. An empty result
 * tells the caller to render.
 */
#include "LastBake.h"

#include <fstream>
#include <sstream>

namespace quillon::art {

LastBake::LastBake(std::filesystem::path atlas) : atlas_(std::move(atlas)) {
  std::ifstream file(atlas_, std::ios::binary);
  AtlasHeader header;
  if (!file.read(reinterpret_cast<char*>(&header), sizeof header) || header.Mark != AtlasHeader::ExpectedMark) return;
  for (AtlasEntry entry; entries_.size() < header.Count && file.read(reinterpret_cast<char*>(&entry), sizeof entry);)
    entries_.push_back(entry);
}

std::vector<Picture> LastBake::PicturesOf(std::uint32_t stamp) const {
  auto isSide = [](int pixels) { return pixels > 0 && pixels <= LargestPictureSide; };
  std::ifstream file(atlas_, std::ios::binary);
  std::vector<Picture> pictures;
  for (const AtlasEntry& entry : entries_) {
    if (entry.Source != stamp) continue;
    // One bad entry gives up the whole drawing, since a partial set would pass for a complete one.
    // The name must end in a zero because it is read as a C string.
    if (!isSide(entry.PixelWidth) || !isSide(entry.PixelHeight) || entry.Name.back() != 0) return {};
    Bitmap pixels(entry.PixelWidth, entry.PixelHeight);
    file.seekg(std::streamoff(entry.PixelsAt));
    if (!file.read(reinterpret_cast<char*>(pixels.Row(0)), std::streamsize(entry.PixelWidth) * entry.PixelHeight * 4))
      return {};
    pictures.push_back(
        {entry.Name.data(), entry.Size, entry.DrawnFrom, entry.Border, entry.PixelsPerUnit, std::move(pixels), stamp});
  }
  return pictures;
}

std::uint32_t StampOf(const std::filesystem::path& drawing) {
  std::ostringstream all;
  all << std::int64_t(std::filesystem::last_write_time("/proc/self/exe").time_since_epoch().count()) << drawing
      << std::ifstream(drawing, std::ios::binary).rdbuf();
  // The lowest bit is set so that no stamp is 0, which is the Source of pictures without a
  // drawing: 6 becomes 7.
  return std::uint32_t(std::hash<std::string>()(all.str())) | 1;
}

}  // namespace quillon::art
