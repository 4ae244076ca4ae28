#pragma once
#include <array>
#include <utility>
#include <vector>

#include "engine/core/Task.h"
#include "engine/draw/HasColor.h"
#include "engine/draw/View.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace quillon {

class Camera;
class ParticleSystem;
struct Sprite;

/// Measures of the screen and of what lies on it, and setters for single coordinates. The game
/// calls a third of them.
///
/// Screen points are pixels from the bottom left. All cameras look through the one `View`, so that what asks for
/// screen points takes no camera.
class UtilsScreen {
 public:
  // Screen and cameras.
  /// The width and height of the world that a camera shows.
  static Vec2 GetCameraSize(const Camera& camera);
  /// Has the camera show exactly so many world units from side to side.
  static void SetFixedCameraWidth(Camera& camera, float units);
  static float ScreenAspectRatio() { return View::ScreenSize().x / View::ScreenSize().y; }
  /// Pixels to a world unit.
  static float PerUnitPixel(const Camera& camera);
  /// The pixels above and below the safe area together.
  static float GetUnusableAreaHeightTotal() { return View::ScreenSize().y - View::SafeArea().height; }
  static float GetNotchHeight() { return GetUnusableAreaHeightTotal(); }
  /// A few pixels more of distance from the top, on screens that lose much to notches.
  static float GetTopScreenMargin();
  // From the screen to the world; 0, with a line in the log, while there is no camera.
  static float ScreenToWorldSpaceHeight(float height);
  static float ScreenToWorldSpaceHeight(const Rect& rect) { return ScreenToWorldSpaceHeight(rect.height); }
  static float ScreenToWorldSpaceBottomCoordinate(const Rect& rect);

  // Where a rectangle lies in the world. Corners: bottom left, top left, top right, bottom right.
  using Corners = std::array<Vec3, 4>;
  static Corners GetWorldPositionCorners(const Transform& rect) { return rect.WorldCorners(); }
  static Vec3 GetWorldPositionCenter(const Transform& rect) { return GetWorldCenter(rect); }
  static Vec2 GetWorldCenter(const Transform& rect);
  static float GetWorldUnitWidth(const Transform& rect) { return GetWorldRect(rect).width; }
  static float GetWorldUnitHeight(const Transform& rect) { return GetWorldRect(rect).height; }
  static float GetWorldLeft(const Transform& rect) { return rect.WorldCorners()[0].x; }
  static float GetWorldRight(const Transform& rect) { return rect.WorldCorners()[2].x; }
  static float GetWorldTop(const Transform& rect) { return rect.WorldCorners()[1].y; }
  static float GetWorldBottom(const Transform& rect) { return rect.WorldCorners()[0].y; }
  static Vec2 GetWorldTopLeft(const Transform& rect) { return {GetWorldLeft(rect), GetWorldTop(rect)}; }
  static Vec2 GetWorldTopRight(const Transform& rect) { return {GetWorldRight(rect), GetWorldTop(rect)}; }
  static Vec2 GetWorldBottomLeft(const Transform& rect) { return {GetWorldLeft(rect), GetWorldBottom(rect)}; }
  static Vec2 GetWorldBottomRight(const Transform& rect) { return {GetWorldRight(rect), GetWorldBottom(rect)}; }
  static Rect GetWorldRect(const Transform& rect);

  // How much of a rectangle can be seen, on the whole screen or in a part of it.
  static int CountCornersVisibleFrom(const Transform& rect);
  static int CountCornersVisibleFrom(const Transform& rect, const Rect& bounds);
  static bool IsFullyVisibleFrom(const Transform& rect) { return CountCornersVisibleFrom(rect) == 4; }
  static bool IsVisibleFrom(const Transform& rect) { return CountCornersVisibleFrom(rect) > 0; }
  static bool IsVisibleFrom(const Transform& rect, const Rect& bounds) {
    return CountCornersVisibleFrom(rect, bounds) > 0;
  }
  enum class Decimals { Kept, Cut };
  static Rect RectTransformToScreenSpace(const Transform& rect, Decimals decimals = Decimals::Kept);

  // The distances of a rectangle's edges from its anchors, inwards.
  static float GetLeft(const Transform& rect) { return rect.OffsetMin().x; }
  static float GetBottom(const Transform& rect) { return rect.OffsetMin().y; }
  static float GetRight(const Transform& rect) { return -rect.OffsetMax().x; }
  static float GetTop(const Transform& rect) { return -rect.OffsetMax().y; }
  static void SetLeft(Transform& rect, float left) { rect.SetOffsets({left, GetBottom(rect)}, rect.OffsetMax()); }
  static void SetBottom(Transform& rect, float bottom) { rect.SetOffsets({GetLeft(rect), bottom}, rect.OffsetMax()); }
  static void SetRight(Transform& rect, float right) { rect.SetOffsets(rect.OffsetMin(), {-right, -GetTop(rect)}); }
  static void SetTop(Transform& rect, float top) { rect.SetOffsets(rect.OffsetMin(), {-GetRight(rect), -top}); }
  static void SetLeftTopRightBottom(Transform& rect, float left, float top, float right, float bottom) {
    rect.SetOffsets({left, bottom}, {-right, -top});
  }

  // A rectangle's place and size.
  static void SetPosX(Transform& rect, float x) { SetPosXY(rect, x, rect.AnchoredPosition().y); }
  static void SetPosY(Transform& rect, float y) { SetPosXY(rect, rect.AnchoredPosition().x, y); }
  static void SetPosXY(Transform& rect, float x, float y) { rect.SetAnchoredPosition({x, y}); }
  static void SetWidth(Transform& rect, float width) { SetWidthHeight(rect, width, rect.SizeDelta().y); }
  static void SetHeight(Transform& rect, float height) { SetWidthHeight(rect, rect.SizeDelta().x, height); }
  static void SetWidthHeight(Transform& rect, float width, float height) { rect.SetSizeDelta({width, height}); }
  static float GetWidth(const Transform& rect) { return rect.Size().x; }
  static float GetHeight(const Transform& rect) { return rect.Size().y; }
  static void SetPosAndSize(Transform& rect, float x, float y, float width, float height) {
    SetPosXY(rect, x, y);
    SetWidthHeight(rect, width, height);
  }

  // How far the anchors stand inside the parent, from 0 to 1.
  static void SetLeftAnchorOffset(Transform& rect, float share) {
    rect.SetAnchors({share, rect.AnchorMin().y}, rect.AnchorMax());
  }
  static void SetBottomAnchorOffset(Transform& rect, float share) {
    rect.SetAnchors({rect.AnchorMin().x, share}, rect.AnchorMax());
  }
  static void SetRightAnchorOffset(Transform& rect, float share) {
    rect.SetAnchors(rect.AnchorMin(), {1 - share, rect.AnchorMax().y});
  }
  static void SetTopAnchorOffset(Transform& rect, float share) {
    rect.SetAnchors(rect.AnchorMin(), {rect.AnchorMax().x, 1 - share});
  }
  static void SetAnchorOffset(Transform& rect, float left, float top, float right, float bottom) {
    rect.SetAnchors({left, bottom}, {1 - right, 1 - top});
  }
  /// Leaves the rectangle where it is; does nothing without one.
  static void SetPivot(Transform* rect, Vec2 pivot) {
    if (rect) rect->SetPivotInPlace(pivot);
  }

  /// None for things without a rectangle.
  static Transform* GetRectTransform(Transform* place) { return place && place->HasRect() ? place : nullptr; }
  static Transform* GetRectTransform(const Component& component) { return GetRectTransform(&component.Place()); }
  static Transform* GetRectTransform(Object& object);

  // Single coordinates in the world.
  static void SetXYZ(Transform& place, float x, float y, float z) { place.SetPosition({x, y, z}); }
  static void SetXY(Transform& place, float x, float y) { SetXYZ(place, x, y, place.Position().z); }
  static void SetXZ(Transform& place, float x, float z) { SetXYZ(place, x, place.Position().y, z); }
  static void SetYZ(Transform& place, float y, float z) { SetXYZ(place, place.Position().x, y, z); }
  static void SetXY(Transform& place, Vec3 to) { SetXY(place, to.x, to.y); }
  static void SetXZ(Transform& place, Vec3 to) { SetXZ(place, to.x, to.z); }
  static void SetYZ(Transform& place, Vec3 to) { SetYZ(place, to.y, to.z); }
  static void SetX(Transform& place, float x) { SetXY(place, x, place.Position().y); }
  static void SetY(Transform& place, float y) { SetXY(place, place.Position().x, y); }
  static void SetZ(Transform& place, float z) { SetXZ(place, place.Position().x, z); }
  static void IncX(Transform& place, float x) { place.SetPosition(place.Position() + Vec3(x, 0)); }
  static void IncY(Transform& place, float y) { place.SetPosition(place.Position() + Vec3(0, y)); }
  static void IncZ(Transform& place, float z) { place.SetPosition(place.Position() + Vec3(0, 0, z)); }

  // The same beside the parent.
  static void SetLocalXYZ(Transform& place, float x, float y, float z) { place.SetLocalPosition({x, y, z}); }
  static void SetLocalXY(Transform& place, float x, float y) { SetLocalXYZ(place, x, y, place.LocalPosition().z); }
  static void SetLocalXZ(Transform& place, float x, float z) { SetLocalXYZ(place, x, place.LocalPosition().y, z); }
  static void SetLocalYZ(Transform& place, float y, float z) { SetLocalXYZ(place, place.LocalPosition().x, y, z); }
  static void SetLocalXY(Transform& place, Vec3 to) { SetLocalXY(place, to.x, to.y); }
  static void SetLocalXZ(Transform& place, Vec3 to) { SetLocalXZ(place, to.x, to.z); }
  static void SetLocalYZ(Transform& place, Vec3 to) { SetLocalYZ(place, to.y, to.z); }
  static void SetLocalX(Transform& place, float x) { SetLocalXY(place, x, place.LocalPosition().y); }
  static void SetLocalY(Transform& place, float y) { SetLocalXY(place, place.LocalPosition().x, y); }
  static void SetLocalZ(Transform& place, float z) { SetLocalXZ(place, place.LocalPosition().x, z); }
  static void IncLocalX(Transform& place, float x) { place.SetLocalPosition(place.LocalPosition() + Vec3(x, 0)); }
  static void IncLocalY(Transform& place, float y) { place.SetLocalPosition(place.LocalPosition() + Vec3(0, y)); }
  static void IncLocalZ(Transform& place, float z) { place.SetLocalPosition(place.LocalPosition() + Vec3(0, 0, z)); }

  static void SetScale(Transform& place, float scale) { place.SetLocalScale(scale); }
  static void SetScaleX(Transform& place, float x) {
    place.SetLocalScale({x, place.LocalScale().y, place.LocalScale().z});
  }
  static void SetScaleY(Transform& place, float y) {
    place.SetLocalScale({place.LocalScale().x, y, place.LocalScale().z});
  }
  static void SetScaleZ(Transform& place, float z) {
    place.SetLocalScale({place.LocalScale().x, place.LocalScale().y, z});
  }
  /// Turns it to that many degrees in the world, however its parents are turned.
  static void SetRotation(Transform& place, float angle);

  static Color SetAlpha(Color color, float alpha) { return color.WithAlpha(alpha); }
  static void SetAlpha(HasColor& thing, float alpha) { thing.SetColor(thing.GetColor().WithAlpha(alpha)); }

  /// The lower left and upper right corner of a picture that stands there, `scale` times as large as it was drawn.
  static std::pair<Vec3, Vec3> SpriteLocalToWorld(const Transform& place, const Sprite& sprite, float scale);

  /// Ends with the effect, in the first frame that doesn't see it play.
  static Task<> PlayAndWaitForFinish(Ref<ParticleSystem> particleSystem);

  enum class HitOrder { BottomToTop, TopToBottom };
  /// Those of the things under a finger that are sorted as groups, in the order in which they are drawn, or the other
  /// way round.
  static std::vector<Object*> OrderRaycastBySorting(const std::vector<Object*>& hits, HitOrder order);

  static bool IsHSVEffectEnabled() { return true; }
};

}  // namespace quillon
