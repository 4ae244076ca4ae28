#pragma once
#include <functional>

#include "engine/draw/Drawable.h"
#include "engine/draw/text/TextLayout.h"
#include "engine/ui/arranging/LayoutSize.h"

namespace quillon {

/// Writing in a rectangle, on a canvas or in the world. All that a designer can say of it may be changed at any time;
/// letters are placed anew when next somebody looks at them.
///
///     "Text": { "Key": "key_level_fail", "Style": "title", "Size": 72, "Horizontal": "Left" }
class Text : public Drawable, public TextFormat, public HasLayoutSize {
  std::string content_;
  std::string key_;

 public:
  std::string Style = "body";
  std::optional<Color> Fill;  ///< the letters' colour, if not the style's
  using Members =
      Fields<Drawable::Members, Field<&Text::content_, "Content">, Field<&Text::key_, "Key">, Field<&Text::Style>,
             Field<&Text::Fill>, Field<&TextFormat::Size>, Field<&TextFormat::SmallestSize>,
             Field<&TextFormat::Horizontal>, Field<&TextFormat::Vertical>, Field<&TextFormat::Overflow>,
             Field<&TextFormat::LineSpacing>, Field<&TextFormat::CharacterSpacing>, Field<&TextFormat::WordSpacing>,
             Field<&TextFormat::WordWrap>, Field<&TextFormat::RichText>>;

  Text() { TakesTaps = true; }

  /// What it says. A text set by code takes the place of the key's.
  const std::string& Content() const;
  void SetContent(std::string content);
  void SetKey(std::string key);
  /// Turns keys into texts; what it leaves empty shows the layout's text. Without a translator keys stand for
  /// themselves. Call `Typefaces::Renew` when it would answer differently.
  static void SetTranslator(std::function<std::string(std::string_view key)> translator);

  /// Its letters, as they are laid out now. They can be moved and tinted until the text, its format or its rectangle
  /// changes; then `Edition` does too.
  TextLayout& Letters() { return Laid(); }
  int Edition() const { return Laid(), edition_; }
  /// The id of the link under a point of the world, or nothing.
  std::string_view LinkAt(Vec2 worldPoint) const;

  /// The colour that the player sees: its letters', with the opacity of its tint.
  Color GetColor() const override;
  void SetColor(Color color) override;

  void Draw(Brush& brush) override;
  LayoutSize SizeAlong(Axis axis) const override;

 private:
  /// All that the places of the letters depend on.
  struct Setting {
    std::string Content, Style;
    TextFormat Format;
    Rect Box;
    int Edition = -1;
  };

  TextLayout& Laid() const;

  mutable std::string translation_;
  mutable int translated_ = -1;
  mutable Setting set_;
  mutable const TextStyle* style_ = nullptr;
  mutable TextLayout layout_;
  mutable int edition_ = 0;
  mutable Vec2 wanted_;  ///< width in one line, and height in the width that it has
  mutable int measured_ = 0;
};

}  // namespace quillon
