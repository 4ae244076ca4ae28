/*
 * Compares the fast drawing of pictures with a slow reference that works out one pixel at a time
 * from the item's place, tint and blend mode. Colours are 32-bit pixels already multiplied by
 * their opacity, and the helpers for packing, unpacking and comparing share that layout. Further
 * tests need no reference: they use results known beforehand, such as white staying white, pieces
 * equalling the whole, and odd places doing no harm.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Math.h"
#include "engine/draw/pixels/Raster.h"

namespace quillon {
namespace {

// Packs opacity into the top byte, then red, green and blue, each multiplied by the opacity and
// rounded. Pixel(0.2, 0.9, 0.6, 0.8) gives 0xCC29B87A: red is 0.2 * 0.8 * 255 = 40.8, so 41 or
// 0x29.
std::uint32_t Pixel(double red, double green, double blue, double opacity) {
  auto part = [](double value) { return std::uint32_t(value * 255 + 0.5); };
  return part(opacity) << 24 | part(red * opacity) << 16 | part(green * opacity) << 8 | part(blue * opacity);
}

// Index 0 is blue and 3 is opacity, counted from the lowest byte; colours come back still
// multiplied by their opacity.
double Part(std::uint32_t pixel, int index) { return (pixel >> (index * 8) & 255) / 255.0; }

/// A picture with soft and hard edges, clear and half-clear places.
Bitmap Blob(int width, int height, bool opaque = false) {
  Bitmap picture(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // Full opacity reaches a fifth of the width from the middle and falls evenly from there, to
      // nothing at 0.7 of the width.
      double opacity = opaque ? 1 : std::clamp(1.4 - std::hypot(x - width / 2.0, y - height / 2.0) / width * 2, 0., 1.);
      picture.Row(y)[x] = Pixel(0.5 + 0.5 * std::sin(x * 0.3), 0.5 + 0.5 * std::cos(y * 0.2), 0.4, opacity);
    }
  }
  return picture;
}

/// A pixel after an item was drawn over it, worked out slowly: the picture's nearest four pixels, weighted, as far as
/// many points of the pixel lie between the picture's edges.
std::uint32_t SlowPixel(const DrawItem& item, std::uint32_t below, int x, int y) {
  constexpr int Points = 16;
  // Points go from the screen back into the picture, so the place must have an inverse.
  Affine back = item.Place.Inverse();
  const PixelView& picture = item.Picture;
  float covered = 0;
  for (int i = 0; i < Points * Points; ++i) {
    Vec2 at =
        back * Vec2{float(x) + (float(i % Points) + 0.5f) / Points, float(y) + (float(i / Points) + 0.5f) / Points};
    if (at.x >= 0 && at.y >= 0 && at.x < float(picture.Width) && at.y < float(picture.Height)) ++covered;
  }
  covered /= Points * Points;

  // Pixel values belong to the middles of pixels, hence the half taken off: at 2.25 the pixel 2
  // weighs 0.75 and its neighbour 3 weighs 0.25.
  Vec2 middle = back * Vec2{float(x) + 0.5f, float(y) + 0.5f} - Vec2{0.5f, 0.5f};
  float left = std::floor(middle.x), top = std::floor(middle.y);
  double color[4] = {};
  for (int corner = 0; corner < 4; ++corner) {
    int u = int(left) + corner % 2, v = int(top) + corner / 2;
    float weight = (1 - std::abs(middle.x - float(u))) * (1 - std::abs(middle.y - float(v))) * covered;
    // Clamping has to follow the weights. Neighbours beyond the border then repeat the edge pixel
    // with the weight of their true place, and the four weights still add up to the coverage.
    u = std::clamp(u, 0, picture.Width - 1), v = std::clamp(v, 0, picture.Height - 1);
    for (int part = 0; part < 4; ++part) color[part] += weight * Part(picture.Pixels[v * picture.Stride + u], part);
  }

  // Ordered from blue to opacity, as Part() counts, and multiplied by the tint's opacity, because
  // the picture's colours are multiplied by theirs.
  const float tint[] = {item.Tint.b * item.Tint.a, item.Tint.g * item.Tint.a, item.Tint.r * item.Tint.a, item.Tint.a};
  double opacity = color[3] * tint[3];
  std::uint32_t result = 0;
  for (int part = 0; part < 4; ++part) {
    // Over dims what lies below by the item's opacity, while Add leaves it whole, so the sum may
    // pass 1 and is cut there.
    double value = color[part] * tint[part] + Part(below, part) * (item.Mode == Blend::Over ? 1 - opacity : 1);
    result |= std::uint32_t(std::min(value, 1.0) * 255 + 0.5) << (part * 8);
  }
  return result;
}

// The largest gap in any of the four bytes, so an error in one colour is not averaged away by the
// others.
int Difference(std::uint32_t a, std::uint32_t b) {
  int most = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    most = std::max(most, std::abs(int(a >> shift & 255) - int(b >> shift & 255)));
  }
  return most;
}

// Stretches first, then turns, then moves, so the stretch follows the picture's own axes and `to`
// is where its origin lands.
Affine Turned(float degrees, Vec2 stretch, Vec2 to) {
  float angle = degrees * 3.14159265f / 180;
  return Affine{std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), to.x, to.y} *
         Affine::Stretch(stretch);
}

struct Placing {
  const char* Name;
  Affine Place;
  int Tolerance;  ///< of 255: the slow way knows edges to a sixteenth, the fast one is not exact at turned corners
};

const Placing Placings[] = {
    {"whole pixels", Affine::Move({7, 5}), 1},
    {"half over the edge", Affine::Move({-11, 40}), 1},
    {"between pixels", Affine::Move({7.25f, 5.6f}), 8},
    {"stretched", Affine::Move({3.3f, 4}) * Affine::Stretch({1.7f, 1.3f}), 8},
    {"shrunk", Affine::Move({9, 9.5f}) * Affine::Stretch({0.7f, 0.8f}), 8},
    {"mirrored", Affine::Move({50.5f, 6}) * Affine::Stretch({-1, 1}), 8},
    {"turned", Turned(30, {1, 1}, {30, 3}), 20},
    {"turned and stretched", Turned(-75, {1.4f, 0.8f}, {10, 50}), 20},
};

TEST(RasterTest, MatchesTheSlowWay) {
  Bitmap blob = Blob(33, 26), solid = Blob(29, 31, true), ground = Blob(64, 64, true), dot(1, 1);
  dot.Row(0)[0] = Pixel(0.2, 0.9, 0.6, 0.8);
  const PixelView pictures[] = {blob.View(), solid.View(), dot.View()};
  const Color tints[] = {White, {1, 1, 1, 0.5f}, {0.9f, 0.4f, 0.1f, 1}};
  for (const PixelView& picture : pictures) {
    for (const Placing& placing : Placings) {
      for (const Color& tint : tints) {
        for (Blend mode : {Blend::Over, Blend::Add}) {
          DrawItem item{picture, placing.Place, tint, {2, 3, 60, 61}, mode};
          // Upright plain colours end on whole pixels; turned ones are drawn as all others.
          if (picture.Width == 1) {
            // No skew in `b` means upright. Such a dot snaps to whole pixels, where the slow way
            // would find partly covered ones, so the two cannot be compared.
            if (placing.Place.b == 0) continue;
            // One pixel would hardly show its turned edges, so it is spread to 24 by 17.
            item.Place = placing.Place * Affine::Stretch({24, 17});
          }
          Bitmap screen = ground;
          Draw(item, TargetOf(screen), {0, 0, 64, 64});
          int worst = 0;
          for (int y = 0; y < 64; ++y) {
            for (int x = 0; x < 64; ++x) {
              bool inside = x >= 2 && x < 60 && y >= 3 && y < 61;
              std::uint32_t below = ground.Row(y)[x];
              // Beyond the item's clip, 2 to 60 across and 3 to 61 down, the ground has to stay as
              // it was.
              std::uint32_t expected = inside ? SlowPixel(item, below, x, y) : below;
              worst = std::max(worst, Difference(screen.Row(y)[x], expected));
            }
          }
          EXPECT_LE(worst, placing.Tolerance) << placing.Name << ", picture " << picture.Width << " wide, tint alpha "
                                              << tint.a << ", mode " << int(mode);
        }
      }
    }
  }
}

TEST(RasterTest, PlainColorsTouchWithoutSeam) {
  Bitmap dot(1, 1), screen(40, 4);
  dot.Row(0)[0] = 0xFFFFFFFF;
  PixelView white = dot.View();
  for (int i = 0; i < 10; ++i) {
    // Each piece's right edge is worked out just as the next one's left edge, so both round to the
    // same pixel.
    float left = 1.3f + float(i) * 3.37f, right = 1.3f + float(i + 1) * 3.37f;
    Draw({white, {right - left, 0, 0, 2.6f, left, 0.7f}, {1, 1, 1, 0.5f}}, TargetOf(screen), {0, 0, 40, 4});
  }
  for (int x = 0; x < 40; ++x) {
    // The row of pieces runs from 1.3 to 35, thus pixels 1 to 34. Half white gives 0x80; drawn
    // twice it would come to about three quarters, and a gap would stay 0.
    EXPECT_EQ(screen.Row(1)[x], x >= 1 && x < 35 ? 0x80808080 : 0) << x;  // none doubly, none left out
    EXPECT_EQ(screen.Row(0)[x], 0u);
  }
}

TEST(RasterTest, WhiteOverWhiteStaysWhite) {
  Bitmap shade(256, 1), screen(256, 300);
  // White at each of the 256 opacities. Over white the parts s and 255 - s must add up to exactly
  // 255; a rounding loss would show as 254, and a sum too large could spill into the next byte.
  for (std::uint32_t i = 0; i < 256; ++i) shade.Row(0)[i] = i * 0x01010101;
  for (int y = 0; y < 300; ++y) std::fill_n(screen.Row(y), 256, 0xFFFFFFFF);
  PixelView white = shade.View();
  for (float alpha : {1.f, 0.7f, 0.3f}) {
    // The four draws are stretched, turned, on whole pixels and between pixels, so that differing
    // ways of drawing are all held to the same exactness.
    Draw({white, Affine::Stretch({1, 50}), {1, 1, 1, alpha}}, TargetOf(screen), {0, 0, 256, 300});
    Draw({white, Turned(33, {1.1f, 90}, {60, 60}), {1, 1, 1, alpha}}, TargetOf(screen), {0, 0, 256, 300});
    Draw({white, Affine::Move({0, 200}), {1, 1, 1, alpha}}, TargetOf(screen), {0, 0, 256, 300});
    Draw({white, Affine::Move({0.4f, 210.7f}), {1, 1, 1, alpha}}, TargetOf(screen), {0, 0, 256, 300});
  }
  for (int y = 0; y < 300; ++y) {
    for (int x = 0; x < 256; ++x) ASSERT_EQ(screen.Row(y)[x], 0xFFFFFFFF) << x << ' ' << y;
  }
}

TEST(RasterTest, PiecesMakeTheWhole) {
  Bitmap blob = Blob(33, 26);
  PixelView picture = blob.View();
  for (const Placing& placing : Placings) {
    DrawItem item{picture, Affine::Stretch({5, 4}) * placing.Place, {1, 0.8f, 1, 0.9f}};
    Bitmap whole(300, 200), pieces(300, 200);
    Draw(item, TargetOf(whole), {0, 0, 300, 200});
    for (int y = 0; y < 200; y += 23) {
      for (int x = 0; x < 300; x += 17) {
        // The pieces must not overlap, as blending twice would show; those at the right and lower
        // end are cut to fit. Equality is exact, so a pixel's value may not depend on where the
        // drawn region begins.
        Draw(item, TargetOf(pieces), {x, y, std::min(x + 17, 300), std::min(y + 23, 200)});
      }
    }
    for (int y = 0; y < 200; ++y) {
      ASSERT_TRUE(std::equal(whole.Row(y), whole.Row(y) + 300, pieces.Row(y))) << placing.Name << ", row " << y;
    }
  }
}

TEST(RasterTest, SurvivesImpossiblePlaces) {
  Bitmap blob = Blob(33, 26), screen(64, 64);
  PixelView picture = blob.View();
  const float huge = 3e38f, none = std::nanf("");
  // Not-a-number, values too large for an integer, places without area or inverse, and tiny scales
  // whose inverse is huge. Nothing is compared: the test passes if drawing comes back.
  const Affine places[] = {{none, 0, 0, 1, 0, 0}, {1, 0, 0, 1, none, 5},     {huge, 0, 0, huge, 0, 0},
                           {0, 0, 0, 0, 20, 20},  {1, 0, 0, 0, 0, 20},       {1e-9f, 0, 0, 1e-9f, 20, 20},
                           {1, 1, 1, 1, 3, 3},    {1, 0, 0, 1, huge, -huge}, {1e6f, 0, 0, 1e6f, -1e6f, -1e6f},
                           {1, 0, 1e6f, 1, 0, 0}, {1, 0, 0, 1, -1e7f, -1e7f}};
  for (const Affine& place : places) Draw({picture, place}, TargetOf(screen), {0, 0, 64, 64});
  Draw({{}, {}}, TargetOf(screen), {0, 0, 64, 64});
  Draw({picture, {}, {none, huge, -huge, none}}, TargetOf(screen), {0, 0, 64, 64});
}

}  // namespace
}  // namespace quillon
