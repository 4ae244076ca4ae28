#include "engine/draw/pixels/Retouch.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <numbers>
#include <span>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/WideVectors.h"
#include "engine/draw/pixels/DrawingCrew.h"

namespace quillon {
namespace {

// The four parts of some pixels, as bytes and as sixteen-bit fractions.
template <int pixels>
using Bytes = std::uint8_t __attribute__((vector_size(pixels * 4)));
template <int pixels>
using Parts = std::int16_t __attribute__((vector_size(pixels * 8)));

/// The upper half of the products.
template <class Vector>
ALWAYS_INLINE Vector Times(Vector a, Vector b) {
  using Wide = std::int32_t __attribute__((vector_size(sizeof(Vector) * 2)));
  return __builtin_convertvector((__builtin_convertvector(a, Wide) * __builtin_convertvector(b, Wide)) >> 16, Vector);
}

/// For each new pixel, which old ones it is made of and how much of each, in 2^-15.
struct Weights {
  int Count = 0;           ///< old pixels for each new one, always even
  std::vector<int> First;  ///< may reach past the end of the old ones, with no weight there
  std::vector<std::int16_t> Shares;

  const std::int16_t* Of(int index) const { return Shares.data() + std::ptrdiff_t(index) * Count; }
};

/// A smooth curve through the nearest pixels that keeps edges sharp.
float Nearness(float distance) {
  float x = std::abs(distance);
  if (x < 1) return (1.5f * x - 2.5f) * x * x + 1;
  return x < 2 ? ((-0.5f * x + 2.5f) * x - 4) * x + 2 : 0;
}

/// Where a new pixel lies in the old picture, and how many old ones it spans.
struct Source {
  float Middle, Span;
};

Source SourceOf(int index, int oldSize, const Stretching& to) {
  float at = float(index) + 0.5f, fromEnd = float(to.Size) - at;
  if (at <= to.NewStart) return {at * to.Start / to.NewStart, to.Start / to.NewStart};
  if (fromEnd < to.NewEnd) return {float(oldSize) - fromEnd * to.End / to.NewEnd, to.End / to.NewEnd};
  // Borders may leave less than a pixel, or nothing, for what lies between them.
  float room = std::max(float(to.Size) - to.NewStart - to.NewEnd, 1.f);
  float span = (float(oldSize) - to.Start - to.End) / room;
  return {to.Start + (at - to.NewStart) * span, span};
}

Weights WeightsFor(int oldSize, const Stretching& to) {
  float widest = 1;
  for (int i = 0; i < to.Size; ++i) widest = std::max(widest, SourceOf(i, oldSize, to).Span);
  Weights weights;
  weights.Count = std::min((int(std::ceil(widest * 4)) + 2) & ~1, (oldSize + 1) & ~1);
  weights.Shares.resize(std::size_t(to.Size) * std::size_t(weights.Count));
  std::vector<float> shares(std::size_t(weights.Count));
  for (int i = 0; i < to.Size; ++i) {
    auto [middle, span] = SourceOf(i, oldSize, to);
    float reach = std::max(span, 1.f);
    int low = int(std::floor(middle - reach * 2)), high = int(std::ceil(middle + reach * 2));
    int first = std::clamp(low, 0, std::max(0, oldSize - weights.Count));
    std::ranges::fill(shares, 0.f);
    float sum = 0;
    for (int at = low; at < high; ++at) {
      float share = Nearness((float(at) + 0.5f - middle) / reach);
      // What lies outside looks like the edge.
      int inside = std::clamp(std::clamp(at, 0, oldSize - 1) - first, 0, weights.Count - 1);
      shares[std::size_t(inside)] += share;
      sum += share;
    }
    weights.First.push_back(first);
    std::int16_t* ready = weights.Shares.data() + std::ptrdiff_t(i) * weights.Count;
    int rest = 32768, most = 0;
    for (int k = 0; k < weights.Count; ++k) {
      ready[k] = std::int16_t(std::clamp(std::round(shares[std::size_t(k)] / sum * 32768), -32768.f, 32767.f));
      rest -= ready[k];
      if (ready[k] > ready[most]) most = k;
    }
    // Rounding, and what doesn't fit into sixteen bits, goes to a neighbour: opaque stays opaque.
    int neighbour = most > 0 ? most - 1 : 1;
    ready[neighbour] = std::int16_t(ready[neighbour] + rest);
  }
  return weights;
}

/// Old rows that are added up to a new one.
struct Rows {
  const std::uint32_t* Top;
  std::ptrdiff_t Stride;
  const std::int16_t* Shares;
  int Count;
};

/// Adds up some neighbouring columns; each part of a colour becomes 64 times as large, to keep fractions.
template <int pixels>
ALWAYS_INLINE void AddColumns(const Rows& rows, int x, std::int16_t* sums) {
  Parts<pixels> sum = Parts<pixels>{} + std::int16_t(rows.Count / 2);  // products are rounded down, by half on average
  for (int k = 0; k < rows.Count; ++k) {
    Bytes<pixels> old;
    std::memcpy(&old, rows.Top + k * rows.Stride + x, pixels * 4);
    sum += Times(__builtin_convertvector(old, Parts<pixels>) << 7, Parts<pixels>{} + rows.Shares[k]);
  }
  std::memcpy(sums + x * 4, &sum, pixels * 8);
}

ALSO_FOR_WIDE_PROCESSORS void AddRows(const Rows& rows, int width, std::int16_t* sums) {
  int x = 0;
  for (; x + 8 <= width; x += 8) AddColumns<8>(rows, x, sums);
  for (; x + 2 <= width; x += 2) AddColumns<2>(rows, x, sums);
  if (x < width) AddColumns<1>(rows, x, sums);
}

/// Adds up neighbours in a row of sums to one new pixel.
std::uint32_t AddNeighbours(const std::int16_t* sums, const std::int16_t* shares, int count) {
  using Pair = Parts<2>;
  Pair sum = Pair{} + std::int16_t(count / 4);
  for (int k = 0; k < count; k += 2, sums += 8) {
    Pair pair;
    std::memcpy(&pair, sums, sizeof(pair));
    std::int16_t a = shares[k], b = shares[k + 1];
    sum += Times(pair, Pair{a, a, a, a, b, b, b, b});
  }
  sum = (sum + __builtin_shufflevector(sum, sum, 4, 5, 6, 7, 0, 1, 2, 3) + std::int16_t(16)) >> 5;
  // Sharp edges overshoot a little: no part may go past its range, nor be brighter than the pixel is opaque.
  sum = __builtin_elementwise_min(__builtin_elementwise_max(sum, Pair{}), Pair{} + std::int16_t(255));
  sum = __builtin_elementwise_min(sum, __builtin_shufflevector(sum, sum, 3, 3, 3, 3, 7, 7, 7, 7));
  return std::bit_cast<std::array<std::uint32_t, 2>>(__builtin_convertvector(sum, Bytes<2>))[0];
}

}  // namespace

Bitmap Resized(const PixelView& picture, const Stretching& across, const Stretching& down) {
  Bitmap result(across.Size, down.Size);
  ResizeRows(picture, across, down, 0, down.Size, result);
  return result;
}

void ResizeRows(const PixelView& picture, const Stretching& across, const Stretching& down, int top, int bottom,
                Bitmap& result) {
  const Weights columns = WeightsFor(picture.Width, across), rows = WeightsFor(picture.Height, down);
  auto drawRows = [&](int from, int until) {
    std::vector<std::int16_t> sums(std::size_t(picture.Width + 2) * 4);
    for (int y = from; y < until; ++y) {
      int first = rows.First[std::size_t(y)];
      AddRows({picture.Row(first), picture.Stride, rows.Of(y), std::min(rows.Count, picture.Height - first)},
              picture.Width, sums.data());
      for (int x = 0; x < across.Size; ++x) {
        result.Row(y)[x] = AddNeighbours(sums.data() + columns.First[std::size_t(x)] * 4, columns.Of(x), columns.Count);
      }
    }
  };
  // Large pictures are shared out; small ones are done before anybody wakes up.
  constexpr int RowsAtATime = 32, WorthHelp = 200 * 200;
  std::size_t jobs = std::size_t(bottom - top + RowsAtATime - 1) / RowsAtATime;
  std::size_t helpers = across.Size * (bottom - top) < WorthHelp ? 0 : DrawingCrew::MostHelpers();
  DrawingCrew::Shared().Work(jobs, helpers, [&](std::size_t job) {
    int from = top + int(job) * RowsAtATime;
    drawRows(from, std::min(from + RowsAtATime, bottom));
  });
}

void RecolorRows(Bitmap& picture, const Recoloring& recoloring, int top, int bottom) {
  // Hues turn around the line of greys; both steps are linear, so they work on multiplied colours as they are.
  float angle = recoloring.HueDegrees * std::numbers::pi_v<float> / 180;
  float along = (1 - std::cos(angle)) / 3, aside = std::sin(angle) / std::sqrt(3.f), same = std::cos(angle) + along;
  const float turn[3][3] = {
      {same, along - aside, along + aside}, {along + aside, same, along - aside}, {along - aside, along + aside, same}};
  for (int y = top; y < bottom; ++y) {
    for (std::uint32_t& pixel : std::span(picture.Row(y), std::size_t(picture.Width()))) {
      float red = float(pixel >> 16 & 255), green = float(pixel >> 8 & 255), blue = float(pixel & 255);
      float opacity = float(pixel >> 24), parts[3];
      for (int i = 0; i < 3; ++i) parts[i] = turn[i][0] * red + turn[i][1] * green + turn[i][2] * blue;
      float grey = 0.299f * parts[0] + 0.587f * parts[1] + 0.114f * parts[2];
      std::uint32_t result = pixel >> 24;
      for (float part : parts) {
        part = (grey + (part - grey) * recoloring.Saturation) * recoloring.Value;
        result = result << 8 | std::uint32_t(std::clamp(part, 0.f, opacity) + 0.5f);
      }
      pixel = result;
    }
  }
}

void CutSector(Bitmap& picture, float share) {
  if (share >= 1) return;
  float width = float(picture.Width()), height = float(picture.Height());
  float end = std::max(share, 0.f) * 2 * std::numbers::pi_v<float>;
  Vec2 hand{std::sin(end), -std::cos(end)};
  for (int y = 0; y < picture.Height(); ++y) {
    for (int x = 0; x < picture.Width(); ++x) {
      Vec2 at{float(x) + 0.5f - width / 2, float(y) + 0.5f - height / 2};
      // How far the pixel lies behind the start and before the hand, in pixels: both edges are smooth.
      float behind = std::clamp(at.x + 0.5f, 0.f, 1.f);
      float before = std::clamp(at.x * hand.y - at.y * hand.x + 0.5f, 0.f, 1.f);
      float kept = share <= 0                         ? 0
                   : end <= std::numbers::pi_v<float> ? std::min(behind, before)
                                                      : std::max(behind, before);
      std::uint32_t& pixel = picture.Row(y)[x];
      std::uint32_t result = 0;
      for (int shift = 0; shift < 32; shift += 8) {
        result |= std::uint32_t(float(pixel >> shift & 255) * kept + 0.5f) << shift;
      }
      pixel = result;
    }
  }
}

}  // namespace quillon
