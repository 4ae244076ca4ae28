#include "engine/draw/text/TextLayout.h"

namespace quillon {

namespace {

constexpr float LargestPicture = 400;  // pixels; larger letters are stretched
constexpr float SmallestPicture = 1;
constexpr float SlowTextStep = 4;        // pixels a frame; in faster text nobody sees that it stands on whole pixels
constexpr float StillText = 1 / 1024.f;  // pixels; less is no movement
constexpr float WidestEdge = 0.5f;       // outlines and blurs, as a share of the size
constexpr float WholePixelSize = 40;     // pixels; smaller letters may stand between two pixels, so that gaps look even

std::int32_t In64ths(float pixels) { return std::int32_t(std::lround(pixels * 64)); }

std::uint32_t Packed(Color color) {
  auto part = [](float value, int shift) { return std::uint32_t(AsShare(value) * 255 + 0.5f) << shift; };
  return part(color.a, 24) | part(color.r, 16) | part(color.g, 8) | part(color.b, 0);
}

float ScaleOf(const Affine& place) { return std::sqrt(std::abs(place.Determinant())); }

bool IsSameScale(float a, float b) { return std::abs(a - b) <= 1e-4f * a; }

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
  Vec2 room = Vec2{1, 1} * character.Size;
  Rect box = place.ToScreen.BoundsOf(Rect::FromCorners(Vec2{left, low} - room, Vec2{right, high} + room));
  const PixelRect& clip = place.Clip;
  return box.Overlaps(Rect::FromCorners({float(clip.Left), float(clip.Top)}, {float(clip.Right), float(clip.Bottom)}));
}

}  // namespace

/// The letters' shadows, their outlines, or the letters themselves. Lengths are shares of the size.
struct TextLayout::Layer {
  Color Fill = White;
  std::optional<Color> LowerFill = {};
  float Outline = 0;
  float Blur = 0;
  Vec2 Offset = {};
  bool IsLetters = false;
};

bool TextLayout::Draw(const TextStyle& style, const TextPlace& place, std::vector<DrawItem>& items) {
  float scale = ScaleOf(place.ToScreen);
  bool isPlaced = scale > 0 && std::isfinite(scale + place.ToScreen.x + place.ToScreen.y);
  if (!isPlaced || place.Clip.IsEmpty() || place.Tint.a <= 0) return true;
  bool isSharp = Follow(place);

  if (style.ShadowColor.a > 0) {
    DrawLayer({.Fill = style.ShadowColor,
               .Outline = style.OutlineWidth,
               .Blur = style.ShadowBlur,
               .Offset = style.ShadowOffset},
              place, items);
  }
  if (style.OutlineWidth > 0 && style.OutlineColor.a > 0) {
    DrawLayer({.Fill = style.OutlineColor, .Outline = style.OutlineWidth}, place, items);
  }
  DrawLayer({.Fill = style.Fill, .LowerFill = style.LowerFill, .IsLetters = true}, place, items);
  return isSharp;
}

/// Sees by the last place how the text moves. Letters get new pictures only for a scale that stays, and leave the whole
/// pixels while they slide slowly. Answers whether neither is the case.
bool TextLayout::Follow(const TextPlace& place) {
  float scale = ScaleOf(place.ToScreen);
  bool keepsScale = lastPlace_ && IsSameScale(scale, ScaleOf(*lastPlace_));
  float step = lastPlace_ ? Vec2(place.ToScreen.x - lastPlace_->x, place.ToScreen.y - lastPlace_->y).Length() : 0;
  isSliding_ = keepsScale && step > StillText && step < SlowTextStep;
  lastPlace_ = place.ToScreen;

  if (keepsScale) {
    glyphScale_ = scale;
  } else if (place.RestingScale > 0) {
    glyphScale_ = place.RestingScale;
  } else if (glyphScale_ < scale / 1.5f) {
    glyphScale_ = scale;
  }
  return IsSameScale(scale, glyphScale_) && !isSliding_;
}

/// The picture that a letter needs, and the colour that is multiplied with it.
GlyphKey TextLayout::PictureOf(const TextCharacter& character, const Layer& layer, float size, Color& tint) {
  GlyphKey key{.File = character.Letter.File, .Glyph = character.Letter.Index, .Size = In64ths(size)};
  if (key.File->HasColors()) return key;
  key.Outline = In64ths(std::min(layer.Outline, WidestEdge) * size);
  key.Blur = In64ths(std::min(layer.Blur, WidestEdge) * size);
  key.Bold = character.Bold;
  if (layer.IsLetters && character.OwnColor) {
    tint = *character.OwnColor;
  } else if (layer.LowerFill) {
    key.Top = Packed(layer.Fill);
    key.Bottom = Packed(*layer.LowerFill);
  } else {
    tint = layer.Fill;
  }
  return key;
}

void TextLayout::DrawLayer(const Layer& layer, const TextPlace& place, std::vector<DrawItem>& items) const {
  GlyphCache& pictures = format_.Face->Pictures();
  bool rests = IsUprightAt(place.ToScreen, glyphScale_) && !isSliding_;

  for (int i = 0; i < std::min(shown_, Count()); i++) {
    const TextCharacter& character = characters_[std::size_t(i)];
    float size = std::min(character.Size * glyphScale_, LargestPicture);
    if (!character.Visible || size < SmallestPicture || !IsNear(character, place)) continue;
    bool hasColors = character.Letter.File->HasColors();
    if (hasColors && !layer.IsLetters) continue;

    Color tint = White;
    GlyphKey key = PictureOf(character, layer, size, tint);
    bool isCrisp = rests && size < LargestPicture && !character.IsMoved();
    Vec2 pen = place.ToScreen * character.Pen;
    float steps = size < WholePixelSize && !hasColors ? 4 : 1;
    pen = {std::round(pen.x * steps) / steps, std::round(pen.y)};
    if (isCrisp) key.Shift = In64ths(pen.x - std::floor(pen.x));

    const GlyphPicture& picture = pictures.Find(key);
    if (!picture.Pixels.Pixels) continue;
    DrawItem item{picture.Pixels, {}, tint * character.Tint * place.Tint, place.Clip};
    if (isCrisp) {
      item.Place = Affine::Move({std::floor(pen.x) + float(picture.Left) + std::round(layer.Offset.x * size),
                                 pen.y + float(picture.Top) - std::round(layer.Offset.y * size)});
    } else {
      item.Place = place.ToScreen * PlaceInLayout(character, picture, float(key.Size) / 64, layer.Offset);
    }
    items.push_back(item);
  }
}

}  // namespace quillon
