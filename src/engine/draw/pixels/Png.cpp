#include "engine/draw/pixels/Png.h"

#include <zlib.h>

#include <fstream>
#include <stdexcept>
#include <string>
#include <string_view>

namespace quillon {
namespace {

void AppendNumber(std::string& text, std::uint32_t value) {
  for (int shift = 24; shift >= 0; shift -= 8) text += char(value >> shift);
}

/// A PNG file is a row of chunks: length, name, content, checksum of name and content.
void AppendChunk(std::string& file, std::string_view name, std::string_view content) {
  AppendNumber(file, std::uint32_t(content.size()));
  std::size_t start = file.size();
  file.append(name).append(content);
  AppendNumber(file,
               std::uint32_t(crc32(0, reinterpret_cast<const Bytef*>(file.data() + start), uInt(file.size() - start))));
}

/// Rows as PNG wants them: each led by its filter (none), pixels as red, green, blue and opacity, not premultiplied.
std::string PlainRows(const PixelView& picture) {
  std::string rows;
  rows.reserve(std::size_t(picture.Height) * (std::size_t(picture.Width) * 4 + 1));
  for (int y = 0; y < picture.Height; ++y) {
    rows += '\0';
    for (int x = 0; x < picture.Width; ++x) {
      std::uint32_t pixel = picture.Pixels[std::ptrdiff_t(y) * picture.Stride + x], opacity = pixel >> 24;
      for (int shift : {16, 8, 0}) {
        std::uint32_t part = pixel >> shift & 255;
        rows += char(opacity == 0 ? 0 : std::min(255u, (part * 255 + opacity / 2) / opacity));
      }
      rows += char(opacity);
    }
  }
  return rows;
}

}  // namespace

void WritePng(const std::filesystem::path& path, const PixelView& picture) {
  std::string rows = PlainRows(picture);
  std::string packed(compressBound(rows.size()), '\0');
  uLongf size = packed.size();
  if (compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(rows.data()),
                rows.size(), Z_BEST_SPEED) != Z_OK) {
    throw std::runtime_error(path.string() + ": the picture could not be compressed");
  }
  packed.resize(size);

  std::string header;
  AppendNumber(header, std::uint32_t(picture.Width));
  AppendNumber(header, std::uint32_t(picture.Height));
  header += std::string_view("\x08\x06\0\0\0", 5);  // eight bits a part, colour with opacity

  std::string file = "\x89PNG\r\n\x1a\n";
  AppendChunk(file, "IHDR", header);
  AppendChunk(file, "IDAT", packed);
  AppendChunk(file, "IEND", {});
  std::ofstream out(path, std::ios::binary);
  out.write(file.data(), std::streamsize(file.size()));
  out.close();
  if (!out) throw std::runtime_error(path.string() + ": the picture could not be written");
}

}  // namespace quillon
