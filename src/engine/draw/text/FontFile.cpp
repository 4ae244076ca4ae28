/*
 * Reads one font file through FreeType: it maps characters to glyph numbers, measures glyphs and
 * draws them as pixels. Open runs on first use and decides between two kinds, scalable outlines
 * and fixed-size colour pictures, which then take separate ways through measuring and drawing.
 * Measures are divided by the em, so they hold for text of size 1 and are kept, while pictures are
 * drawn anew for the size asked. Where there is no face, box measures and a drawn frame stand in.
 */
#include "engine/draw/text/FontFile.h"

#include <freetype/freetype.h>
#include <freetype/ftglyph.h>
#include <freetype/ftoutln.h>
#include <freetype/ftstroke.h>
#include <freetype/tttables.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/draw/text/FontKerning.h"

namespace quillon {

namespace {

constexpr GlyphMetrics BoxMetrics{0.6f, {0.06f, 0, 0.48f, 0.7f}};

void CloseFace(FT_Face face) {
  if (face) FT_Done_Face(face);
}

// FreeType counts lengths in 64ths of a pixel: 1.5 pixels become 96.
FT_Pos Fixed(float pixels) { return FT_Pos(std::lround(pixels * 64)); }

// Copies an alpha of 0 to 255 into all four bytes, as white with its colour already multiplied by
// alpha: 0x80 gives 0x80808080.
std::uint32_t WhiteWith(std::uint32_t alpha) { return alpha * 0x01010101u; }

std::vector<std::uint8_t> ReadTable(FT_Face face, FT_ULong tag) {
  FT_ULong size = 0;
  // With no buffer and a size of 0 the call only reports the table's length; the second call fills
  // the buffer. A font without the table gives an empty result.
  if (FT_Load_Sfnt_Table(face, tag, 0, nullptr, &size)) return {};
  std::vector<std::uint8_t> table(size);
  if (FT_Load_Sfnt_Table(face, tag, 0, table.data(), &size)) return {};
  return table;
}

/// What stands for a letter that no font has: a frame.
GlyphImage DrawBox(const GlyphShape& shape) {
  // The frame grows by the outline on all sides. Size 32 with no outline gives 15 by 22 pixels at
  // left 2, top -22; an outline of 2 gives 19 by 26 at left 0, top -24, so it reaches 2 pixels
  // below the baseline.
  int left = int(std::lround(BoxMetrics.Ink.x * shape.Size - shape.Outline));
  int width = std::max(1, int(std::lround(BoxMetrics.Ink.width * shape.Size + 2 * shape.Outline)));
  int height = std::max(1, int(std::lround(BoxMetrics.Ink.height * shape.Size + 2 * shape.Outline)));
  int line = std::max(1, int(shape.Size / 16));
  GlyphImage image{Bitmap(width, height), left, int(std::lround(shape.Outline)) - height};
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      bool edge = std::min({x, y, width - 1 - x, height - 1 - y}) < line;
      image.Pixels.Row(y)[x] = WhiteWith(edge ? 255 : 0);
    }
  }
  return image;
}

/// Makes a picture smaller or larger; each new pixel is the mean of the old ones below it.
Bitmap Resize(const FT_Bitmap& from, int width, int height) {
  Bitmap to(width, height);
  float stepX = float(from.width) / float(width), stepY = float(from.rows) / float(height);
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      float left = float(x) * stepX, top = float(y) * stepY;
      // Each new pixel covers at least one old pixel's width, even when enlarging, and is cut off
      // at the picture's edge. From 100 to 40 pixels the step is 2.5, so new pixel 1 covers 2.5 to
      // 5: half of old pixel 2, and all of 3 and 4.
      float right = std::min(left + std::max(stepX, 1.f), float(from.width));
      float bottom = std::min(top + std::max(stepY, 1.f), float(from.rows));
      float sums[4] = {}, area = 0;
      for (int v = int(top); float(v) < bottom; v++) {
        float rowShare = std::min(bottom, float(v + 1)) - std::max(top, float(v));
        const std::uint8_t* row = from.buffer + std::ptrdiff_t(v) * from.pitch;
        for (int u = int(left); float(u) < right; u++) {
          float share = rowShare * (std::min(right, float(u + 1)) - std::max(left, float(u)));
          for (int k = 0; k < 4; k++) sums[k] += share * float(row[4 * u + k]);
          area += share;
        }
      }
      std::uint32_t pixel = 0;
      // Dividing by the area really covered keeps pixels at the edge from turning darker. The 0.5
      // rounds to the nearest whole value.
      for (int k = 0; k < 4 && area > 0; k++) pixel |= std::uint32_t(sums[k] / area + 0.5f) << (8 * k);
      to.Row(y)[x] = pixel;
    }
  }
  return to;
}

}  // namespace

FontFile::FontFile(std::shared_ptr<FT_LibraryRec_> library, std::string path)
    : library_(std::move(library)), path_(std::move(path)), face_(nullptr, CloseFace) {}

FontFile::~FontFile() = default;

void FontFile::Open() {
  if (opened_) return;
  // Set before the work, so a file that fails is not tried again, and so that Find and Metrics,
  // called from ReadLineMeasures, return from here at once instead of starting over.
  opened_ = true;
  if (path_.empty() || !library_) return;

  FT_Face face = nullptr;
  if (FT_New_Face(library_.get(), path_.c_str(), 0, &face)) {
    Log::Warning("The font ", path_, " can't be read; others take its place");
    return;
  }
  face_.reset(face);
  hasColors_ = !FT_IS_SCALABLE(face);
  // A file with fixed sizes is kept only if it has colours and its first size can be selected.
  // Otherwise the face is dropped, and Find answers 0 for every character.
  if (hasColors_ && (!FT_HAS_COLOR(face) || FT_Select_Size(face, 0))) return face_.reset();
  ReadLineMeasures();
}

void FontFile::ReadLineMeasures() {
  if (hasColors_) return;
  float em = float(face_->units_per_EM);
  ascent_ = float(face_->ascender) / em;
  // FreeType gives the descender as negative below the baseline; here it is turned positive.
  descent_ = float(-face_->descender) / em;
  lineHeight_ = float(face_->height) / em;
  // The height of capitals is taken from the ink of an H. Without that letter the default stays.
  if (std::uint32_t capital = Find('H')) capHeight_ = Metrics(capital).Ink.High().y;
}

std::uint32_t FontFile::Find(char32_t character) {
  Open();
  return face_ ? FT_Get_Char_Index(face_.get(), character) : 0;
}

const GlyphMetrics& FontFile::Metrics(std::uint32_t glyph) {
  Open();
  // Elements of an unordered_map don't move when it grows, so references handed out earlier stay
  // valid.
  auto [found, isNew] = metrics_.try_emplace(glyph);
  if (isNew) found->second = Measure(glyph);
  return found->second;
}

GlyphMetrics FontFile::Measure(std::uint32_t glyph) const {
  if (!face_) return BoxMetrics;
  FT_Int32 how = hasColors_ ? FT_LOAD_COLOR | FT_LOAD_BITMAP_METRICS_ONLY : FT_LOAD_NO_SCALE;
  if (FT_Load_Glyph(face_.get(), glyph, how)) return BoxMetrics;
  const FT_Glyph_Metrics& found = face_->glyph->metrics;
  // Outlines are measured in font units, colour pictures in 64ths of a pixel at their fixed size.
  // At 100 pixels per em, an advance of 125 pixels is 8000 / 6400 = 1.25.
  float em = hasColors_ ? 64 * float(face_->size->metrics.y_ppem) : float(face_->units_per_EM);
  float top = float(found.horiBearingY) / em, height = float(found.height) / em;
  return {float(found.horiAdvance) / em,
          {float(found.horiBearingX) / em, top - height, float(found.width) / em, height}};
}

float FontFile::Kerning(std::uint32_t left, std::uint32_t right) {
  // This doesn't open the file itself and answers 0 until another call has. Glyph numbers come
  // from Find, which does open it.
  if (!face_ || hasColors_) return 0;
  float em = float(face_->units_per_EM);
  if (FT_HAS_KERNING(face_.get())) {
    FT_Vector gap{};
    FT_Get_Kerning(face_.get(), left, right, FT_KERNING_UNSCALED, &gap);
    return float(gap.x) / em;
  }
  // The table is parsed once, at the first pair. If the font lacks it, the empty result is kept
  // too, so it isn't read again.
  if (!kerning_) kerning_ = std::make_unique<FontKerning>(ReadTable(face_.get(), FT_MAKE_TAG('G', 'P', 'O', 'S')));
  return float(kerning_->Between(left, right)) / em;
}

GlyphImage FontFile::Draw(std::uint32_t glyph, const GlyphShape& shape) {
  Open();
  if (!face_) return DrawBox(shape);
  return hasColors_ ? DrawColors(glyph, shape) : DrawOutline(glyph, shape);
}

GlyphImage FontFile::DrawOutline(std::uint32_t number, const GlyphShape& shape) const {
  // At 72 dots per inch a point is a pixel, so Size is the em in pixels. The face keeps only one
  // size, hence it is set for every drawing.
  if (FT_Set_Char_Size(face_.get(), 0, Fixed(shape.Size), 72, 72)) return {};
  if (FT_Load_Glyph(face_.get(), number, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return {};
  FT_GlyphSlot slot = face_->glyph;
  if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return {};
  // Thickening comes before the outline is stroked, so that the outline surrounds the bold shape.
  // At size 28 it adds one pixel.
  if (shape.Bold) FT_Outline_Embolden(&slot->outline, Fixed(shape.Size * BoldStrength));
  FT_Outline_Translate(&slot->outline, Fixed(shape.Shift), 0);

  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(slot, &glyph)) return {};
  FT_Stroker stroker = nullptr;
  if (shape.Outline > 0 && !FT_Stroker_New(library_.get(), &stroker)) {
    FT_Stroker_Set(stroker, Fixed(shape.Outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Replaces the glyph by its outer border and frees the old one; filled, that is the letter
    // grown by the outline.
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
  }

  GlyphImage image;
  // On success the glyph is replaced by its bitmap and the old one freed; on failure it stays.
  // Either way exactly one glyph is left to free below.
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
    auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& bits = drawn->bitmap;
    image = {Bitmap(int(bits.width), int(bits.rows)), drawn->left, -drawn->top};
    for (int y = 0; y < int(bits.rows); y++) {
      const std::uint8_t* row = bits.buffer + std::ptrdiff_t(y) * bits.pitch;
      std::transform(row, row + bits.width, image.Pixels.Row(y), WhiteWith);
    }
  }
  FT_Done_Glyph(glyph);
  return image;
}

GlyphImage FontFile::DrawColors(std::uint32_t glyph, const GlyphShape& shape) const {
  if (FT_Load_Glyph(face_.get(), glyph, FT_LOAD_COLOR)) return {};
  const FT_Bitmap& bits = face_->glyph->bitmap;
  if (bits.pixel_mode != FT_PIXEL_MODE_BGRA || !bits.width || !bits.rows) return {};
  // The picture is scaled from its fixed size to the one asked: at 100 pixels per em and size 25,
  // a picture of 120 by 110 becomes 30 by 28. Shift, outline and boldness have no effect here.
  float scale = shape.Size / float(face_->size->metrics.y_ppem);
  int width = std::max(1, int(std::lround(float(bits.width) * scale)));
  int height = std::max(1, int(std::lround(float(bits.rows) * scale)));
  return {Resize(bits, width, height), int(std::lround(float(face_->glyph->bitmap_left) * scale)),
          -int(std::lround(float(face_->glyph->bitmap_top) * scale))};
}

}  // namespace quillon
