/*
 * Settles what a text says, lays its letters out and draws them. Drawing, measuring and finding
 * links all go through `Laid`, which does the work again only when the content, style, format,
 * rectangle or edition of the typefaces differs from last time. That edition also tells when a key
 * must be translated again.
 */
#include "engine/ui/Text.h"

#include "engine/scene/Object.h"
#include "engine/ui/Typefaces.h"

namespace quillon {
namespace {

std::function<std::string(std::string_view key)> translate;

}  // namespace

void Text::SetTranslator(std::function<std::string(std::string_view key)> translator) {
  translate = std::move(translator);
  Typefaces::Renew();
}

const std::string& Text::Content() const {
  if (key_.empty()) return content_;
  if (translated_ != Typefaces::Edition()) {
    translation_ = translate ? translate(key_) : key_;
    translated_ = Typefaces::Edition();
  }
  return translation_.empty() ? content_ : translation_;
}

void Text::SetContent(std::string content) {
  content_ = std::move(content);
  key_.clear();
}

void Text::SetKey(std::string key) {
  key_ = std::move(key);
  // Editions count up from 0, so -1 matches none and the next look translates.
  translated_ = -1;
}

TextLayout& Text::Laid() const {
  const std::string& content = Content();
  Rect box = Place().LocalRect();
  const TextFormat& format = *this;
  if (set_.Edition == Typefaces::Edition() && set_.Box == box && set_.Format == format && set_.Style == Style &&
      set_.Content == content) {
    return layout_;
  }
  set_ = {content, Style, format, box, Typefaces::Edition()};
  // `Typefaces::Close` raises the edition, so this pointer is fetched again before it is used
  // after a close.
  style_ = &Typefaces::Style(Style);
  // The changes go into a copy. `set_` keeps the format as the designer gave it, or the comparison
  // above could fail at every call.
  TextFormat full = format;
  full.Face = &Typefaces::Fonts().Find(style_->Font);
  full.EscapedBreaks = RichText;
  full.WordWrap &= Place().HasRect();
  layout_.Set(content, full, box);
  ++edition_;
  return layout_;
}

LayoutSize Text::SizeAlong(Axis axis) const {
  const TextLayout& layout = Laid();
  if (measured_ != edition_) {
    wanted_.x = layout.PreferredSize().x;
    // The height depends on the width that the rectangle has now, so the width has to be settled
    // before the height is asked for.
    wanted_.y = layout.PreferredSize(WordWrap ? set_.Box.width : TextLayout::Unlimited).y;
    measured_ = edition_;
  }
  return {0, Along(axis, wanted_), 0};
}

std::string_view Text::LinkAt(Vec2 worldPoint) const { return Laid().LinkAt(Place().World().Inverse() * worldPoint); }

Color Text::GetColor() const { return Fill.value_or(Typefaces::Style(Style).Fill).WithAlpha(Tint.a); }

void Text::SetColor(Color color) {
  // A change of opacity alone leaves the style's colours as they are.
  if (color.WithAlpha(1) != GetColor().WithAlpha(1)) Fill = color.WithAlpha(1);
  Tint.a = color.a;
}

void Text::Draw(Brush& brush) {
  TextLayout& layout = Laid();
  TextPlace place{brush.ToPixels, brush.Clip, Tint.WithAlpha(Tint.a * brush.Alpha), brush.RestingScale};
  if (!Fill) {
    layout.Draw(*style_, place, brush.Items);
  } else {
    // A copy, because other texts may share the style. Its lower colour goes, so that `Fill` alone
    // colours the letters.
    TextStyle style = *style_;
    style.Fill = *Fill;
    style.LowerFill.reset();
    layout.Draw(style, place, brush.Items);
  }
}

}  // namespace quillon
