/*
 * Checks where a canvas stands, in which order its contents are drawn, which of them take taps,
 * and how groups and masks change a drawn entry. The tests build trees of objects from JSON,
 * change a component and look again. The draw list is a snapshot: Order gathers it afresh, and
 * entries read afterwards are those of the last gathering.
 */
#include "engine/draw/DrawList.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTest.h"

namespace quillon {
namespace {

class CanvasTest : public UiTest {
 protected:
  /// What is drawn, from back to front; what a finger would hit has a star.
  std::string Order() {
    list_.Gather();
    std::string names;
    for (const DrawList::Entry& entry : list_.Entries()) {
      names += entry.What->Owner().Name() + (entry.TakesTaps ? "* " : " ");
    }
    return names;
  }

  DrawList list_;
};

TEST_F(CanvasTest, FillsTheViewFromTheStart) {
  View::SetScreen({1000, 1000});
  View::LookAt({3, 4}, 8);
  Object& root = Build(R"({ "name": "Home", "at": [15.5, 0], "scale": 2, "children": [
    { "name": "Sheet", "Canvas": {}, "children": [
      { "name": "Corner", "rect": { "anchor": "topRight", "size": [10, 10] } } ] } ] })");
  Canvas& canvas = *root.GetInChildren<Canvas>();
  EXPECT_EQ(canvas.Place().Size(), (Vec2{2000, 2000}));
  Vec3 corner = root.FindChild("Sheet/Corner")->Place().Position();
  // The 8 is half the height of the view and the screen is square, so its top right corner lies at
  // (3 + 8, 4 + 8) = (11, 12). The place and scale of Home have no say in this.
  EXPECT_NEAR(corner.x, 11, 1e-3);
  EXPECT_NEAR(corner.y, 12, 1e-3);

  View::SetScreen({1125, 2000});
  View::LookAt({0, 0}, 10);
  canvas.Fit();
  EXPECT_EQ(canvas.Place().Size(), (Vec2{1125, 2000}));
  EXPECT_NEAR(canvas.Place().WorldCorners()[1].y, 10, 1e-3);
}

TEST_F(CanvasTest, StandsBeforeItsOwnCamera) {
  Object& root = Build(R"({ "name": "Level", "at": [15.5, 0], "children": [
    { "name": "Eye", "Camera": { "Size": 8 } },
    { "name": "Sheet", "Canvas": { "Camera": "Eye" } } ] })");
  const Transform& sheet = root.FindChild("Sheet")->Place();
  EXPECT_NEAR(sheet.Position().x, 15.5, 1e-3);
  EXPECT_NEAR(sheet.WorldCorners()[1].y, 8, 1e-3);
}

TEST_F(CanvasTest, SortsByPlaceInTheTreeUnlessLifted) {
  Object& root = Build(R"({ "name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [
    { "name": "a", "Image": {}, "children": [ { "name": "b", "Image": {} } ] },
    { "name": "lifted", "Canvas": { "Layer": "Popup" }, "Image": {} },
    { "name": "c", "Image": { "TakesTaps": false } } ] })");
  Canvas& lifted = *root.FindChild("lifted")->Get<Canvas>();
  EXPECT_EQ(Order(), "a* b* lifted c ");
  // Once it sorts for itself, the canvas is also out of reach of the root's receiver, so it has no
  // star until it gets its own.
  lifted.OverridesSorting = true;
  EXPECT_EQ(Order(), "a* b* c lifted ");
  lifted.Owner().Add<TapReceiver>();
  EXPECT_EQ(Order(), "a* b* c lifted* ");
  // The group on the root takes the star even from lifted, which has its own receiver and sorting.
  root.Add<CanvasGroup>().ReceivesTaps = false;
  EXPECT_EQ(Order(), "a b c lifted ");
  lifted.Remove();
  EXPECT_EQ(Order(), "a b lifted c ");
}

TEST_F(CanvasTest, GroupsFadeAndMasksClip) {
  Object& root = Build(R"({ "name": "Sheet", "Canvas": {}, "CanvasGroup": { "Alpha": 0.5 }, "children": [
    { "name": "window", "rect": { "anchor": "topLeft", "pivot": [0, 1], "size": [200, 100] }, "Mask": {}, "children": [
      { "name": "inner", "rect": { "anchor": "topLeft", "pivot": [0, 1], "at": [150, 0], "size": [100, 50] },
        "Mask": {}, "Image": {}, "CanvasGroup": { "Alpha": 0.5 }, "children": [
        { "name": "bubble", "Unmasked": {}, "Image": {} } ] } ] } ] })");
  Order();
  EXPECT_EQ(list_.Entries()[1].Clip, Everywhere);
  // The window ends at 200, so inner, which reaches from 150 to 250, is cut there. Both groups
  // count for the alpha: 0.5 * 0.5 = 0.25.
  EXPECT_EQ(list_.Entries()[0].Clip, (PixelRect{150, 0, 200, 50}));
  EXPECT_EQ(list_.Entries()[0].Alpha, 0.25f);
  root.FindChild("window")->Get<Mask>()->SetEnabled(false);
  Order();
  EXPECT_EQ(list_.Entries()[0].Clip, (PixelRect{150, 0, 250, 50}));
}

}  // namespace
}  // namespace quillon
