/*
 * Checks how UtilsScreen converts between pixels and world units, finds edges and visible corners,
 * changes single coordinates and orders hits. The fixture fixes a view of 100 pixels to a unit,
 * and MakeRect places rectangles by pixel, so expected values follow from dividing by 100. Camera
 * tests add a Camera of the same size, as those helpers look at cameras and not at the View. The
 * effect test steps the game by hand to see when a waiting task ends.
 */
#include "engine/draw/Camera.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/scene/Object.h"
#include "framework/utils/UtilsScreen.h"
#include "framework/utils/UtilsTest.h"

namespace quillon {
namespace {

/// A screen of 800 × 1000 pixels, 100 to a world unit, with the world's origin in its middle.
class UtilsScreenTest : public UtilsTest {
 protected:
  UtilsScreenTest() {
    View::SetScreen({800, 1000});
    // The 5 is half the height: 10 units over 1000 pixels give the 100 pixels to a unit that
    // MakeRect divides by.
    View::LookAt({0, 0}, 5);
  }

  /// A rectangle in the world, with its lower left corner at that pixel.
  static Transform& MakeRect(Vec2 pixel, Vec2 size) {
    Transform& rect = Object::Make("rect").Place();
    rect.AddRect();
    // With the pivot in the lower left corner, the position set below is that corner.
    rect.SetPivot({0, 0});
    rect.SetSizeDelta(size / 100);
    rect.SetPosition(View::ToWorld(pixel));
    return rect;
  }
};

}  // namespace

TEST_F(UtilsScreenTest, KeepsAFewPixelsFromLargeNotches) {
  // The margin is what goes beyond 200 pixels, up to 10: 205 gives 5, and 240 gives 10, not 40.
  // The height counts all that is unusable, including the 20 pixels at the bottom.
  for (const auto& [unusable, margin] : {std::pair(150.f, 0.f), {200, 0}, {205, 5}, {240, 10}}) {
    View::SetScreen({800, 1000}, {0, 20, 800, 1000 - unusable});
    EXPECT_EQ(UtilsScreen::GetNotchHeight(), unusable);
    EXPECT_EQ(UtilsScreen::GetTopScreenMargin(), margin) << unusable;
  }
}

TEST_F(UtilsScreenTest, MeasuresTheWorldThroughCameras) {
  const Rect banner{0, 100, 800, 50};
  {
    const LogCapture log;
    // With no camera to measure by, each call answers 0 and logs one line.
    EXPECT_EQ(UtilsScreen::ScreenToWorldSpaceHeight(banner), 0);
    EXPECT_EQ(UtilsScreen::ScreenToWorldSpaceHeight(50.f), 0);
    EXPECT_EQ(UtilsScreen::ScreenToWorldSpaceBottomCoordinate(banner), 0);
    EXPECT_EQ(log.Lines(LogLevel::Info).size(), 3u);
  }
  Camera& camera = Object::Make("camera").Add<Camera>();
  camera.Size = 5;
  EXPECT_FLOAT_EQ(UtilsScreen::ScreenToWorldSpaceHeight(banner), 0.5f);
  EXPECT_FLOAT_EQ(UtilsScreen::ScreenToWorldSpaceBottomCoordinate(banner), -4);
  EXPECT_EQ(UtilsScreen::GetCameraSize(camera), (Vec2{8, 10}));
  EXPECT_EQ(UtilsScreen::PerUnitPixel(camera), 100);
  // Changes the camera's Size to fit the width: at 800 to 1000 pixels, 4 units across mean 5 units
  // of height, half of which is 2.5.
  UtilsScreen::SetFixedCameraWidth(camera, 4);
  EXPECT_FLOAT_EQ(UtilsScreen::GetCameraSize(camera).x, 4);
}

TEST_F(UtilsScreenTest, CountsVisibleCorners) {
  // The left and lower screen edges belong to the screen, the right and upper ones don't. At -100
  // the right corners lie on x = 0 and count, while at 700, 900 only the lower left corner does.
  const struct {
    Vec2 Pixel;
    int Corners;
  } cases[] = {
      {{0, 0}, 4}, {{-50, -50}, 1}, {{-50, 10}, 2}, {{700, 900}, 1}, {{699, 899}, 4}, {{800, 0}, 0}, {{-100, 0}, 2},
  };
  for (const auto& [pixel, corners] : cases) {
    const Transform& rect = MakeRect(pixel, {100, 100});
    EXPECT_EQ(UtilsScreen::CountCornersVisibleFrom(rect), corners) << pixel.x << ", " << pixel.y;
    EXPECT_EQ(UtilsScreen::IsVisibleFrom(rect), corners > 0);
    EXPECT_EQ(UtilsScreen::IsFullyVisibleFrom(rect), corners == 4);
  }
  // Only corners are tested, so a rectangle that covers the whole area without a corner inside it
  // isn't visible.
  EXPECT_FALSE(UtilsScreen::IsVisibleFrom(MakeRect({0, 0}, {100, 100}), {10, 10, 50, 50}));

  const Rect cut =
      UtilsScreen::RectTransformToScreenSpace(MakeRect({10.9f, -0.5f}, {100, 20}), UtilsScreen::Decimals::Cut);
  // The edges are cut toward zero, not the size: -0.5 becomes 0 and 19.5 becomes 19, so the height
  // is 19 although the rectangle is 20 high.
  EXPECT_EQ(cut, (Rect{10, 0, 100, 19}));
}

TEST_F(UtilsScreenTest, FindsEdgesInTheWorld) {
  Transform& rect = MakeRect({400, 500}, {200, 100});
  rect.SetLocalScale(2);
  EXPECT_EQ(UtilsScreen::GetWorldRect(rect), (Rect{0, 0, 4, 2}));
  EXPECT_EQ(UtilsScreen::GetWorldCenter(rect), (Vec2{2, 1}));
  EXPECT_EQ(UtilsScreen::GetWorldTopLeft(rect), (Vec2{0, 2}));
  EXPECT_EQ(UtilsScreen::GetWorldBottomRight(rect), (Vec2{4, 0}));

  // Moves the position along with the pivot, from (0, 0) to (4, 2), so that the rectangle stays
  // where it is.
  UtilsScreen::SetPivot(&rect, {1, 1});
  EXPECT_EQ(UtilsScreen::GetWorldRect(rect), (Rect{0, 0, 4, 2}));
  EXPECT_EQ(rect.Position(), Vec3(4, 2));
  EXPECT_EQ(UtilsScreen::GetRectTransform(&rect), &rect);
  EXPECT_EQ(UtilsScreen::GetRectTransform(Object::Make("plain")), nullptr);

  Sprite tile;
  tile.Size = {100, 200};
  // The tile of 1 × 2 units grows by 3 to 3 × 6 around the position (4, 2). The rectangle's own
  // scale of 2 plays no part.
  const auto [low, high] = UtilsScreen::SpriteLocalToWorld(rect, tile, 3);
  EXPECT_EQ(low, Vec3(2.5f, -1));
  EXPECT_EQ(high, Vec3(5.5f, 5));
}

TEST_F(UtilsScreenTest, SetsOneThingAndLeavesTheOthers) {
  Object& parent = Object::Make("parent");
  parent.Place().AddRect();
  parent.Place().SetSizeDelta({100, 100});
  Transform& rect = Object::Make("child", &parent).Place();
  rect.AddRect();
  // Zero offsets stretch the child over its parent, so the margins below shrink it: 100 - 1 - 3 =
  // 96 wide and 100 - 2 - 4 = 94 high.
  UtilsScreen::SetAnchorOffset(rect, 0, 0, 0, 0);
  UtilsScreen::SetLeftTopRightBottom(rect, 1, 2, 3, 4);
  EXPECT_EQ(rect.Size(), (Vec2{96, 94}));
  UtilsScreen::SetRight(rect, 10);
  UtilsScreen::SetTop(rect, 20);
  EXPECT_EQ(rect.OffsetMin(), (Vec2{1, 4}));
  EXPECT_EQ(rect.OffsetMax(), (Vec2{-10, -20}));
  UtilsScreen::SetRightAnchorOffset(rect, 0.25f);
  EXPECT_EQ(rect.AnchorMax(), (Vec2{0.75f, 1}));
  EXPECT_EQ(rect.AnchorMin(), (Vec2{0, 0}));

  Transform& place = Object::Make("tile").Place();
  UtilsScreen::SetXYZ(place, 1, 2, 3);
  UtilsScreen::SetX(place, 4);
  UtilsScreen::SetZ(place, 5);
  // Takes only y and z from the vector; its 9 is ignored.
  UtilsScreen::SetYZ(place, {9, 6, 7});
  UtilsScreen::IncX(place, 1);
  EXPECT_EQ(place.Position(), Vec3(5, 6, 7));
  UtilsScreen::SetScaleY(place, 3);
  EXPECT_EQ(place.LocalScale(), Vec3(1, 3, 1));

  parent.Place().SetLocalRotation({0, 0, 30});
  // The angle is meant in the world, so the parent's 30 degrees must not be added to it.
  UtilsScreen::SetRotation(rect, 90);
  EXPECT_NEAR(rect.WorldRotation(), 90, 1e-3);

  SpriteRenderer& tile = Object::Make("tile").Add<SpriteRenderer>();
  tile.Tint = {0.5f, 0.25f, 1, 1};
  UtilsScreen::SetAlpha(tile, 0.5f);
  EXPECT_EQ(tile.Tint, (Color{0.5f, 0.25f, 1, 0.5f}));
}

TEST_F(UtilsScreenTest, WaitsForAnEffect) {
  ParticleSystem& sparks = Object::Make("sparks").Add<ParticleSystem>();
  sparks.Emitter = std::make_shared<ParticleEmitter>();
  sparks.Emitter->Bursts.emplace_back();
  sparks.Emitter->Life = {1, 1};
  const Task<> whole = UtilsScreen::PlayAndWaitForFinish(&sparks);
  Game.Step(0.5);
  EXPECT_TRUE(whole.IsRunning());
  Game.Step(1.1);
  // A further short frame lets the task notice that the last particle, which lives for 1 s, has
  // gone.
  Game.Step(0.02);
  EXPECT_TRUE(whole.IsDone());

  const Task<> cut = UtilsScreen::PlayAndWaitForFinish(&sparks);
  Game.Step(0.5);
  EXPECT_TRUE(cut.IsRunning());
  // The task must end with its effect; otherwise whoever awaits it would wait forever.
  sparks.Owner().Destroy();
  Game.Step(0.02);
  Game.Step(0.02);
  EXPECT_TRUE(cut.IsDone());
}

TEST_F(UtilsScreenTest, OrdersWhatIsUnderTheFinger) {
  std::vector<Object*> hits{nullptr, &Object::Make("unsorted")};
  for (const int order : {3, 1, 3}) {
    hits.push_back(&Object::Make("tile"));
    hits.back()->Add<SortingGroup>().Order = order;
  }
  Object *first = hits[2], *second = hits[3], *third = hits[4];
  using Order = UtilsScreen::HitOrder;
  // Null entries and objects without a SortingGroup drop out. Equal orders keep their sequence
  // from bottom to top, and the other way is the exact reverse, so third comes before first.
  EXPECT_EQ(UtilsScreen::OrderRaycastBySorting(hits, Order::BottomToTop), (std::vector{second, first, third}));
  EXPECT_EQ(UtilsScreen::OrderRaycastBySorting(hits, Order::TopToBottom), (std::vector{third, first, second}));
}

TEST_F(UtilsScreenTest, EachSetterChangesItsOwnCoordinate) {
  // Each setter gets 7 on a child at (1, 2, 3) whose parent stands at (10, 10, 10). World setters
  // show the parent's share: SetY to 7 leaves a local y of 7 - 10 = -3.
  const struct {
    void (*Set)(Transform&, float);
    Vec3 Place;
    Vec3 Scale{1, 1, 1};
  } cases[] = {
      {UtilsScreen::SetY, {1, -3, 3}},
      {UtilsScreen::IncY, {1, 9, 3}},
      {UtilsScreen::IncZ, {1, 2, 10}},
      {UtilsScreen::SetLocalX, {7, 2, 3}},
      {UtilsScreen::SetLocalY, {1, 7, 3}},
      {UtilsScreen::IncLocalY, {1, 9, 3}},
      {UtilsScreen::IncLocalZ, {1, 2, 10}},
      {UtilsScreen::SetScaleX, {1, 2, 3}, {7, 1, 1}},
      {UtilsScreen::SetScaleZ, {1, 2, 3}, {1, 1, 7}},
  };
  Object& parent = Object::Make("parent");
  parent.Place().SetPosition({10, 10, 10});
  for (const auto& c : cases) {
    Transform& place = Object::Make("child", &parent).Place();
    place.SetLocalPosition({1, 2, 3});
    c.Set(place, 7);
    EXPECT_EQ(place.LocalPosition(), c.Place) << &c - cases;
    EXPECT_EQ(place.LocalScale(), c.Scale) << &c - cases;
  }
}

}  // namespace quillon
