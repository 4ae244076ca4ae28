/*
 * Converts between camera, screen and world measures, and sorts or plays things that are drawn.
 * Camera sizes rest on the current screen size, while positions on the screen pass through View.
 * The rectangle methods start from the four world corners and rely on their fixed order. Nothing
 * is cached here, so results hold only until the screen, the camera or the transform changes.
 */
#include "framework/utils/UtilsScreen.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/scene/Object.h"
#include "framework/core/LogManager.h"

namespace quillon {

// Screen and cameras.

Vec2 UtilsScreen::GetCameraSize(const Camera& camera) {
  // Size is half the height shown: Size 5 on a screen twice as wide as high gives 20 by 10.
  // SetFixedCameraWidth is the inverse, and needs another call once the screen's shape changes.
  return {2 * camera.Size * ScreenAspectRatio(), 2 * camera.Size};
}

void UtilsScreen::SetFixedCameraWidth(Camera& camera, float units) { camera.Size = units * 0.5f / ScreenAspectRatio(); }

float UtilsScreen::PerUnitPixel(const Camera& camera) { return View::ScreenSize().y * 0.5f / camera.Size; }

// Stays 0 up to 200 lost pixels, then grows with them to at most 10: 205 gives 5, 300 gives 10.
float UtilsScreen::GetTopScreenMargin() { return std::clamp(GetUnusableAreaHeightTotal() - 200, 0.0f, 10.0f); }

static bool HasCamera() {
  if (Camera::Main()) return true;
  LogManager::LogAll("ScreenToWorldSpaceHeight: Main camera is null. Returning 0.");
  return false;
}

float UtilsScreen::ScreenToWorldSpaceHeight(float height) {
  // Taking the difference of two points cancels where the camera stands, leaving a pure length.
  // The bottom coordinate below keeps that position.
  return HasCamera() ? (View::ToWorld({0, height}) - View::ToWorld({0, 0})).Length() : 0;
}

float UtilsScreen::ScreenToWorldSpaceBottomCoordinate(const Rect& rect) {
  return HasCamera() ? View::ToWorld({0, rect.y}).y : 0;
}

// Where a rectangle lies.

Vec2 UtilsScreen::GetWorldCenter(const Transform& rect) {
  const Corners corners = rect.WorldCorners();
  // Takes x from the bottom corners and y from the left ones, which is the centre as long as the
  // edges run along the world's axes.
  return {(corners[0].x + corners[3].x) / 2, (corners[0].y + corners[1].y) / 2};
}

Rect UtilsScreen::GetWorldRect(const Transform& rect) {
  const Corners corners = rect.WorldCorners();
  return {corners[0].x, corners[0].y, std::abs(corners[3].x - corners[0].x), std::abs(corners[1].y - corners[0].y)};
}

int UtilsScreen::CountCornersVisibleFrom(const Transform& rect) {
  return CountCornersVisibleFrom(rect, {0, 0, View::ScreenSize().x, View::ScreenSize().y});
}

int UtilsScreen::CountCornersVisibleFrom(const Transform& rect, const Rect& bounds) {
  return int(std::ranges::count_if(rect.WorldCorners(),
                                   [&](Vec3 corner) { return bounds.Contains(View::ToScreen(corner.Flat())); }));
}

Rect UtilsScreen::RectTransformToScreenSpace(const Transform& rect, Decimals decimals) {
  const Corners corners = rect.WorldCorners();
  auto toScreen = [&](Vec3 corner) {
    const Vec2 point = View::ToScreen(corner.Flat());
    // Each corner is cut before the size is taken, so edges at 10.6 and 20.4 give 10 to 20 and a
    // width of 10, not 9.
    return decimals == Decimals::Cut ? Vec2{std::trunc(point.x), std::trunc(point.y)} : point;
  };
  return Rect::FromCorners(toScreen(corners[0]), toScreen(corners[2]));
}

Transform* UtilsScreen::GetRectTransform(Object& object) { return GetRectTransform(&object.Place()); }

void UtilsScreen::SetRotation(Transform& place, float angle) {
  // World minus local angle leaves what the parents add. At 50 in the world and 20 locally they
  // add 30, so a wanted 90 is set as 60 locally.
  const float parentAngle = place.WorldRotation() - place.LocalRotation().z;
  place.SetLocalRotation({0, 0, angle - parentAngle});
}

// Pictures and effects.

std::pair<Vec3, Vec3> UtilsScreen::SpriteLocalToWorld(const Transform& place, const Sprite& sprite, float scale) {
  const Vec3 extents = sprite.Size / (2 * SpriteRenderer::UnitsToAWorldUnit);
  return {place.Position() - extents * scale, place.Position() + extents * scale};
}

Task<> UtilsScreen::PlayAndWaitForFinish(Ref<ParticleSystem> particleSystem) {
  particleSystem->Play();
  // The effect may be destroyed during the wait, so the reference is tested before it is asked;
  // either way the wait ends.
  co_await Until([particleSystem] { return !particleSystem || !particleSystem->IsPlaying(); });
}

std::vector<Object*> UtilsScreen::OrderRaycastBySorting(const std::vector<Object*>& hits, HitOrder order) {
  std::multimap<std::int32_t, Object*> byOrder;  // equal ones stay as they came
  for (Object* hit : hits) {
    // Null hits and objects without a SortingGroup are dropped here.
    if (const SortingGroup* group = hit ? hit->Get<SortingGroup>() : nullptr) byOrder.emplace(group->Order, hit);
  }
  std::vector<Object*> ordered;
  for (const auto& [place, hit] : byOrder) ordered.push_back(hit);
  // Reversing turns equal ones round as well: a, b, c with orders 2, 1, 2 come out as b, a, c or
  // as c, a, b.
  if (order == HitOrder::TopToBottom) std::ranges::reverse(ordered);
  return ordered;
}

}  // namespace quillon
