#include "engine/draw/pixels/Raster.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstring>

#include "engine/draw/WideVectors.h"

namespace quillon {
namespace {

// Four pixels, as bytes and widened for sums. Clang turns these into whatever the processor has.
using Pixels4 = std::uint32_t __attribute__((vector_size(16)));
using Bytes4 = std::uint8_t __attribute__((vector_size(16)));
using Words4 = std::uint16_t __attribute__((vector_size(32)));
// Two pixels.
using Bytes2 = std::uint8_t __attribute__((vector_size(8)));
using Words2 = std::uint16_t __attribute__((vector_size(16)));

constexpr int PiecePixels = 256;  // how much of a row is made ready at a time

/// Colour factors of a tint, 0 to 255 in the order of a pixel's bytes, multiplied with its opacity.
struct Ink {
  std::uint16_t Parts[4];
  bool IsWhite() const { return Parts[0] == 255 && Parts[1] == 255 && Parts[2] == 255 && Parts[3] == 255; }
};

Ink InkOf(const Color& tint) {
  float opacity = AsShare(tint.a);
  auto part = [opacity](float share) { return std::uint16_t(AsShare(share) * opacity * 255 + 0.5f); };
  return {{part(tint.b), part(tint.g), part(tint.r), part(1)}};
}

// ---- Mixing rows of ready pixels into the target ----

/// Divides products of two bytes by 255, rounded exactly: white over white stays white.
template <class Words>
ALWAYS_INLINE Words Over255(Words product) {
  product += 128;
  return (product + (product >> 8)) >> 8;
}

ALWAYS_INLINE Bytes4 Tinted(Bytes4 pixels, Words4 ink) {
  return __builtin_convertvector(Over255(__builtin_convertvector(pixels, Words4) * ink), Bytes4);
}

/// What becomes of four pixels when four others are laid over them.
template <Blend mode>
ALWAYS_INLINE Bytes4 Mixed(Bytes4 below, Bytes4 above) {
  if constexpr (mode == Blend::Over) {
    Words4 wide = __builtin_convertvector(above, Words4);
    Words4 opacity = __builtin_shufflevector(wide, wide, 3, 3, 3, 3, 7, 7, 7, 7, 11, 11, 11, 11, 15, 15, 15, 15);
    below = Tinted(below, 255 - opacity);
  }
  return __builtin_elementwise_add_sat(below, above);
}

template <bool tinted, Blend mode>
void MixRow(std::uint32_t* to, const std::uint32_t* from, int count, const Ink& tint) {
  const std::uint16_t* p = tint.Parts;
  const Words4 ink = {p[0], p[1], p[2], p[3], p[0], p[1], p[2], p[3], p[0], p[1], p[2], p[3], p[0], p[1], p[2], p[3]};
  const bool canHide = mode == Blend::Over && p[3] == 255;
  for (; count >= 4; count -= 4, to += 4, from += 4) {
    // Most of a picture is fully clear or fully opaque.
    constexpr std::uint64_t Opacities = 0xFF000000FF000000;
    std::uint64_t pairs[2];
    std::memcpy(pairs, from, 16);
    if (mode == Blend::Over && ((pairs[0] | pairs[1]) & Opacities) == 0) continue;
    Bytes4 above, below;
    std::memcpy(&above, from, 16);
    if (tinted) above = Tinted(above, ink);
    if (!canHide || (pairs[0] & pairs[1] & Opacities) != Opacities) {
      std::memcpy(&below, to, 16);
      above = Mixed<mode>(below, above);
    }
    std::memcpy(to, &above, 16);
  }
  if (count <= 0) return;
  auto last = [count](const std::uint32_t* row) {
    return std::bit_cast<Bytes4>(Pixels4{row[0], count > 1 ? row[1] : 0, count > 2 ? row[2] : 0, 0});
  };
  Bytes4 above = tinted ? Tinted(last(from), ink) : last(from);
  Pixels4 mixed = std::bit_cast<Pixels4>(Mixed<mode>(last(to), above));
  to[0] = mixed[0];
  if (count > 1) to[1] = mixed[1];
  if (count > 2) to[2] = mixed[2];
}

using RowMixer = void (*)(std::uint32_t* to, const std::uint32_t* from, int count, const Ink& tint);

RowMixer MixerFor(const Ink& ink, Blend mode) {
  if (mode == Blend::Add) return ink.IsWhite() ? MixRow<false, Blend::Add> : MixRow<true, Blend::Add>;
  return ink.IsWhite() ? MixRow<false, Blend::Over> : MixRow<true, Blend::Over>;
}

// ---- Sampling pictures that are turned or stretched ----

/// A straight way through a picture, one step a screen pixel, in 2^-32 of a picture's pixel: sums are exact, so it
/// doesn't matter where one begins.
struct Trail {
  std::int64_t u, v, stepU, stepV;
};

using Sampler = void (*)(std::uint32_t* to, int count, const PixelView& picture, Trail trail);

constexpr double Fine = 4294967296.0;

/// Two neighbours, widened.
ALWAYS_INLINE Words2 PairAt(const std::uint32_t* left) {
  Bytes2 pair;
  std::memcpy(&pair, left, 8);
  return __builtin_convertvector(pair, Words2);
}

/// The mean of two rows or columns, of which the second has a share in 256. The difference may well be negative: sums
/// go round at 65536 and end up right.
template <class Words, class Share>
ALWAYS_INLINE Words Mean(const Words& first, const Words& second, const Share& share) {
  return ((first << 8) + (second - first) * share + std::uint16_t(128)) >> 8;
}

/// The mean of a pair.
ALWAYS_INLINE std::uint32_t Join(Words2 pair, std::uint16_t share) {
  Words2 mean = Mean(pair, __builtin_shufflevector(pair, pair, 4, 5, 6, 7, 4, 5, 6, 7), share);
  return std::bit_cast<std::array<std::uint32_t, 2>>(__builtin_convertvector(mean, Bytes2))[0];
}

/// The means of two rows' pixels.
ALWAYS_INLINE void MeanRow(std::uint32_t* to, const std::uint32_t* first, const std::uint32_t* second, int count,
                           std::uint16_t share) {
  int i = 0;
  for (; i + 4 <= count; i += 4) {
    Bytes4 a, b;
    std::memcpy(&a, first + i, 16);
    std::memcpy(&b, second + i, 16);
    Words4 mean = Mean(__builtin_convertvector(a, Words4), __builtin_convertvector(b, Words4), share);
    a = __builtin_convertvector(mean, Bytes4);
    std::memcpy(to + i, &a, 16);
  }
  for (; i < count; ++i) {
    const std::uint32_t pair[2] = {first[i], second[i]};
    to[i] = Join(PairAt(pair), share);
  }
}

std::uint16_t ShareAt(std::int64_t place) { return std::uint16_t(place >> 24 & 255); }

// Eight pixels; and every second part of them, each in sixteen bits.
using Pixels8 = std::uint32_t __attribute__((vector_size(32)));
using Halves8 = std::uint16_t __attribute__((vector_size(32)));

/// Eight pixels with their right neighbours.
struct Pairs8 {
  Pixels8 Left, Right;
};

ALWAYS_INLINE Pairs8 PairsAt(const std::uint32_t* pixels, const std::ptrdiff_t (&at)[8]) {
  using Pairs4 = std::uint64_t __attribute__((vector_size(32)));
  auto pair = [&](int i) {
    std::uint64_t both;
    std::memcpy(&both, pixels + at[i], 8);
    return both;
  };
  const auto a = Pixels8(Pairs4{pair(0), pair(1), pair(4), pair(5)});
  const auto b = Pixels8(Pairs4{pair(2), pair(3), pair(6), pair(7)});
  return {__builtin_shufflevector(a, b, 0, 2, 8, 10, 4, 6, 12, 14),
          __builtin_shufflevector(a, b, 1, 3, 9, 11, 5, 7, 13, 15)};
}

/// `ShareAt` for eight steps of a way.
ALWAYS_INLINE Halves8 SharesFrom(std::int64_t place, std::int64_t step) {
  const Pixels8 shares = (std::uint32_t(place) + Pixels8{0, 1, 2, 3, 4, 5, 6, 7} * std::uint32_t(step)) >> 24;
  return Halves8(shares | shares << 16);
}

ALWAYS_INLINE Pixels8 Means(const Pixels8& first, const Pixels8& second, const Halves8& shares) {
  const auto a = Halves8(first), b = Halves8(second);
  return Pixels8(Mean(a & 255, b & 255, shares) | Mean(a >> 8, b >> 8, shares) << 8);
}

/// Eight steps of `SampleInside`.
ALWAYS_INLINE void SampleEight(std::uint32_t* to, const PixelView& picture, Trail& trail) {
  const Halves8 across = SharesFrom(trail.u, trail.stepU), down = SharesFrom(trail.v, trail.stepV);
  std::ptrdiff_t at[8];
  for (int i = 0; i < 8; ++i, trail.u += trail.stepU, trail.v += trail.stepV) {
    at[i] = (trail.v >> 32) * picture.Stride + (trail.u >> 32);
  }
  const Pairs8 upper = PairsAt(picture.Pixels, at), lower = PairsAt(picture.Pixels + picture.Stride, at);
  const Pixels8 means = Means(Means(upper.Left, lower.Left, down), Means(upper.Right, lower.Right, down), across);
  std::memcpy(to, &means, sizeof means);
}

/// The same along one row.
ALWAYS_INLINE void SampleEight(std::uint32_t* to, const std::uint32_t* row, Trail& trail) {
  const Halves8 across = SharesFrom(trail.u, trail.stepU);
  std::ptrdiff_t at[8];
  for (int i = 0; i < 8; ++i, trail.u += trail.stepU) at[i] = trail.u >> 32;
  const Pairs8 pairs = PairsAt(row, at);
  const Pixels8 means = Means(pairs.Left, pairs.Right, across);
  std::memcpy(to, &means, sizeof means);
}

/// Takes the four pixels around each place, weighted by nearness. They must all lie in the picture.
ALSO_FOR_WIDE_PROCESSORS void SampleInside(std::uint32_t* to, int count, const PixelView& picture, Trail trail) {
  for (; count >= 8; count -= 8, to += 8) SampleEight(to, picture, trail);
  for (int i = 0; i < count; ++i, trail.u += trail.stepU, trail.v += trail.stepV) {
    const std::uint32_t* at = picture.Pixels + (trail.v >> 32) * picture.Stride + (trail.u >> 32);
    to[i] = Join(Mean(PairAt(at), PairAt(at + picture.Stride), ShareAt(trail.v)), ShareAt(trail.u));
  }
}

/// The same where some may lie outside: there the picture goes on as at its edge.
void SampleNearEdge(std::uint32_t* to, int count, const PixelView& picture, Trail trail) {
  for (int i = 0; i < count; ++i, trail.u += trail.stepU, trail.v += trail.stepV) {
    int left = std::clamp(int(trail.u >> 32), 0, picture.Width - 1);
    int right = std::clamp(int(trail.u >> 32) + 1, 0, picture.Width - 1);
    const std::uint32_t* upper = picture.Row(std::clamp(int(trail.v >> 32), 0, picture.Height - 1));
    const std::uint32_t* lower = picture.Row(std::clamp(int(trail.v >> 32) + 1, 0, picture.Height - 1));
    const std::uint32_t above[2] = {upper[left], upper[right]}, below[2] = {lower[left], lower[right]};
    to[i] = Join(Mean(PairAt(above), PairAt(below), ShareAt(trail.v)), ShareAt(trail.u));
  }
}

/// The same as SampleInside for upright pictures, whose ways stay between two rows: these are joined first.
ALSO_FOR_WIDE_PROCESSORS void SampleUpright(std::uint32_t* to, int count, const PixelView& picture, Trail trail) {
  std::int64_t first = trail.u >> 32;
  auto width = int(((trail.u + trail.stepU * (count - 1)) >> 32) - first) + 2;
  std::uint32_t row[PiecePixels * 3];
  if (trail.stepU < 0 || width > PiecePixels * 3 - 4) return SampleInside(to, count, picture, trail);

  const std::uint32_t* upper = picture.Row(int(trail.v >> 32)) + first;
  MeanRow(row, upper, upper + picture.Stride, width, ShareAt(trail.v));
  trail.u -= first << 32;
  for (; count >= 8; count -= 8, to += 8) SampleEight(to, row, trail);
  for (int i = 0; i < count; ++i, trail.u += trail.stepU) to[i] = Join(PairAt(row + (trail.u >> 32)), ShareAt(trail.u));
}

/// The part of a span of screen pixels for which `start + x * step` lies between two values.
struct Span {
  int From, To;

  /// `perStep` is 1 / step, to save divisions.
  Span Where(double start, double perStep, double low, double high) const {
    if (low > high || (std::isinf(perStep) && (start < low || start > high))) return {From, From};
    if (std::isinf(perStep)) return *this;
    double first = (low - start) * perStep, last = (high - start) * perStep;
    if (first > last) std::swap(first, last);
    int from = To - int(To - std::clamp(first, double(From), double(To)));   // rounded up
    int to = From + int(std::clamp(last, From - 1.0, To - 1.0) - From + 1);  // rounded down, and one more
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
    perU_ = 1 / ux_, perV_ = 1 / vx_;
    reachU_ = std::hypot(ux_, uy_);
    reachV_ = std::hypot(vx_, vy_);
    // What is squeezed to less than a hair can't be seen, and its steps would leave the range of the sums.
    visible_ = std::isfinite(u_) && std::isfinite(v_) && reachU_ < 16384 && reachV_ < 16384 && std::abs(u_) < 1e9 &&
               std::abs(v_) < 1e9;
    if (!visible_) return;
    auto fine = [](double value) { return std::int64_t(value * Fine); };
    start_ = {fine(u_ - 0.5), fine(v_ - 0.5), fine(ux_), fine(vx_)};
    downU_ = fine(uy_), downV_ = fine(vy_);
  }

  bool IsVisible() const { return visible_; }

  /// Makes these pixels of the following rows.
  void Begin(Span span) {
    span_ = span;
    if (IsUpright()) across_ = Across(span, u_);
  }

  /// Makes a row's pixels, of which the first belongs at the beginning of the span; gives back which are touched.
  Span Fill(std::uint32_t* to, int y) const {
    double u = u_ + uy_ * y, v = v_ + vy_ * y;
    auto [touched, full, inner] = IsUpright() ? across_ : Across(span_, u);
    double height = picture_.Height, edge = reachV_ / 2;
    touched = touched.Where(v, perV_, -edge, height + edge);
    full = full.Where(v, perV_, edge, height - edge);
    inner = inner.Where(v, perV_, std::max(edge, 0.501), height - std::max(edge, 0.501));
    auto sample = [&](int from, int until, Sampler sampler) {
      if (until > from) sampler(to + (from - span_.From), until - from, picture_, TrailFrom(from, y));
    };
    // An empty span lies at the beginning of another, so that all of it is near an edge.
    if (inner.From == inner.To) inner = {touched.From, touched.From};
    if (full.From == full.To) full = {touched.From, touched.From};
    sample(touched.From, inner.From, SampleNearEdge);
    sample(inner.From, inner.To, IsUpright() ? SampleUpright : SampleInside);
    sample(inner.To, touched.To, SampleNearEdge);
    for (int x = touched.From; x < full.From; ++x) Thin(to[x - span_.From], u + ux_ * x, v + vx_ * x);
    for (int x = full.To; x < touched.To; ++x) Thin(to[x - span_.From], u + ux_ * x, v + vx_ * x);
    return touched;
  }

 private:
  /// What lies between the picture's left and right edges: even a little, with the whole pixel, and so far from them
  /// that all neighbours do too.
  struct Spans {
    Span Touched, Full, Inner;
  };

  Spans Across(Span span, double u) const {
    double width = picture_.Width, edge = reachU_ / 2;
    Span touched = span.Where(u, perU_, -edge, width + edge), full = touched.Where(u, perU_, edge, width - edge);
    return {touched, full, full.Where(u, perU_, 0.501, width - 0.501)};
  }

  bool IsUpright() const { return uy_ == 0 && vx_ == 0; }

  Trail TrailFrom(int x, int y) const {
    Trail trail = start_;
    trail.u += trail.stepU * x + downU_ * y;
    trail.v += trail.stepV * x + downV_ * y;
    return trail;
  }

  /// How much of a screen pixel's width lies between a picture's edges.
  static double Covered(double at, double size, double perReach) {
    return std::max(0.0, std::min(at * perReach, 0.5) + std::min((size - at) * perReach, 0.5));
  }

  void Thin(std::uint32_t& pixel, double u, double v) const {
    double covered = Covered(u, picture_.Width, 1 / reachU_) * Covered(v, picture_.Height, 1 / reachV_);
    std::uint32_t share = std::uint32_t(covered * 256 + 0.5);
    std::uint32_t even = ((pixel & 0xFF00FF) * share + 0x800080) >> 8 & 0xFF00FF;
    std::uint32_t odd = ((pixel >> 8 & 0xFF00FF) * share + 0x800080) & 0xFF00FF00;
    pixel = even | odd;
  }

  PixelView picture_;
  double u_, v_;              // where the middle of the screen's first pixel lies in the picture
  double ux_, uy_, vx_, vy_;  // how far a step over the screen leads
  double perU_, perV_;        // steps to a pixel of the picture, endless if it never comes
  double reachU_, reachV_;    // how much of the picture a screen pixel spans
  Trail start_{};             // the same for exact sums
  std::int64_t downU_ = 0, downV_ = 0;
  bool visible_;
  Span span_{};
  Spans across_{};  // of an upright picture, in which it is the same for all rows
};

// ---- The kinds of places ----

bool IsUpright(const Affine& place) { return place.b == 0 && place.c == 0; }

bool IsPlainColor(const DrawItem& item) {
  return item.Picture.Width == 1 && item.Picture.Height == 1 && IsUpright(item.Place);
}

/// The nearest whole number, of two the upper one. (The library's ways are calls on older processors.)
int Nearest(float value) {
  float bounded = std::max(-30000.f, std::min(30000.f, value));  // in this order, what is no number becomes 30000
  return int(double(bounded) + 32768.5) - 32768;
}

/// The whole pixels of an upright picture whose edges are taken to the nearest ones.
PixelRect WholePixels(const PixelView& picture, const Affine& place) {
  float right = place.x + place.a * float(picture.Width), bottom = place.y + place.d * float(picture.Height);
  return {Nearest(std::min(place.x, right)), Nearest(std::min(place.y, bottom)), Nearest(std::max(place.x, right)),
          Nearest(std::max(place.y, bottom))};
}

bool IsNear(float value, float other) { return std::abs(value - other) < 1 / 64.f; }

/// Upright, and neither stretched nor shrunk.
bool HasOwnSize(const DrawItem& item) {
  const Affine& place = item.Place;
  float width = float(item.Picture.Width), height = float(item.Picture.Height);
  return IsNear(place.a * width, width) && IsNear(place.d * height, height) && IsNear(place.b * width, 0) &&
         IsNear(place.c * height, 0);
}

// ---- A way of drawing for each ----

void DrawPlainColor(const DrawItem& item, const PixelTarget& target, const PixelRect& area, const Ink& ink) {
  std::uint32_t color = 0;
  MixRow<true, Blend::Add>(&color, item.Picture.Pixels, 1, ink);
  std::uint32_t row[PiecePixels];
  std::fill_n(row, std::min(area.Width(), PiecePixels), color);
  const RowMixer mix = item.Mode == Blend::Add ? MixRow<false, Blend::Add> : MixRow<false, Blend::Over>;
  for (int y = area.Top; y < area.Bottom; ++y) {
    for (int x = area.Left; x < area.Right; x += PiecePixels) {
      mix(target.Row(y) + x, row, std::min(PiecePixels, area.Right - x), ink);
    }
  }
}

/// Draws a picture whose pixels are the screen's.
void DrawAsItIs(const DrawItem& item, const PixelTarget& target, const PixelRect& area, const Ink& ink) {
  const RowMixer mix = MixerFor(ink, item.Mode);
  const PixelRect at = WholePixels(item.Picture, item.Place);
  const std::uint32_t* from = item.Picture.Row(area.Top - at.Top) + area.Left - at.Left;
  for (int y = area.Top; y < area.Bottom; ++y, from += item.Picture.Stride) {
    mix(target.Row(y) + area.Left, from, area.Width(), ink);
  }
}

/// Draws a picture of its own size between the screen's pixels: each of these takes its share of four neighbours, and
/// around the picture there is nothing.
void DrawShifted(const DrawItem& item, const PixelTarget& target, const PixelRect& area, const Ink& ink) {
  const RowMixer mix = MixerFor(ink, item.Mode);
  static constexpr std::uint32_t Nothing[PiecePixels + 1] = {};
  const PixelView& picture = item.Picture;
  int left = int(std::floor(item.Place.x)), top = int(std::floor(item.Place.y));
  auto share = [](float at, int whole) { return std::uint16_t(256 - int((at - float(whole)) * 256 + 0.5f)); };
  std::uint16_t shareX = share(item.Place.x, left), shareY = share(item.Place.y, top);
  for (int x = area.Left; x < area.Right; x += PiecePixels) {
    int width = std::min(PiecePixels, area.Right - x), first = x - left - 1;
    int from = std::max(first, 0), count = std::max(0, std::min(first + width + 1, picture.Width) - from);
    if (count == 0) continue;
    std::uint32_t joined[PiecePixels + 1] = {}, row[PiecePixels];
    auto rowAt = [&](int y) { return y >= 0 && y < picture.Height ? picture.Row(y) + from : Nothing; };
    for (int y = area.Top; y < area.Bottom; ++y) {
      MeanRow(joined + (from - first), rowAt(y - top - 1), rowAt(y - top), count, shareY);
      MeanRow(row, joined, joined + 1, width, shareX);
      mix(target.Row(y) + x, row, width, ink);
    }
  }
}

void DrawTurned(const DrawItem& item, const PixelTarget& target, const PixelRect& area, const Ink& ink) {
  const RowMixer mix = MixerFor(ink, item.Mode);
  TurnedPicture turned(item.Picture, item.Place);
  if (!turned.IsVisible()) return;
  std::uint32_t row[PiecePixels];
  for (int x = area.Left; x < area.Right; x += PiecePixels) {
    turned.Begin({x, std::min(x + PiecePixels, area.Right)});
    for (int y = area.Top; y < area.Bottom; ++y) {
      Span touched = turned.Fill(row, y);
      mix(target.Row(y) + touched.From, row + (touched.From - x), touched.To - touched.From, ink);
    }
  }
}

}  // namespace

bool IsPixelForPixel(const DrawItem& item) {
  const Affine& place = item.Place;
  return HasOwnSize(item) && IsNear(place.x, float(Nearest(place.x))) && IsNear(place.y, float(Nearest(place.y)));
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
  if (item.Mode != Blend::Over || item.Tint.a < 1 || !BoundsOf(item).Contains(area)) return false;
  if (IsPlainColor(item)) return *item.Picture.Pixels >> 24 == 255;
  if (!IsPixelForPixel(item)) return false;
  PixelRect at = WholePixels(item.Picture, item.Place);
  for (int y = area.Top - at.Top; y < area.Bottom - at.Top; ++y) {
    const std::uint32_t* row = item.Picture.Row(y);
    std::uint32_t opacities = 0xFF000000;
    for (int x = area.Left - at.Left; x < area.Right - at.Left; ++x) opacities &= row[x];
    if (opacities != 0xFF000000) return false;
  }
  return true;
}

void Draw(const DrawItem& item, const PixelTarget& target, PixelRect area) {
  area = area.Intersection(BoundsOf(item));
  if (area.IsEmpty()) return;
  const Ink ink = InkOf(item.Tint);
  if (IsPlainColor(item)) {
    DrawPlainColor(item, target, area, ink);
  } else if (IsPixelForPixel(item)) {
    DrawAsItIs(item, target, area, ink);
  } else if (HasOwnSize(item)) {
    DrawShifted(item, target, area, ink);
  } else {
    DrawTurned(item, target, area, ink);
  }
}

}  // namespace quillon
