/*
 * Maps the atlas file read-only, checks its index and builds sprites whose pixels point straight
 * into the mapping, so no pixels are copied. Find relies on the index being sorted by name.
 * KeepOnly drops the pages between the pictures to be kept and, on its first call, starts a thread
 * that reads through the bordered ones. That thread uses both the mapping and the sprites, so it
 * must end before either goes.
 */
#include "engine/draw/Atlas.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "engine/draw/AtlasFile.h"

namespace quillon {
namespace {

std::span<const std::byte> MapFile(const std::filesystem::path& path) {
  int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) throw std::runtime_error("cannot be opened: " + std::string(std::strerror(errno)));
  struct stat status{};
  // A directory can be opened for reading too, and mmap refuses a length of zero, so both are
  // ruled out first.
  bool known = fstat(file, &status) == 0 && S_ISREG(status.st_mode) && status.st_size > 0;
  void* start = known ? mmap(nullptr, std::size_t(status.st_size), PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
  // A mapping outlives its descriptor, so the file can be closed whether or not mmap succeeded.
  close(file);
  if (start == MAP_FAILED) throw std::runtime_error("is empty or cannot be read");
  return {static_cast<const std::byte*>(start), std::size_t(status.st_size)};
}

bool IsSane(const AtlasEntry& entry) {
  auto isLength = [](float value) { return value >= 0 && value <= float(LargestPictureSide); };
  auto isSide = [](std::int32_t pixels) { return pixels > 0 && pixels <= LargestPictureSide; };
  const SpriteBorder& border = entry.Border;
  // Comparisons with NaN are false, so a NaN in these floats is refused as well. The zero in the
  // last byte of the name makes sure that reading it as a C string ends within the entry.
  return entry.Name.front() != 0 && entry.Name.back() == 0 && isLength(entry.Size.x) && isLength(entry.Size.y) &&
         isLength(std::abs(entry.DrawnFrom.x)) && isLength(std::abs(entry.DrawnFrom.y)) && isLength(border.Left) &&
         isLength(border.Right) && isLength(border.Bottom) && isLength(border.Top) &&
         border.Left + border.Right <= entry.Size.x && border.Bottom + border.Top <= entry.Size.y &&
         entry.PixelsPerUnit > 0.001f && entry.PixelsPerUnit < 1000 && isSide(entry.PixelWidth) &&
         isSide(entry.PixelHeight) && entry.PixelsAt % AtlasAlignment == 0;
}

}  // namespace

// No destructor runs when a constructor throws, so the inner handler unmaps the file. The outer
// one also catches what MapFile throws, and puts the file's name before messages such as "is too
// short".
Atlas::Atlas(const std::filesystem::path& file) try : file_(MapFile(file)) {
  try {
    ReadSprites();
  } catch (...) {
    munmap(const_cast<std::byte*>(file_.data()), file_.size());
    throw;
  }
} catch (const std::runtime_error& error) {
  throw std::runtime_error("The picture atlas " + file.string() + " " + error.what());
}

Atlas::~Atlas() {
  // Assigning an empty jthread asks the old one to stop and waits for it.
  panelReader_ = {};  // it reads what goes now
  munmap(const_cast<std::byte*>(file_.data()), file_.size());
}

void Atlas::ReadSprites() {
  AtlasHeader header;
  if (file_.size() < sizeof header) throw std::runtime_error("is too short");
  std::memcpy(&header, file_.data(), sizeof header);
  if (header.Mark != AtlasHeader::ExpectedMark) throw std::runtime_error("is no atlas of this version of the game");
  std::size_t indexEnd = sizeof header + std::size_t(header.Count) * sizeof(AtlasEntry);
  if (indexEnd > file_.size()) throw std::runtime_error("is cut off within its index");

  sprites_.reserve(header.Count);
  for (std::size_t at = sizeof header; at < indexEnd; at += sizeof(AtlasEntry)) {
    AtlasEntry entry;
    std::memcpy(&entry, file_.data() + at, sizeof entry);
    if (!IsSane(entry)) throw std::runtime_error("is damaged at picture " + std::to_string(sprites_.size()));
    std::string name = entry.Name.data();
    std::uint64_t length = std::uint64_t(entry.PixelWidth) * std::uint64_t(entry.PixelHeight) * sizeof(std::uint32_t);
    // The length is compared with what remains after PixelsAt, because a sum of the two could wrap
    // around. PixelsAt is held against the file size first, or the subtraction could go below
    // zero.
    if (entry.PixelsAt < indexEnd || entry.PixelsAt > file_.size() || length > file_.size() - entry.PixelsAt)
      throw std::runtime_error("is cut off: the pixels of " + name + " are missing");
    // Equal names are refused too, so a name finds at most one sprite.
    if (!sprites_.empty() && sprites_.back().Name >= name) throw std::runtime_error("is not sorted at " + name);

    // At 100 pixels per unit, a picture 200 pixels wide is drawn 2 units wide.
    Vec2 drawnSize = Vec2{float(entry.PixelWidth), float(entry.PixelHeight)} / entry.PixelsPerUnit;
    // The mapping starts on a page and PixelsAt is a multiple of 64, so the address is aligned for
    // 32-bit pixels.
    auto pixels = reinterpret_cast<const std::uint32_t*>(file_.data() + entry.PixelsAt);
    sprites_.push_back({std::move(name),
                        entry.Size,
                        {entry.DrawnFrom.x, entry.DrawnFrom.y, drawnSize.x, drawnSize.y},
                        entry.Border,
                        {pixels, entry.PixelWidth, entry.PixelHeight, entry.PixelWidth, NextPictureId()},
                        entry.PixelsPerUnit});
  }
}

const Sprite* Atlas::Find(std::string_view name) const {
  auto found = std::ranges::lower_bound(sprites_, name, {}, [](const Sprite& s) -> std::string_view { return s.Name; });
  return found != sprites_.end() && found->Name == name ? &*found : nullptr;
}

void Atlas::ReadPanels(const std::stop_token& stop) const {
  // 1024 pixels of 4 bytes make 4096 bytes.
  constexpr int pixelsOfAPage = 1024;
  for (const Sprite& sprite : sprites_) {
    // A stop is noticed between pictures, not within one.
    if (sprite.Border.IsEmpty() || stop.stop_requested()) continue;
    // Without volatile the compiler could drop these reads, as nobody uses their result.
    const volatile std::uint32_t* pixels = sprite.Pixels.Pixels;
    for (int at = 0; at < sprite.Pixels.Width * sprite.Pixels.Height; at += pixelsOfAPage) (void)pixels[at];
  }
}

void Atlas::KeepOnly(std::span<const DrawItem> shown) {
  const auto start = std::uintptr_t(file_.data()), end = start + file_.size();
  // The empty range at the end makes the loop below also release what follows the last kept
  // picture.
  std::vector<std::pair<std::uintptr_t, std::uintptr_t>> kept{{end, end}};
  auto keep = [&](const PixelView& picture) {
    const auto first = std::uintptr_t(picture.Pixels);
    // Items may show pixels from outside the mapping, and these are passed over.
    if (first >= start && first < end) kept.emplace_back(first, std::uintptr_t(picture.Row(picture.Height)));
  };
  for (const DrawItem& item : shown) keep(item.Picture);
  for (const Sprite& sprite : sprites_) {
    if (!sprite.Border.IsEmpty()) keep(sprite.Pixels);
  }
  std::ranges::sort(kept);

  const auto page = std::uintptr_t(sysconf(_SC_PAGESIZE));
  std::uintptr_t from = start;
  for (const auto& [first, last] : kept) {
    // Kept ranges are widened to whole pages. With pages of 4096 bytes, keeping bytes 5000 to 9000
    // of the file releases the first 4096 and goes on from 12288.
    const std::uintptr_t until = first / page * page;
    if (from < until) madvise(reinterpret_cast<void*>(from), until - from, MADV_DONTNEED);
    // The same picture may be listed several times, so from must never move back.
    from = std::max(from, (last + page - 1) / page * page);
  }
  // A jthread that has finished is still joinable, so the reading starts only once.
  if (!panelReader_.joinable()) panelReader_ = std::jthread([this](const std::stop_token& stop) { ReadPanels(stop); });
}

}  // namespace quillon
