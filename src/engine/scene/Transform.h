#pragma once
#include <array>
#include <memory>

#include "engine/core/Math.h"

namespace quillon {

class Object;

/// Where an object stands: its place, turn and size beside its parent, and, for things of the interface, a rectangle.
///
/// A rectangle hangs on its parent's by two anchors (0 to 1 across the parent; equal ones fix a point, different ones
/// stretch with the parent). Its pivot is the point that the object's place, turn and scale mean.
class Transform {
 public:
  explicit Transform(Object& owner) : owner_(owner) {}
  Transform(const Transform&) = delete;
  Transform& operator=(const Transform&) = delete;

  // Beside the parent. Turns are in degrees; about the upright or the level axis only half turns mean something: they
  // mirror.
  Vec3 LocalPosition() const;
  void SetLocalPosition(Vec3 position);
  Vec3 LocalRotation() const { return rotation_; }
  void SetLocalRotation(Vec3 degrees);
  Vec3 LocalScale() const { return scale_; }
  void SetLocalScale(Vec3 scale);
  void SetLocalScale(float scale) { SetLocalScale({scale, scale, scale}); }

  // In the world.
  Vec3 Position() const;
  void SetPosition(Vec3 position);
  /// From the object's own units to the world's.
  const Affine& World() const;
  /// The turn in the world in degrees, counter-clockwise.
  float WorldRotation() const;

  // The rectangle.
  bool HasRect() const { return rect_ != nullptr; }
  void AddRect();
  Vec2 AnchorMin() const;
  Vec2 AnchorMax() const;
  void SetAnchors(Vec2 min, Vec2 max);
  Vec2 Pivot() const;
  void SetPivot(Vec2 pivot);
  /// Moves the pivot and leaves the rectangle where it is.
  void SetPivotInPlace(Vec2 pivot);
  /// The pivot's place, seen from the anchors.
  Vec2 AnchoredPosition() const;
  void SetAnchoredPosition(Vec2 position);
  /// How much larger the rectangle is than the distance of its anchors.
  Vec2 SizeDelta() const;
  void SetSizeDelta(Vec2 delta);
  /// The corners' distances from the anchors: lower left and upper right.
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  void SetOffsets(Vec2 min, Vec2 max);

  Vec2 Size() const;
  /// Sets the size whatever the anchors are.
  void SetSize(Vec2 size);
  /// The rectangle in the object's own units, around the pivot.
  Rect LocalRect() const;
  /// Bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> WorldCorners() const;
  Vec2 WorldCenter() const { return World() * LocalRect().Center(); }

  /// Copies everything but the place in the tree.
  void CopyFrom(const Transform& other);

  // For the object, when its parent changes.
  void OnParentChanged() { Resized(); }

 private:
  struct RectPart {
    Vec2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f}, Pivot{0.5f, 0.5f};
    Vec2 AnchoredPosition, SizeDelta{100, 100};
  };

  const Transform* Parent() const;
  /// The parent's rectangle; an empty one at its origin when it has none.
  Rect ParentRect() const;
  RectPart& Part();
  void Moved();
  void Resized();

  Object& owner_;
  Vec3 position_;  ///< beside the parent; of a rectangle only z counts
  Vec3 rotation_;
  Vec3 scale_{1, 1, 1};
  std::unique_ptr<RectPart> rect_;

  mutable bool worldIsStale_ = true;
  mutable bool sizeIsStale_ = true;
  mutable Affine world_;
  mutable float worldZ_ = 0;
  mutable Vec2 size_;
};

}  // namespace quillon
