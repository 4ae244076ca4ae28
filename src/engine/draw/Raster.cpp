#include "engine/draw/Raster.h"

#include <cmath>
#include <cstring>

// Clang warns that wide vectors are handed over in other registers on newer processors; here all is inlined.
#pragma clang diagnostic ignored "-Wpsabi"

namespace quillon {
namespace {

// Four pixels, as bytes and widened for sums. Clang turns these into whatever the processor has.
using Bytes4 = std::uint8_t __attribute__((vector_size(16)));
using Words4 = std::uint16_t __attribute__((vector_size(32)));
// Two pixels.
using Bytes2 = std::uint8_t __attribute__((vector_size(8)));
using Words2 = std::uint16_t __attribute__((vector_size(16)));

constexpr int PiecePixels = 256;  // how much of a row is made ready at a time

#define ALWAYS_INLINE inline __attribute__((always_inline))

/// Colour factors of a tint, 0 to 255 in the order of a pixel's bytes, multiplied with its opacity.
struct Ink {
  std::uint16_t Parts[4];
  bool IsWhite() const { return Parts[0] == 255 && Parts[1] == 255 && Parts[2] == 255 && Parts[3] == 255; }
};

std::uint16_t ToByte(float share) { return std::uint16_t(std::clamp(share, 0.f, 1.f) * 255.f + 0.5f); }

Ink InkOf(const Color& tint) {
  float a = std::clamp(tint.a, 0.f, 1.f);
  auto part = [a](float share) { return ToByte(std::clamp(share, 0.f, 1.f) * a); };
  return {{part(tint.b), part(tint.g), part(tint.r), ToByte(a)}};
}

// ---- Mixing rows of ready pixels into the target ----

/// Divides products of two bytes by 255, rounded exactly: white over white stays white.
template <class Words>
ALWAYS_INLINE Words Over255(Words product) {
  product += 128;
  return (product + (product >> 8)) >> 8;
}

template <bool tinted, Blend mode>
ALWAYS_INLINE void MixFour(std::uint32_t* to, const std::uint32_t* from, Words4 ink) {
  std::uint64_t pairs[2];
  std::memcpy(pairs, from, 16);
  constexpr std::uint64_t Opacities = 0xFF000000FF000000;
  if (((pairs[0] | pairs[1]) & Opacities) == 0 && mode == Blend::Over) return;
  if (!tinted && mode == Blend::Over && (pairs[0] & pairs[1] & Opacities) == Opacities) {
    std::memcpy(to, from, 16);
    return;
  }
  Bytes4 source, below;
  std::memcpy(&source, from, 16);
  std::memcpy(&below, to, 16);
  if constexpr (tinted) {
    source = __builtin_convertvector(Over255(__builtin_convertvector(source, Words4) * ink), Bytes4);
  }
  if constexpr (mode == Blend::Over) {
    Words4 wide = __builtin_convertvector(source, Words4);
    Words4 opacity = __builtin_shufflevector(wide, wide, 3, 3, 3, 3, 7, 7, 7, 7, 11, 11, 11, 11, 15, 15, 15, 15);
    below = __builtin_convertvector(Over255(__builtin_convertvector(below, Words4) * (255 - opacity)), Bytes4);
  }
  below = __builtin_elementwise_add_sat(below, source);
  std::memcpy(to, &below, 16);
}

template <bool tinted, Blend mode>
void MixRow(std::uint32_t* to, const std::uint32_t* from, int count, const Ink& tint) {
  const std::uint16_t* p = tint.Parts;
  Words4 ink = {p[0], p[1], p[2], p[3], p[0], p[1], p[2], p[3], p[0], p[1], p[2], p[3], p[0], p[1], p[2], p[3]};
  for (; count >= 4; count -= 4, to += 4, from += 4) MixFour<tinted, mode>(to, from, ink);
  if (count <= 0) return;
  std::uint32_t source[4] = {}, below[4] = {};
  std::copy_n(from, count, source);
  std::copy_n(to, count, below);
  MixFour<tinted, mode>(below, source, ink);
  std::copy_n(below, count, to);
}

using RowMixer = void (*)(std::uint32_t* to, const std::uint32_t* from, int count, const Ink& tint);

RowMixer MixerFor(const Ink& ink, Blend mode) {
  if (mode == Blend::Add) return ink.IsWhite() ? MixRow<false, Blend::Add> : MixRow<true, Blend::Add>;
  return ink.IsWhite() ? MixRow<false, Blend::Over> : MixRow<true, Blend::Over>;
}

// ---- Sampling pictures that are turned or stretched ----

/// A straight run through a picture, one step a screen pixel, in 2^-32 of a picture's pixel: sums are exact, so it
/// doesn't matter where a run begins.
struct Run {
  std::int64_t u, v, stepU, stepV;
};

constexpr double Fine = 4294967296.0;

/// The mean of the four pixels around a place, weighted by nearness.
ALWAYS_INLINE std::uint32_t Between(const std::uint32_t* upper, const std::uint32_t* lower, int left, int right,
                                    std::uint16_t shareX, std::uint16_t shareY) {
  std::uint32_t pairs[4] = {upper[left], upper[right], lower[left], lower[right]};
  Bytes2 above, below;
  std::memcpy(&above, pairs, 8);
  std::memcpy(&below, pairs + 2, 8);
  std::uint16_t restX = std::uint16_t(256 - shareX), restY = std::uint16_t(256 - shareY);
  Words2 column = (__builtin_convertvector(above, Words2) * restY + __builtin_convertvector(below, Words2) * shareY +
                   std::uint16_t(128)) >>
                  8;
  column *= Words2{restX, restX, restX, restX, shareX, shareX, shareX, shareX};
  column += __builtin_shufflevector(column, column, 4, 5, 6, 7, 0, 1, 2, 3);
  Bytes2 mean = __builtin_convertvector((column + std::uint16_t(128)) >> 8, Bytes2);
  std::uint32_t pixel;
  std::memcpy(&pixel, &mean, 4);
  return pixel;
}

enum class Edges { Far, Near };

template <Edges edges>
void Sample(std::uint32_t* to, int count, const PixelView& picture, Run run) {
  for (int i = 0; i < count; ++i, run.u += run.stepU, run.v += run.stepV) {
    int left = int(run.u >> 32), top = int(run.v >> 32), right = left + 1, bottom = top + 1;
    if constexpr (edges == Edges::Near) {
      left = std::clamp(left, 0, picture.Width - 1);
      right = std::clamp(right, 0, picture.Width - 1);
      top = std::clamp(top, 0, picture.Height - 1);
      bottom = std::clamp(bottom, 0, picture.Height - 1);
    }
    const std::uint32_t* upper = picture.Pixels + std::ptrdiff_t(top) * picture.Stride;
    const std::uint32_t* lower = picture.Pixels + std::ptrdiff_t(bottom) * picture.Stride;
    to[i] = Between(upper, lower, left, right, std::uint16_t(run.u >> 24 & 255), std::uint16_t(run.v >> 24 & 255));
  }
}

/// The part of a span of screen pixels for which `start + x * step` lies between two values.
struct Span {
  int From, To;

  Span Where(double start, double step, double low, double high) const {
    if (low > high || (step == 0 && (start < low || start > high))) return {From, From};
    if (step == 0) return *this;
    double first = (low - start) / step, last = (high - start) / step;
    if (first > last) std::swap(first, last);
    int from = int(std::ceil(std::clamp(first, double(From), double(To))));
    int to = int(std::floor(std::clamp(last, From - 1.0, To - 1.0))) + 1;
    return {from, std::max(from, to)};
  }
};

/// Draws a picture in any place: the way from a screen pixel's middle back into the picture tells its colour, the
/// distance from the picture's edges how much of the pixel it covers.
class TurnedPicture {
 public:
  TurnedPicture(const PixelView& picture, const Affine& place) : picture_(picture) {
    double determinant = double(place.a) * place.d - double(place.b) * place.c;
    ux_ = place.d / determinant, uy_ = -place.c / determinant;
    vx_ = -place.b / determinant, vy_ = place.a / determinant;
    u_ = -(ux_ * place.x + uy_ * place.y) + (ux_ + uy_) / 2;
    v_ = -(vx_ * place.x + vy_ * place.y) + (vx_ + vy_) / 2;
    reachU_ = std::hypot(ux_, uy_);
    reachV_ = std::hypot(vx_, vy_);
    // What is squeezed to less than a hair can't be seen, and its steps would leave the range of the sums.
    visible_ = std::isfinite(u_) && std::isfinite(v_) && reachU_ < 16384 && reachV_ < 16384 && std::abs(u_) < 1e9 &&
               std::abs(v_) < 1e9;
  }

  bool IsVisible() const { return visible_; }

  /// Makes the row's pixels from span.From on ready; gives back which of the span are touched.
  Span Fill(std::uint32_t* to, int y, Span span) const {
    double u = u_ + uy_ * y, v = v_ + vy_ * y, width = picture_.Width, height = picture_.Height;
    Span touched = span.Where(u, ux_, -reachU_, width + reachU_).Where(v, vx_, -reachV_, height + reachV_);
    Span full =
        touched.Where(u, ux_, reachU_ / 2, width - reachU_ / 2).Where(v, vx_, reachV_ / 2, height - reachV_ / 2);
    Span inner = full.Where(u, ux_, 0.501, width - 0.501).Where(v, vx_, 0.501, height - 0.501);
    auto sample = [&](int from, int until, auto sampler) {
      if (until > from) sampler(to + (from - span.From), until - from, picture_, RunFrom(from, y));
    };
    sample(touched.From, inner.From, Sample<Edges::Near>);
    sample(inner.From, inner.To, Sample<Edges::Far>);
    sample(inner.To, touched.To, Sample<Edges::Near>);
    for (int x = touched.From; x < full.From; ++x) Thin(to[x - span.From], u + ux_ * x, v + vx_ * x);
    for (int x = full.To; x < touched.To; ++x) Thin(to[x - span.From], u + ux_ * x, v + vx_ * x);
    return touched;
  }

 private:
  Run RunFrom(int x, int y) const {
    auto fine = [](double value) { return std::int64_t(value * Fine); };
    Run run{fine(u_ - 0.5), fine(v_ - 0.5), fine(ux_), fine(vx_)};
    run.u += run.stepU * x + fine(uy_) * y;
    run.v += run.stepV * x + fine(vy_) * y;
    return run;
  }

  /// How much of a screen pixel's width lies between a picture's edges.
  static double Covered(double at, double size, double reach) {
    return std::max(0.0, std::min(at / reach, 0.5) + std::min((size - at) / reach, 0.5));
  }

  void Thin(std::uint32_t& pixel, double u, double v) const {
    double covered = Covered(u, picture_.Width, reachU_) * Covered(v, picture_.Height, reachV_);
    std::uint32_t share = std::uint32_t(covered * 256 + 0.5);
    std::uint32_t even = ((pixel & 0xFF00FF) * share + 0x800080) >> 8 & 0xFF00FF;
    std::uint32_t odd = ((pixel >> 8 & 0xFF00FF) * share + 0x800080) & 0xFF00FF00;
    pixel = even | odd;
  }

  PixelView picture_;
  double u_, v_;              // where the middle of the screen's first pixel lies in the picture
  double ux_, uy_, vx_, vy_;  // how far a step over the screen leads
  double reachU_, reachV_;    // how much of the picture a screen pixel spans
  bool visible_;
};

// ---- The kinds of places ----

bool IsUpright(const Affine& place) { return place.b == 0 && place.c == 0; }

bool IsPlainColor(const DrawItem& item) {
  return item.Picture.Width == 1 && item.Picture.Height == 1 && IsUpright(item.Place);
}

int Nearest(float value) { return int(std::floor(std::clamp(value, -30000.f, 30000.f) + 0.5f)); }

/// The whole pixels of an upright picture whose edges are taken to the nearest ones.
PixelRect WholePixels(const PixelView& picture, const Affine& place) {
  float right = place.x + place.a * float(picture.Width), bottom = place.y + place.d * float(picture.Height);
  return {Nearest(std::min(place.x, right)), Nearest(std::min(place.y, bottom)), Nearest(std::max(place.x, right)),
          Nearest(std::max(place.y, bottom))};
}

bool IsNear(float value, float other) { return std::abs(value - other) < 1 / 64.f; }

}  // namespace

bool IsPixelForPixel(const DrawItem& item) {
  const Affine& place = item.Place;
  float width = float(item.Picture.Width), height = float(item.Picture.Height);
  return IsNear(place.a * width, width) && IsNear(place.d * height, height) && IsNear(place.b * width, 0) &&
         IsNear(place.c * height, 0) && IsNear(place.x, std::round(place.x)) && IsNear(place.y, std::round(place.y));
}

PixelRect BoundsOf(const DrawItem& item) {
  if (item.Picture.Width <= 0 || item.Picture.Height <= 0) return {};
  if (IsPlainColor(item) || IsPixelForPixel(item)) {
    return WholePixels(item.Picture, item.Place).Intersection(item.Clip);
  }
  Rect box = item.Place.BoundsOf({0, 0, float(item.Picture.Width), float(item.Picture.Height)});
  if (!std::isfinite(box.x + box.y + box.width + box.height)) return {};
  // A smooth edge reaches up to a pixel further.
  return PixelRect{Nearest(box.x - 1), Nearest(box.y - 1), Nearest(box.x + box.width + 1),
                   Nearest(box.y + box.height + 1)}
      .Intersection(item.Clip);
}

bool Hides(const DrawItem& item, PixelRect area) {
  if (item.Mode != Blend::Over || ToByte(item.Tint.a) != 255 || !BoundsOf(item).Contains(area)) return false;
  if (IsPlainColor(item)) return *item.Picture.Pixels >> 24 == 255;
  if (!IsPixelForPixel(item)) return false;
  PixelRect at = WholePixels(item.Picture, item.Place);
  for (int y = area.Top - at.Top; y < area.Bottom - at.Top; ++y) {
    const std::uint32_t* row = item.Picture.Pixels + std::ptrdiff_t(y) * item.Picture.Stride;
    std::uint32_t opacities = 0xFF000000;
    for (int x = area.Left - at.Left; x < area.Right - at.Left; ++x) opacities &= row[x];
    if (opacities != 0xFF000000) return false;
  }
  return true;
}

void Draw(const DrawItem& item, const PixelTarget& target, PixelRect area) {
  area = area.Intersection(BoundsOf(item));
  if (area.IsEmpty()) return;
  const PixelView& picture = item.Picture;
  Ink ink = InkOf(item.Tint);
  RowMixer mix = MixerFor(ink, item.Mode);

  if (IsPlainColor(item)) {
    std::uint32_t color = 0;
    MixRow<true, Blend::Add>(&color, picture.Pixels, 1, ink);
    std::uint32_t row[PiecePixels];
    std::fill_n(row, std::min(area.Width(), PiecePixels), color);
    mix = item.Mode == Blend::Add ? MixRow<false, Blend::Add> : MixRow<false, Blend::Over>;
    for (int y = area.Top; y < area.Bottom; ++y) {
      for (int x = area.Left; x < area.Right; x += PiecePixels) {
        mix(target.Row(y) + x, row, std::min(PiecePixels, area.Right - x), ink);
      }
    }
    return;
  }

  if (IsPixelForPixel(item)) {
    PixelRect at = WholePixels(picture, item.Place);
    const std::uint32_t* from =
        picture.Pixels + std::ptrdiff_t(area.Top - at.Top) * picture.Stride + area.Left - at.Left;
    for (int y = area.Top; y < area.Bottom; ++y, from += picture.Stride) {
      mix(target.Row(y) + area.Left, from, area.Width(), ink);
    }
    return;
  }

  TurnedPicture turned(picture, item.Place);
  if (!turned.IsVisible()) return;
  std::uint32_t row[PiecePixels];
  for (int y = area.Top; y < area.Bottom; ++y) {
    for (int x = area.Left; x < area.Right; x += PiecePixels) {
      Span touched = turned.Fill(row, y, {x, std::min(x + PiecePixels, area.Right)});
      mix(target.Row(y) + touched.From, row + (touched.From - x), touched.To - touched.From, ink);
    }
  }
}

}  // namespace quillon
