#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

namespace quillon {

/// A point or a direction in the plane; y points up, as everywhere in the game.
struct Vec2 {
  float x = 0, y = 0;

  constexpr Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
  constexpr Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
  constexpr Vec2 operator*(Vec2 other) const { return {x * other.x, y * other.y}; }
  constexpr Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
  constexpr Vec2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2& operator+=(Vec2 other) { return *this = *this + other; }
  constexpr Vec2& operator-=(Vec2 other) { return *this = *this - other; }
  constexpr bool operator==(const Vec2&) const = default;
  float Length() const { return std::sqrt(x * x + y * y); }
};

/// A place in the world. The game is flat: z only tells how far away something stands.
struct Vec3 {
  float x = 0, y = 0, z = 0;

  constexpr Vec3() = default;
  constexpr Vec3(float x_, float y_, float z_ = 0) : x(x_), y(y_), z(z_) {}
  constexpr Vec3(Vec2 flat, float z_ = 0) : x(flat.x), y(flat.y), z(z_) {}
  constexpr Vec2 Flat() const { return {x, y}; }
  constexpr Vec3 operator+(Vec3 other) const { return {x + other.x, y + other.y, z + other.z}; }
  constexpr Vec3 operator-(Vec3 other) const { return {x - other.x, y - other.y, z - other.z}; }
  constexpr Vec3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
  constexpr Vec3& operator+=(Vec3 other) { return *this = *this + other; }
  constexpr bool operator==(const Vec3&) const = default;
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

/// A colour with its opacity, each part from 0 to 1, not premultiplied.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr Color operator*(Color other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr bool operator==(const Color&) const = default;
};

inline constexpr Color White{1, 1, 1, 1};

/// An upright rectangle: its bottom left corner and its size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static constexpr Rect FromCorners(Vec2 low, Vec2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }
  constexpr Vec2 Low() const { return {x, y}; }
  constexpr Vec2 High() const { return {x + width, y + height}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
  constexpr bool Overlaps(const Rect& other) const {
    return x < other.x + other.width && other.x < x + width && y < other.y + other.height && other.y < y + height;
  }
  constexpr Rect Intersection(const Rect& other) const {
    Vec2 low{std::max(x, other.x), std::max(y, other.y)};
    Vec2 high{std::min(x + width, other.x + other.width), std::min(y + height, other.y + other.height)};
    return {low.x, low.y, std::max(0.f, high.x - low.x), std::max(0.f, high.y - low.y)};
  }
  constexpr Rect Union(const Rect& other) const {
    return FromCorners({std::min(x, other.x), std::min(y, other.y)},
                       {std::max(x + width, other.x + other.width), std::max(y + height, other.y + other.height)});
  }
  constexpr bool operator==(const Rect&) const = default;
};

/// A flat change of place: turn, stretch, then move. `outer * inner` applies the inner one first.
struct Affine {
  float a = 1, b = 0;  ///< where (1, 0) goes
  float c = 0, d = 1;  ///< where (0, 1) goes
  float x = 0, y = 0;  ///< where (0, 0) goes

  static constexpr Affine Move(Vec2 by) { return {1, 0, 0, 1, by.x, by.y}; }
  static constexpr Affine Stretch(Vec2 by) { return {by.x, 0, 0, by.y, 0, 0}; }

  constexpr Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
  constexpr Vec2 Direction(Vec2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
  constexpr Affine operator*(const Affine& in) const {
    return {a * in.a + c * in.b, b * in.a + d * in.b,     a * in.c + c * in.d,
            b * in.c + d * in.d, a * in.x + c * in.y + x, b * in.x + d * in.y + y};
  }
  constexpr float Determinant() const { return a * d - b * c; }
  /// The way back; something squeezed flat has none and gives the unchanged place.
  constexpr Affine Inverse() const {
    float det = Determinant();
    if (det == 0) return {};
    Affine back{d / det, -b / det, -c / det, a / det, 0, 0};
    Vec2 origin = back.Direction({x, y});
    back.x = -origin.x;
    back.y = -origin.y;
    return back;
  }
  /// The upright box around a rectangle after the change.
  constexpr Rect BoundsOf(const Rect& r) const {
    Vec2 p = *this * r.Low(), u = Direction({r.width, 0}), v = Direction({0, r.height});
    Vec2 low{p.x + std::min(0.f, u.x) + std::min(0.f, v.x), p.y + std::min(0.f, u.y) + std::min(0.f, v.y)};
    Vec2 high{p.x + std::max(0.f, u.x) + std::max(0.f, v.x), p.y + std::max(0.f, u.y) + std::max(0.f, v.y)};
    return Rect::FromCorners(low, high);
  }
  constexpr bool operator==(const Affine&) const = default;
};

/// A value as a share from 0 to 1. What is no number, like a part of nothing, is none.
constexpr float AsShare(float value) { return value > 0 ? std::min(value, 1.f) : 0; }

constexpr float Lerp(float from, float to, float share) { return from + (to - from) * share; }
constexpr Vec2 Lerp(Vec2 from, Vec2 to, float share) { return from + (to - from) * share; }
constexpr Vec3 Lerp(Vec3 from, Vec3 to, float share) { return from + (to - from) * share; }
constexpr Color Lerp(Color from, Color to, float share) {
  return {Lerp(from.r, to.r, share), Lerp(from.g, to.g, share), Lerp(from.b, to.b, share), Lerp(from.a, to.a, share)};
}

}  // namespace quillon
