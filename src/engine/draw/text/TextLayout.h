#pragma once
#include <array>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/DrawItem.h"
#include "engine/draw/text/Font.h"
#include "engine/draw/text/TextStyle.h"

namespace quillon {

enum class HorizontalAlign : std::uint8_t { Left, Center, Right };
/// Middle puts the capitals in the middle, as the eye sees them; Baseline puts the first line on the box's lower edge.
enum class VerticalAlign : std::uint8_t { Top, Middle, Bottom, Baseline };
enum class TextOverflow : std::uint8_t { Visible, Ellipsis };

/// How a text is set. Sizes are canvas units; spacings are added to the font's own, in hundredths of the size.
struct TextFormat {
  Font* Face = nullptr;
  float Size = 40;
  float SmallestSize = 0;  ///< above 0: a text that doesn't fit its box shrinks, down to this size
  HorizontalAlign Horizontal = HorizontalAlign::Center;
  VerticalAlign Vertical = VerticalAlign::Middle;
  TextOverflow Overflow = TextOverflow::Visible;
  float LineSpacing = 0;
  float CharacterSpacing = 0;
  float WordSpacing = 0;
  bool WordWrap = true;
  bool RichText = true;       ///< <color=#RRGGBB>, <b>, <size=40>, <size=80%>, <link=id>, <br>; other tags are text
  bool EscapedBreaks = true;  ///< a backslash with an n breaks the line too

  bool operator==(const TextFormat&) const = default;
};

/// One character of a laid-out text; tags have none. Widgets may move the corners (a turn, a stretch, a bend) and
/// change the tint; the next drawing shows it.
struct TextCharacter {
  char32_t Code = 0;
  bool Visible = false;  ///< has ink
  bool Bold = false;
  std::int16_t Link = -1;
  std::int32_t Line = 0;  ///< for tests
  float Scale = 1;        ///< its size against the text's
  Glyph Letter;
  float Size = 0;
  float Advance = 0;              ///< the way to the next character
  Vec2 Pen;                       ///< on the baseline, where the character begins
  Rect Ink;                       ///< the box around the letter at rest
  std::array<Vec2, 4> Corners;    ///< of that box: bottom left, top left, top right, bottom right
  std::optional<Color> OwnColor;  ///< takes the place of the style's
  Color Tint = White;

  float Baseline() const { return Pen.y; }
  bool IsMoved() const { return Corners != CornersOf(Ink); }
  /// The change of place that leads the letter from its rest to where its corners are now.
  Affine Move() const;

  static std::array<Vec2, 4> CornersOf(const Rect& box);
};

/// Where a text appears on the screen.
struct TextPlace {
  Affine ToScreen;  ///< from the layout's units, y up, to the screen's pixels, y down
  PixelRect Clip = Everywhere;
  Color Tint = White;
  float RestingScale = 0;  ///< pixels to a unit once all animations are over, if known
};

/// A text set into a box: its lines, and every character with its place, measured without drawing anything. Characters
/// are counted as they are read, spaces and line breaks included.
///
///   format.Face = &fonts.Find(style.Font);
///   layout.Set("Tray is <b>full</b>!", format, box);
///   layout.Draw(style, {toScreen, clip}, items);
class TextLayout {
 public:
  static constexpr float Unlimited = std::numeric_limits<float>::infinity();

  void Set(std::string_view text, const TextFormat& format, const Rect& box);

  /// The room that the text would like in its full size, in lines no longer than the given width.
  Vec2 PreferredSize(float width = Unlimited) const;
  /// The size it got.
  float Size() const { return size_; }
  /// The box around all its lines.
  Rect Bounds() const { return bounds_; }
  int LineCount() const { return int(lines_.size()); }

  int Count() const { return int(characters_.size()); }
  std::vector<TextCharacter>& Characters() { return characters_; }
  /// Draws only the first few characters from now on.
  void ShowFirst(int count) { shown_ = count; }

  /// The link under a point, or nothing.
  std::string_view LinkAt(Vec2 point) const;
  /// A narrow line before a character, or behind the last: x, its lower end, and its height.
  Rect CaretBefore(int character) const;
  /// The character before which a caret belongs that is put down at a point.
  int CaretAt(Vec2 point) const;

  /// Appends the text to a draw list: shadows, then outlines, then letters. Answers whether the letters are as sharp as
  /// can be: while the text grows, shrinks or slides slowly they aren't, and the next drawing at the same place mends
  /// it.
  bool Draw(const TextStyle& style, const TextPlace& place, std::vector<DrawItem>& items);

 private:
  /// Characters from First up to End. The spaces at its end don't count for its width.
  struct Line {
    int First = 0, End = 0;
    float Width = 0;
    float Scale = 1;  ///< its largest character's
    bool SplitsWord = false;
    Vec2 Pen = {};  ///< where it begins, on its baseline
  };
  struct Layer;

  void Measure();
  float AdvanceOf(int character, float size) const;
  std::vector<Line> Break(float size, float width) const;
  Line MakeLine(int first, int end, float size) const;
  float LineStep(const Line& line, float size) const;
  Vec2 SizeOf(const std::vector<Line>& lines, float size) const;
  float FittingSize(Vec2 room) const;
  void EvenOut(float room);
  void Shorten(Vec2 room);
  void CutLine(Line& line, int hiddenEnd, float width);
  void PlaceLines(const Rect& box);
  void PlaceCharacters(const Line& line, int number);

  bool Follow(const TextPlace& place);
  static GlyphKey PictureOf(const TextCharacter& character, const Layer& layer, float size, Color& tint);
  void DrawLayer(const Layer& layer, const TextPlace& place, std::vector<DrawItem>& items) const;

  TextFormat format_;
  std::vector<TextCharacter> characters_;
  std::vector<float> advances_;  ///< for size 1
  std::vector<std::string> links_;
  std::vector<Line> lines_;
  Rect bounds_;
  float size_ = 0;
  int shown_ = std::numeric_limits<int>::max();
  std::optional<Affine> lastPlace_;
  bool isSliding_ = false;
  float glyphScale_ = 0;  ///< pixels to a unit in the letters' pictures
};

}  // namespace quillon
