/*
 * Works out where an object stands in the world, and lays out its rectangle against its parent's.
 * Setters store the values beside the parent and mark the cached matrix and size stale, here and
 * below; `World` and `Size` compute them again when they are next read, asking the parents on the
 * way. `Moved` is for changes of place, turn or scale, `Resized` for those that can also alter a
 * rectangle.
 */
#include "engine/scene/Transform.h"

#include <numbers>

#include "engine/scene/Object.h"

namespace quillon {
namespace {

constexpr Vec2 middle{0.5f, 0.5f};

float Radians(float degrees) { return degrees * std::numbers::pi_v<float> / 180; }

// Scales first, then turns about z, then shifts. Turns about the other two axes only shrink or
// mirror through their cosine: 180 about y makes `across` negative. With scale (2, 3) and z = 90
// the point (1, 0) lands at (0, 2).
Affine LocalAffine(Vec2 position, Vec3 degrees, Vec3 scale) {
  float across = scale.x, up = scale.y;
  if (degrees.y != 0) across *= std::cos(Radians(degrees.y));
  if (degrees.x != 0) up *= std::cos(Radians(degrees.x));
  if (degrees.z == 0) return {across, 0, 0, up, position.x, position.y};
  float sine = std::sin(Radians(degrees.z)), cosine = std::cos(Radians(degrees.z));
  return {cosine * across, sine * across, -sine * up, cosine * up, position.x, position.y};
}

}  // namespace

const Transform* Transform::Parent() const { return owner_.Parent() ? &owner_.Parent()->Place() : nullptr; }

// A parent without a rectangle also yields an empty one at its origin, since its anchors coincide
// and its size delta is zero.
Rect Transform::ParentRect() const {
  const Transform* parent = Parent();
  return parent ? parent->LocalRect() : Rect{};
}

// With a parent reaching from x = -100 to 100, anchors 0 and 1, a pivot of 0.25 and an anchored x
// of 10, the result is -100 + 0.25 * 200 + 10 = -40.
Vec3 Transform::LocalPosition() const {
  if (!rect_) return position_;
  Rect parent = ParentRect();
  Vec2 anchor = rect_->AnchorMin + (rect_->AnchorMax - rect_->AnchorMin) * rect_->Pivot;
  return {parent.Low() + anchor * parent.Size() + rect_->AnchoredPosition, position_.z};
}

void Transform::SetLocalPosition(Vec3 position) {
  if (rect_) {
    // The anchors' share of the place doesn't depend on `AnchoredPosition`, so adding the
    // difference hits the target exactly where the anchors are.
    rect_->AnchoredPosition += position.Flat() - LocalPosition().Flat();
    position_.z = position.z;
  } else {
    position_ = position;
  }
  Moved();
}

void Transform::SetLocalRotation(Vec3 degrees) {
  rotation_ = degrees;
  Moved();
}

void Transform::SetLocalScale(Vec3 scale) {
  scale_ = scale;
  Moved();
}

const Affine& Transform::World() const {
  if (worldIsStale_) {
    Vec3 position = LocalPosition();
    world_ = LocalAffine(position.Flat(), rotation_, scale_);
    worldZ_ = position.z;
    if (const Transform* parent = Parent()) {
      world_ = parent->World() * world_;
      // Depth is merely added up; the parent's scale and turn don't touch it. `worldZ_` is fresh
      // only after `World()` has run, so the matrix has to come first, here and in the methods
      // below.
      worldZ_ += parent->worldZ_;
    }
    worldIsStale_ = false;
  }
  return world_;
}

Vec3 Transform::Position() const {
  const Affine& world = World();
  return {world.x, world.y, worldZ_};
}

void Transform::SetPosition(Vec3 position) {
  const Transform* parent = Parent();
  if (!parent) return SetLocalPosition(position);
  Vec2 flat = parent->World().Inverse() * position.Flat();
  SetLocalPosition({flat, position.z - parent->worldZ_});
}

// The direction of the object's own x axis, so a lone half turn about y reads as 180.
float Transform::WorldRotation() const {
  const Affine& world = World();
  return std::atan2(world.b, world.a) * 180 / std::numbers::pi_v<float>;
}

void Transform::AddRect() {
  if (rect_) return;
  rect_ = std::make_unique<RectPart>();
  rect_->AnchoredPosition = position_.Flat();
  Resized();
}

// Setters of rectangle values go through here and so give an object its rectangle, while the
// getters answer without making one.
Transform::RectPart& Transform::Part() {
  AddRect();
  return *rect_;
}

Vec2 Transform::AnchorMin() const { return rect_ ? rect_->AnchorMin : middle; }
Vec2 Transform::AnchorMax() const { return rect_ ? rect_->AnchorMax : middle; }
Vec2 Transform::Pivot() const { return rect_ ? rect_->Pivot : middle; }
Vec2 Transform::AnchoredPosition() const { return rect_ ? rect_->AnchoredPosition : position_.Flat(); }
Vec2 Transform::SizeDelta() const { return rect_ ? rect_->SizeDelta : Vec2{}; }

void Transform::SetAnchors(Vec2 min, Vec2 max) {
  Part().AnchorMin = min;
  Part().AnchorMax = max;
  Resized();
}

// The anchored position stays, so the rectangle shifts around it. Children measure from its low
// corner, which is why they are marked too.
void Transform::SetPivot(Vec2 pivot) {
  Part().Pivot = pivot;
  Resized();
}

// From pivot 0.5 to 0 at size 100 and scale 2 the place moves by -0.5 * 100 * 2 = -100. The old
// place is read before `SetPivot`, because between stretched anchors the pivot also moves the
// anchor point.
void Transform::SetPivotInPlace(Vec2 pivot) {
  Vec2 shift = LocalAffine({}, rotation_, scale_) * ((pivot - Part().Pivot) * Size());
  Vec3 place = LocalPosition();
  SetPivot(pivot);
  SetLocalPosition({place.Flat() + shift, place.z});
}

void Transform::SetAnchoredPosition(Vec2 position) {
  Part().AnchoredPosition = position;
  Moved();
}

void Transform::SetSizeDelta(Vec2 delta) {
  // Without a rectangle the call goes on even for a zero delta, since it has to make one.
  if (rect_ && rect_->SizeDelta == delta) return;
  Part().SizeDelta = delta;
  Resized();
}

Vec2 Transform::OffsetMin() const { return AnchoredPosition() - SizeDelta() * Pivot(); }
Vec2 Transform::OffsetMax() const { return AnchoredPosition() + SizeDelta() * (Vec2{1, 1} - Pivot()); }

// The inverse of the two above: offsets of -40 and 60 with a pivot of 0.5 give a delta of 100 and
// a position of 10.
void Transform::SetOffsets(Vec2 min, Vec2 max) {
  Part().SizeDelta = max - min;
  Part().AnchoredPosition = min + (max - min) * Pivot();
  Resized();
}

Vec2 Transform::Size() const {
  if (sizeIsStale_) {
    Vec2 reach = AnchorMax() - AnchorMin();
    size_ = SizeDelta();
    if (reach != Vec2{}) size_ += reach * ParentRect().Size();
    sizeIsStale_ = false;
  }
  return size_;
}

// Solves `Size` for the delta: 50 between anchors 0 and 1 in a parent of 200 stores -150. Between
// stretched anchors the size still follows later changes of the parent.
void Transform::SetSize(Vec2 size) { SetSizeDelta(size - (AnchorMax() - AnchorMin()) * ParentRect().Size()); }

Rect Transform::LocalRect() const {
  Vec2 size = Size(), low = -(size * Pivot());
  return {low.x, low.y, size.x, size.y};
}

std::array<Vec3, 4> Transform::WorldCorners() const {
  const Affine& world = World();
  Vec2 low = LocalRect().Low(), high = LocalRect().High();
  return {Vec3{world * low, worldZ_}, Vec3{world * Vec2{low.x, high.y}, worldZ_}, Vec3{world * high, worldZ_},
          Vec3{world * Vec2{high.x, low.y}, worldZ_}};
}

void Transform::CopyFrom(const Transform& other) {
  position_ = other.position_;
  rotation_ = other.rotation_;
  scale_ = other.scale_;
  // A source without a rectangle takes this one's away.
  rect_ = other.rect_ ? std::make_unique<RectPart>(*other.rect_) : nullptr;
  Resized();
}

// Below something stale all is stale already, since reading a child's place reads its parents' first. So a change costs
// its subtree once, however often it is repeated.
void Transform::Moved() {
  if (worldIsStale_) return;
  worldIsStale_ = true;
  for (Object* child : owner_.Children()) child->Place().Moved();
}

void Transform::Resized() {
  // Both must be stale to stop here: after a mere move, sizes below may still be fresh.
  if (worldIsStale_ && sizeIsStale_) return;
  worldIsStale_ = sizeIsStale_ = true;
  for (Object* child : owner_.Children()) child->Place().Resized();
}

}  // namespace quillon
