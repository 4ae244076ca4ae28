/*
 * Checks in which order things are drawn and where they land on the screen. Squares are put into
 * the world, a DrawList gathers and sorts them, and Order() turns the entries into a line of
 * names; the camera tests go on to draw items and compare positions in pixels. World, View and
 * Time are global, so each test starts from a reset view and clock and clears the world at its
 * end.
 */
#include <gtest/gtest.h>

#include <functional>

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"

namespace quillon {
namespace {

/// A coloured square.
class Square : public Drawable {
 public:
  void Draw(Brush& brush) override {
    brush.Items.push_back(ScaledPictures::Draw(Tint, {0, 0, 1, 1}, brush.ToPixels, brush.Clip));
  }
  // Must be the same unit square that Draw() fills.
  Rect LocalBounds() const override { return {0, 0, 1, 1}; }
};

/// A group that counts by the places in the tree, as canvases do.
class TreeGroup : public DrawFrame {
 public:
  SortingPlace At;
  void Apply(DrawScope& scope) const override {
    scope.Group = At;
    scope.IsCanvas = true;
    // Multiplied and not set, so that the alpha of groups inside each other adds up to their
    // product.
    scope.Alpha *= 0.5f;
  }
};

class DrawListTest : public testing::Test {
 protected:
  void SetUp() override { Time::Begin(std::make_shared<HandClock>()), View::Reset(); }
  void TearDown() override { World::Clear(), View::Reset(); }

  // The world owns the square; the reference is good until its object or component is removed.
  // Without a layer the square takes its place from what surrounds it.
  static Square& Put(std::string name, Object* parent, std::optional<SortingLayer> layer = {}, int order = 0) {
    Square& square = Object::Make(std::move(name), parent).Add<Square>();
    square.Layer = layer;
    square.Order = order;
    return square;
  }
  static std::string Order() {
    DrawList list;
    return Order(list);
  }
  // Gathers again into a list that may hold the result of an earlier call, which is how a test can
  // see whether changes are noticed.
  static std::string Order(DrawList& list) {
    list.Gather();
    std::string names;
    for (const DrawList::Entry& entry : list.Entries()) names += entry.What->Owner().Name() + " ";
    return names;
  }
};

TEST_F(DrawListTest, SortsByLayerThenOrderThenPlace) {
  // The order of -5 puts it before sparks in the same layer, which has 0, but not before anything
  // in a lower layer.
  Put("popup", nullptr, SortingLayer::Popup, -5);
  Put("tile2", nullptr, SortingLayer::Worldspace, 2);
  Put("tile1", nullptr, SortingLayer::Worldspace, 1);
  Put("tile1b", nullptr, SortingLayer::Worldspace, 1);
  Put("ground", nullptr);

  // The parts of a group stay together, whatever their own orders are.
  Object& group = Object::Make("group");
  // The group competes as a whole with order 1. It follows tile1 and tile1b, which have the same
  // order but were made earlier, and precedes tile2 with 2; 3 and 900 only sort body before face.
  SortingGroup& sorting = group.Add<SortingGroup>();
  sorting.Layer = SortingLayer::Worldspace;
  sorting.Order = 1;
  Put("face", &group, {}, 900);
  Put("body", &group, {}, 3);

  // In a canvas the tree counts, except for what has a layer of its own.
  Object& canvas = Object::Make("canvas");
  canvas.Add<TreeGroup>().At = {SortingLayer::Canvas, 0, 1};
  Square& panel = Put("panel", &canvas);
  Put("title", &panel.Owner());
  Put("sparks", &canvas, SortingLayer::Popup);
  // Moved to the front of its siblings, button is drawn before panel, although it was made last.
  Put("button", &canvas).Owner().SetSiblingIndex(0);
  EXPECT_EQ(Order(), "ground tile1 tile1b body face tile2 button panel title popup sparks ");

  // Takes sparks away too: a layer of its own changes where it is sorted, not whether its parent
  // hides it.
  canvas.SetActive(false);
  group.Destroy();
  EXPECT_EQ(Order(), "ground tile1 tile1b tile2 popup ") << "hidden and dying things are not drawn";
}

TEST_F(DrawListTest, NoticesEveryChange) {
  Object& canvas = Object::Make("canvas");
  canvas.Add<TreeGroup>().At = {SortingLayer::Canvas, 0, 1};
  Object& first = Put("first", &canvas).Owner();
  Square& second = Put("second", &canvas);
  Square& alone = Put("alone", nullptr);
  // The rows build on each other, and each order is the one expected after the change beside it.
  // Once alone hangs below second, for example, it is drawn right after it, and hiding second
  // hides both.
  struct {
    const char* Order;
    std::function<void()> Change;
  } changes[] = {
      {"alone first second ", [] {}},
      {"first second alone ", [&] { alone.Layer = SortingLayer::Popup; }},
      {"second first alone ", [&] { second.Owner().SetSiblingIndex(0); }},
      {"first alone ", [&] { second.SetEnabled(false); }},
      {"second first alone ", [&] { second.SetEnabled(true); }},
      {"second alone first ", [&] { alone.Layer = {}, alone.Owner().SetParent(&second.Owner()); }},
      {"first ", [&] { second.Owner().SetActive(false); }},
      {"first new ", [&] { Put("new", &canvas); }},
      {"new ", [&] { first.Get<Square>()->Remove(); }},
      {"", [&] { canvas.Destroy(); }},
  };
  // One list for all the changes, since a new one each time could not show a stale order.
  DrawList list;
  for (const auto& [order, change] : changes) {
    change();
    EXPECT_EQ(Order(list), order);
  }
}

TEST_F(DrawListTest, DrawsWhereTheCameraLooks) {
  View::SetScreen({720, 1280});
  Camera& home = Object::Make("home").Add<Camera>();
  Camera& board = Object::Make("board").Add<Camera>();
  board.Owner().Place().SetPosition({15.5, 0});
  board.Size = 8;
  board.Priority = 5;
  board.BlendSeconds = 1;
  Put("square", nullptr).Owner().Place().SetPosition({15.5, 0});

  // Gives the pixel where the corner of the square lands. The view has to be updated before the
  // list draws with it; at(0) throws if nothing was drawn.
  auto drawnAt = [] {
    Camera::UpdateView();
    DrawList list;
    list.Gather();
    ScaledPictures pictures;
    std::vector<DrawItem> items;
    list.Draw(pictures, items);
    return items.at(0).Place * Vec2{0, 0};
  };
  // No time has passed, so the glide of one second towards board has not begun to show. The view
  // is still centred on the origin at 64 pixels per unit.
  EXPECT_EQ(drawnAt(), Vec2(360 + 15.5f * 64, 640));
  home.Priority = 1;
  EXPECT_EQ(drawnAt(), Vec2(360 + 15.5f * 64, 640)) << "the view glides from where it was";
  // Two seconds are longer than the blend, so the view has arrived at board, where the square
  // stands in the middle of the screen. Size is half the height in units: 1280 / (2 * 8) gives 80
  // pixels per unit.
  Time::NextFrame(2);
  EXPECT_EQ(drawnAt(), Vec2(360, 640));
  EXPECT_EQ(View::Size(), 8);
  EXPECT_EQ(View::ToWorld({360 + 80, 640}), Vec2(16.5, 0));
  EXPECT_EQ(View::ToScreen({16.5, 0}), Vec2(440, 640));
}

TEST_F(DrawListTest, CanvasesShowAtLeastAPhonesWorth) {
  // The screen is scaled, keeping its shape, until it covers at least 1125 × 2000. For 1080 × 2400
  // the width decides: 1125 / 1080 makes the height 2500. For 1920 × 1000 the height does: a
  // factor of 2 gives 3840 × 2000.
  struct {
    Vec2 Screen, Canvas;
  } cases[] = {{{1125, 2000}, {1125, 2000}},
               {{720, 1280}, {1125, 2000}},
               {{1080, 2400}, {1125, 2500}},
               {{1920, 1000}, {3840, 2000}}};
  for (auto& c : cases) {
    View::SetScreen(c.Screen);
    EXPECT_EQ(View::CanvasSize(), c.Canvas) << c.Screen.x << " x " << c.Screen.y;
    // The canvas fills the height of the view, which is twice its size in world units.
    EXPECT_FLOAT_EQ(View::CanvasScale() * c.Canvas.y, 2 * View::Size());
  }
}

}  // namespace
}  // namespace quillon
