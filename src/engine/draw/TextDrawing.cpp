/*
 * Draws laid-out text as one item for each visible letter and layer: shadow, then outline, then
 * the letters on top. ChooseGlyphScale first settles the scale that glyph pictures are made for,
 * and DrawLayer then takes them from the face's cache. Upright text at that scale is put on the
 * pixel grid; other text is turned or stretched from its pictures. The scale is remembered, so
 * what counts as resting depends on the call before.
 */
#include "engine/draw/TextLayout.h"

namespace quillon {

namespace {

constexpr float LargestPicture = 400;  // pixels; larger letters are stretched
constexpr float SmallestPicture = 1;
constexpr float WidestEdge = 0.5f;    // outlines and blurs, as a share of the size
constexpr float WholePixelSize = 40;  // pixels; smaller letters may stand between two pixels, so that gaps look even

// In 64ths of a pixel, so that sizes in a key are whole numbers: 10.5 becomes 672.
std::int32_t Fixed(float pixels) { return std::int32_t(std::lround(pixels * 64)); }

// Eight bits each for alpha, red, green and blue, from the top down; 0.5 becomes 128.
std::uint32_t Packed(Color color) {
  auto part = [](float value, int shift) { return std::uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f) << shift; };
  return part(color.a, 24) | part(color.r, 16) | part(color.g, 8) | part(color.b, 0);
}

// Layouts count y upwards and the screen downwards, so the vertical factor must be -scale.
bool IsUprightAt(const Affine& place, float scale) {
  float tolerance = 1e-4f * scale;
  return std::abs(place.b) < tolerance && std::abs(place.c) < tolerance && std::abs(place.a - scale) < tolerance &&
         std::abs(place.d + scale) < tolerance;
}

/// From a picture's pixels to the layout's units, for letters that are turned, stretched or on their way.
Affine PlaceInLayout(const TextCharacter& character, const GlyphPicture& picture, float pictureSize, Vec2 offset) {
  float unit = character.Size / pictureSize;
  Vec2 corner = character.Pen + offset * character.Size + Vec2{float(picture.Left), -float(picture.Top)} * unit;
  return character.Move() * Affine{unit, 0, 0, -unit, corner.x, corner.y};
}

/// Whether a letter may show in the clip, so that none is drawn in vain. Its outline and shadow stay close to it.
bool IsNear(const TextCharacter& character, const TextPlace& place) {
  auto [left, right] =
      std::minmax({character.Corners[0].x, character.Corners[1].x, character.Corners[2].x, character.Corners[3].x});
  auto [low, high] =
      std::minmax({character.Corners[0].y, character.Corners[1].y, character.Corners[2].y, character.Corners[3].y});
  // One letter size of room on each side; an outline and a blur take up at most half of one each.
  Vec2 room = Vec2{1, 1} * character.Size;
  Rect box = place.ToScreen.BoundsOf(Rect::FromCorners(Vec2{left, low} - room, Vec2{right, high} + room));
  const PixelRect& clip = place.Clip;
  return box.Overlaps(Rect::FromCorners({float(clip.Left), float(clip.Top)}, {float(clip.Right), float(clip.Bottom)}));
}

}  // namespace

/// The letters' shadows, their outlines, or the letters themselves. Lengths are shares of the size.
struct TextLayout::Layer {
  Color Top, Bottom;
  float Outline = 0;
  float Blur = 0;
  Vec2 Offset = {};
  bool IsLetters = false;
};

bool TextLayout::Draw(const TextStyle& style, const TextPlace& place, std::vector<DrawItem>& items) {
  float scale = std::sqrt(std::abs(place.ToScreen.Determinant()));
  // `!(scale > 0)` catches NaN too. With nothing to show, the answer is true, as no sharper
  // pictures are needed.
  if (!(scale > 0) || !std::isfinite(scale + place.ToScreen.x + place.ToScreen.y) || place.Clip.IsEmpty() ||
      place.Tint.a <= 0)
    return true;
  bool isSharp = ChooseGlyphScale(scale, place.RestingScale);

  if (style.ShadowColor.a > 0) {
    DrawLayer({style.ShadowColor, style.ShadowColor, style.OutlineWidth, style.ShadowBlur, style.ShadowOffset}, place,
              items);
  }
  if (style.OutlineWidth > 0 && style.OutlineColor.a > 0) {
    DrawLayer({.Top = style.OutlineColor, .Bottom = style.OutlineColor, .Outline = style.OutlineWidth}, place, items);
  }
  DrawLayer({.Top = style.Top, .Bottom = style.Bottom, .IsLetters = true}, place, items);
  return isSharp;
}

/// Letters get new pictures only for a scale that rests. Answers whether they have the right ones.
bool TextLayout::ChooseGlyphScale(float scale, float restingScale) {
  bool rests = std::abs(scale - lastScale_) <= 1e-4f * scale;
  lastScale_ = scale;
  if (rests) {
    glyphScale_ = scale;
  } else if (restingScale > 0) {
    glyphScale_ = restingScale;
  } else if (glyphScale_ < scale / 1.5f) {
    // On the way, pictures are kept until they would be stretched by more than 1.5: those made for
    // 1 still serve at 1.4, but not at 1.6. When letters shrink, the larger ones stay.
    glyphScale_ = scale;
  }
  return std::abs(scale - glyphScale_) <= 1e-4f * scale;
}

void TextLayout::DrawLayer(const Layer& layer, const TextPlace& place, std::vector<DrawItem>& items) const {
  GlyphCache& pictures = format_.Face->Pictures();
  bool isUpright = IsUprightAt(place.ToScreen, glyphScale_);

  for (int i = 0; i < std::min(shown_, Count()); i++) {
    const TextCharacter& character = characters_[std::size_t(i)];
    float size = std::min(character.Size * glyphScale_, LargestPicture);
    if (!character.Visible || size < SmallestPicture || !IsNear(character, place)) continue;

    DrawItem item;
    item.Tint = character.Tint * place.Tint;
    item.Clip = place.Clip;
    GlyphKey key{.File = character.Letter.File, .Glyph = character.Letter.Index, .Size = Fixed(size)};
    bool hasColors = key.File->HasColors();
    if (hasColors) {
      // Letters with colours of their own appear in the letters' layer only, without outline, blur
      // or the style's colours.
      if (!layer.IsLetters) continue;
    } else {
      key.Outline = Fixed(std::min(layer.Outline, WidestEdge) * size);
      key.Blur = Fixed(std::min(layer.Blur, WidestEdge) * size);
      key.Bold = character.Bold;
      if (layer.IsLetters && character.OwnColor) {
        item.Tint = item.Tint * *character.OwnColor;
      } else if (layer.Top == layer.Bottom) {
        // A single colour goes into the tint, so the key stays the same for all colours; only a
        // change from top to bottom is part of it.
        item.Tint = item.Tint * layer.Top;
      } else {
        key.Top = Packed(layer.Top);
        key.Bottom = Packed(layer.Bottom);
      }
    }

    bool isCrisp = isUpright && size < LargestPicture && !character.IsMoved();
    Vec2 pen = place.ToScreen * character.Pen;
    // Small letters stand on quarters of a pixel: a pen at 10.3 goes to 10.25, which gives pixel
    // 10 and a Shift of 16.
    float steps = size < WholePixelSize && !hasColors ? 4 : 1;
    pen = {std::round(pen.x * steps) / steps, std::round(pen.y)};
    if (isCrisp) key.Shift = Fixed(pen.x - std::floor(pen.x));

    const GlyphPicture& picture = pictures.Find(key);
    if (!picture.Pixels.Pixels) continue;
    item.Picture = picture.Pixels;
    if (isCrisp) {
      // Whole pixels only, as the fraction is in the picture already through Shift. The offset
      // counts y upwards, so it is subtracted.
      item.Place = Affine::Move({std::floor(pen.x) + float(picture.Left) + std::round(layer.Offset.x * size),
                                 pen.y + float(picture.Top) - std::round(layer.Offset.y * size)});
    } else {
      // The key's size, rounded to 64ths, is the one the picture was asked for, so the stretching
      // starts from that.
      item.Place = place.ToScreen * PlaceInLayout(character, picture, float(key.Size) / 64, layer.Offset);
    }
    items.push_back(item);
  }
}

}  // namespace quillon
