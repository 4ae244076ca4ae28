#pragma once
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/core/Math.h"
#include "engine/draw/pixels/Bitmap.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace quillon {

class FontKerning;

/// How much room a letter takes, for a text of size 1: the way to the next letter, and the box around its ink, seen
/// from the pen's place on the baseline.
struct GlyphMetrics {
  float Advance = 0;
  Rect Ink;
};

/// What a letter's picture looks like; all lengths are screen pixels.
struct GlyphShape {
  float Size = 0;
  float Shift = 0;    ///< a part of a pixel to the right
  float Outline = 0;  ///< above 0: the letter grown by this much on all sides, to lie below it
  bool Bold = false;  ///< thicker than the font has it
};

/// A letter's pixels: white, or in its own colours. Left and Top lead from the pen to the picture's corner, y down.
struct GlyphImage {
  Bitmap Pixels;
  int Left = 0;
  int Top = 0;
};

/// One font file of this machine. It is opened when its first letter is looked up, and only its letters' measures are
/// read until one is drawn. A file that can't be opened (or an empty name) has a plain box for every letter.
class FontFile {
 public:
  static constexpr float BoldStrength = 1 / 28.f;  ///< how much wider bold letters are, for size 1

  FontFile(std::shared_ptr<FT_LibraryRec_> library, std::string path);
  ~FontFile();
  FontFile(const FontFile&) = delete;

  /// The glyph's number; 0 when the font has none for this character.
  std::uint32_t Find(char32_t character);
  const GlyphMetrics& Metrics(std::uint32_t glyph);
  /// What is added to the way from one letter to the next.
  float Kerning(std::uint32_t left, std::uint32_t right);

  /// Measures of a line for size 1. Descent is positive.
  float Ascent() { return Open(), ascent_; }
  float Descent() { return Open(), descent_; }
  float LineHeight() { return Open(), lineHeight_; }
  float CapHeight() { return Open(), capHeight_; }

  bool HasColors() const { return hasColors_; }
  GlyphImage Draw(std::uint32_t glyph, const GlyphShape& shape);

 private:
  void Open();
  void ReadLineMeasures();
  GlyphMetrics Measure(std::uint32_t glyph) const;
  GlyphImage DrawOutline(std::uint32_t glyph, const GlyphShape& shape) const;
  GlyphImage DrawColors(std::uint32_t glyph, const GlyphShape& shape) const;

  std::shared_ptr<FT_LibraryRec_> library_;
  std::string path_;
  bool opened_ = false;
  std::unique_ptr<FT_FaceRec_, void (*)(FT_FaceRec_*)> face_;
  std::unique_ptr<FontKerning> kerning_;
  std::unordered_map<std::uint32_t, GlyphMetrics> metrics_;
  bool hasColors_ = false;
  float ascent_ = 0.9f, descent_ = 0.3f, lineHeight_ = 1.2f, capHeight_ = 0.7f;
};

}  // namespace quillon
