#include "engine/draw/text/GlyphCache.h"

namespace quillon {

namespace {

/// Spreads each pixel over the ones beside it, along a row (step 1) or a column (step: the picture's width).
void Spread(std::uint32_t* first, int count, int step, int radius, std::vector<std::uint32_t>& old) {
  old.resize(std::size_t(count));
  for (int i = 0; i < count; i++) old[std::size_t(i)] = first[i * step] >> 24;
  std::uint32_t sum = 0, window = std::uint32_t(2 * radius + 1);
  for (int i = -radius; i < count; i++) {
    if (i + radius < count) sum += old[std::size_t(i + radius)];
    if (i - radius > 0) sum -= old[std::size_t(i - radius - 1)];
    if (i >= 0) first[i * step] = (sum + window / 2) / window * 0x01010101u;
  }
}

/// A soft copy of a white letter, with room around it for what spreads.
GlyphImage Blurred(const PixelView& sharp, int left, int top, int radius) {
  constexpr int Rounds = 2;  // two flat blurs in a row look smooth
  int room = Rounds * radius;
  GlyphImage soft{Bitmap(sharp.Width + 2 * room, sharp.Height + 2 * room), left - room, top - room};
  int width = soft.Pixels.Width(), height = soft.Pixels.Height();
  for (int y = 0; y < sharp.Height; y++) {
    std::copy_n(sharp.Pixels + std::ptrdiff_t(y) * sharp.Stride, sharp.Width, soft.Pixels.Row(y + room) + room);
  }
  std::vector<std::uint32_t> scratch;
  for (int round = 0; round < Rounds; round++) {
    for (int y = 0; y < height; y++) Spread(soft.Pixels.Row(y), width, 1, radius, scratch);
    for (int x = 0; x < width; x++) Spread(soft.Pixels.Row(0) + x, height, width, radius, scratch);
  }
  return soft;
}

/// Colours a white letter from one colour at the height of capitals to another on the baseline.
void Paint(GlyphImage& image, const GlyphKey& key, float capHeight) {
  for (int y = 0; y < image.Pixels.Height(); y++) {
    float rise = -float(image.Top + y) - 0.5f;
    std::uint32_t share = std::uint32_t(std::clamp(rise / capHeight, 0.f, 1.f) * 255 + 0.5f);
    std::uint32_t color[4];
    for (int k = 0; k < 4; k++) {
      color[k] = ((key.Top >> (8 * k) & 255) * share + (key.Bottom >> (8 * k) & 255) * (255 - share) + 127) / 255;
    }
    std::uint32_t* row = image.Pixels.Row(y);
    for (int x = 0; x < image.Pixels.Width(); x++) {
      std::uint32_t alpha = ((row[x] >> 24) * color[3] + 127) / 255, pixel = alpha << 24;
      for (int k = 0; k < 3; k++) pixel |= (color[k] * alpha + 127) / 255 << (8 * k);
      row[x] = pixel;
    }
  }
}

}  // namespace

std::size_t GlyphCache::Hash::operator()(const GlyphKey& key) const {
  std::uint64_t sum = std::uint64_t(reinterpret_cast<std::uintptr_t>(key.File));
  for (std::uint64_t part :
       {std::uint64_t(key.Glyph), std::uint64_t(key.Size), std::uint64_t(key.Shift), std::uint64_t(key.Outline),
        std::uint64_t(key.Blur), std::uint64_t(key.Top), std::uint64_t(key.Bottom), std::uint64_t(key.Bold)}) {
    sum = (sum ^ part) * 0x9e3779b97f4a7c15u;
    sum ^= sum >> 32;
  }
  return std::size_t(sum);
}

void GlyphCache::BeginFrame() {
  frame_++;
  if (bytes_ <= byteLimit_) return;

  // Half goes at once, so that this doesn't come back every frame.
  std::vector<std::pair<std::uint64_t, const GlyphKey*>> ages;
  for (const auto& [key, entry] : entries_) {
    if (entry.LastFrame + 1 < frame_) ages.push_back({entry.LastFrame, &key});
  }
  std::sort(ages.begin(), ages.end());
  for (const auto& [age, key] : ages) {
    if (bytes_ <= byteLimit_ / 2) break;
    auto found = entries_.find(*key);
    bytes_ -= found->second.Bytes;
    entries_.erase(found);
  }
}

GlyphImage GlyphCache::Draw(const GlyphKey& key) {
  if (int radius = (key.Blur + 32) / 64) {  // of the sharp picture, which is mostly needed too
    GlyphKey sharpKey = key;
    sharpKey.Blur = 0;
    const GlyphPicture& sharp = Find(sharpKey);
    return sharp.Pixels.Pixels ? Blurred(sharp.Pixels, sharp.Left, sharp.Top, radius) : GlyphImage{};
  }
  GlyphShape shape{float(key.Size) / 64, float(key.Shift) / 64, float(key.Outline) / 64, key.Bold};
  GlyphImage image = key.File->Draw(key.Glyph, shape);
  if (key.Top != ~0u || key.Bottom != ~0u) Paint(image, key, std::max(1.f, key.File->CapHeight() * shape.Size));
  return image;
}

const GlyphPicture& GlyphCache::Find(const GlyphKey& key) {
  static constexpr GlyphPicture Nothing;
  auto found = entries_.find(key);
  if (found == entries_.end()) {
    if (bytes_ > 4 * byteLimit_) return Nothing;  // only a text made to do harm needs so much in two frames
    GlyphImage image = Draw(key);
    found = entries_.try_emplace(key).first;
    Entry& entry = found->second;
    entry.Pixels = std::move(image.Pixels);
    if (entry.Pixels.Width() > 0) entry.Picture = {entry.Pixels.View(), image.Left, image.Top};
    entry.Bytes = sizeof(Entry) + sizeof(GlyphKey) +
                  sizeof(std::uint32_t) * std::size_t(entry.Pixels.Width()) * std::size_t(entry.Pixels.Height());
    bytes_ += entry.Bytes;
  }
  found->second.LastFrame = frame_;
  return found->second.Picture;
}

}  // namespace quillon
