/*
 * Looks up single characters in a colour font and turns their ready-made bitmaps into pictures.
 * TakeEmoji walks the JSON object, OnlyCharacter reduces each value to one code point and
 * EmojiFont copies out its pixels. A 0 or an empty bitmap on that way ends as an error that names
 * the entry.
 */
#include "Emoji.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <glib.h>
#include <simdjson.h>

#include <cstring>
#include <stdexcept>

namespace quillon::art {
namespace {

/// A colour emoji font open at its one size.
class EmojiFont {
 public:
  explicit EmojiFont(const std::filesystem::path& file) {
    if (FT_Init_FreeType(&library_) != 0) throw std::runtime_error("FreeType does not start");
    // No destructor runs when a constructor throws, so the library is released by hand. That also
    // frees a face which was opened but has no colour or no fixed size.
    if (FT_New_Face(library_, file.c_str(), 0, &face_) != 0 || !FT_HAS_COLOR(face_) || FT_Select_Size(face_, 0) != 0) {
      FT_Done_FreeType(library_);
      throw std::runtime_error(file.string() + " is no colour emoji font");
    }
  }
  ~EmojiFont() { FT_Done_FreeType(library_); }
  EmojiFont(const EmojiFont&) = delete;
  EmojiFont& operator=(const EmojiFont&) = delete;

  /// An empty picture when the font lacks the character.
  Bitmap Draw(char32_t character) {
    unsigned glyph = FT_Get_Char_Index(face_, character);
    if (glyph == 0 || FT_Load_Glyph(face_, glyph, FT_LOAD_COLOR) != 0) return {};
    const FT_Bitmap& drawn = face_->glyph->bitmap;
    // Glyphs that the font draws in another way than as a colour bitmap count as lacking.
    if (drawn.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
    Bitmap pixels(int(drawn.width), int(drawn.rows));
    // The glyph slot is overwritten by the next load, hence the copy. It goes row by row because
    // the font's rows may be padded.
    for (int y = 0; y < pixels.Height(); ++y)
      std::memcpy(pixels.Row(y), drawn.buffer + y * drawn.pitch, std::size_t(pixels.Width()) * 4);
    return pixels;
  }

 private:
  FT_Library library_ = nullptr;
  FT_Face face_ = nullptr;
};

/// The one character that the text consists of, leaving out the sign that asks for colour; 0 when there are more.
char32_t OnlyCharacter(const std::string& text) {
  constexpr gunichar inColor = 0xFE0F;
  if (text.empty() || !g_utf8_validate(text.data(), gssize(text.size()), nullptr)) return 0;
  // A heart followed by U+FE0F is one character; a flag made of two letters is refused.
  const char* rest = g_utf8_next_char(text.c_str());
  if (g_utf8_get_char(rest) == inColor) rest = g_utf8_next_char(rest);
  return *rest == 0 ? g_utf8_get_char(text.c_str()) : 0;
}

}  // namespace

std::vector<Picture> TakeEmoji(const std::filesystem::path& list, const std::filesystem::path& font) try {
  EmojiFont emoji(font);
  simdjson::dom::parser parser;
  std::vector<Picture> pictures;
  for (auto [name, value] : parser.load(list.string()).get_object()) {
    char32_t character = OnlyCharacter(std::string(value.get_string().value()));
    Bitmap pixels = character ? emoji.Draw(character) : Bitmap();
    if (pixels.Width() == 0) throw std::runtime_error("the emoji font has no single picture for " + std::string(name));
    // The longer side fills EmojiSize, and the shorter one is centred. A bitmap of 144 by 72
    // pixels has a density of 1.5 and measures 96 by 48 units, so the square begins 24 units above
    // it, at y = -24.
    float density = float(std::max(pixels.Width(), pixels.Height())) / EmojiSize;
    Picture& picture = pictures.emplace_back(Picture{.Name = std::string(name), .PixelsPerUnit = density});
    Vec2 drawn = Vec2{float(pixels.Width()), float(pixels.Height())} / density;
    Vec2 corner = (drawn - Vec2{EmojiSize, EmojiSize}) / 2;
    TakePixels(picture, pixels, {0, 0, pixels.Width(), pixels.Height()}, {corner.x, corner.y, EmojiSize, EmojiSize});
  }
  return pictures;
} catch (const std::exception& error) {
  throw std::runtime_error(list.string() + ": " + error.what());
}

}  // namespace quillon::art
