/*
 * Builds small trees from JSON, lets the layout work and compares where children end up and how
 * large they are. Sizes are followed up from a text to its fitted parent, and the width back down
 * to the text. Other tests check that a group leaves its children alone while nothing changes, and
 * that a template can be measured without a pass. Changes made by a test show in the places only
 * after LayoutPass has run.
 */
#include "engine/core/Text.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiTest.h"
#include "engine/ui/arranging/LayoutGroup.h"

namespace quillon {
namespace {

class LayoutGroupTest : public UiTest {
 protected:
  /// Each child's left and top edge within its parent, and its size: "0,10 100x50".
  static std::string Places(const Object& parent) {
    std::string places;
    Rect outer = parent.Place().LocalRect();
    for (const Object* child : parent.Children()) {
      Rect inner = child->Place().LocalRect();
      // LocalRect counts from the pivot, so adding the position gives the same corner whatever the
      // pivot is. As y grows upwards, the distance from the top is the outer top edge less this
      // corner.
      Vec2 corner = child->Place().LocalPosition().Flat() + Vec2{inner.x, inner.y + inner.height};
      if (!places.empty()) places += ", ";
      places += JoinText(std::lround(corner.x - outer.x), ",", std::lround(outer.y + outer.height - corner.y), " ",
                         std::lround(inner.width), "x", std::lround(inner.height));
    }
    return places;
  }
};

TEST_F(LayoutGroupTest, PutsChildrenInOrder) {
  struct Case {
    const char *Group, *Expected;
  };
  // Three children, of which the middle one would like more room, and takes what is left over.
  for (const Case& c : {
           Case{R"("HorizontalGroup": { "Spacing": 10, "Padding": { "Left": 5, "Top": 7 } })",
                "5,7 40x20, 55,7 50x30, 115,7 40x20"},
           Case{R"("HorizontalGroup": { "Horizontal": "Center", "Vertical": "Middle" })",
                "85,40 40x20, 125,35 50x30, 175,40 40x20"},
           Case{R"("HorizontalGroup": { "Horizontal": "Right", "Vertical": "Bottom", "IsReversed": true })",
                "260,80 40x20, 210,70 50x30, 170,80 40x20"},
           Case{R"("HorizontalGroup": { "ControlsWidth": true })", "0,0 40x20, 40,0 220x30, 260,0 40x20"},
           Case{R"("HorizontalGroup": { "ControlsWidth": true, "Padding": { "Right": 150 } })",
                "0,0 40x20, 40,0 70x30, 110,0 40x20"},
           Case{R"("VerticalGroup": { "Spacing": 2, "ControlsWidth": true, "Horizontal": "Center" })",
                "130,0 40x20, 0,22 300x30, 130,54 40x20"},
           Case{R"("GridGroup": { "Columns": 2, "CellSize": [30, 10], "Spacing": [4, 5], "Horizontal": "Right" })",
                "236,0 30x10, 270,0 30x10, 236,15 30x10"},
           Case{R"("GridGroup": { "Rows": 2, "CellSize": [30, 10] })", "0,0 30x10, 0,10 30x10, 30,0 30x10"},
           Case{R"("GridGroup": { "CellSize": [140, 10], "Spacing": [20, 0] })",
                "0,0 140x10, 160,0 140x10, 0,10 140x10"},
       }) {
    Object& group = Build(JoinText(R"({ "name": "Group", "rect": { "size": [300, 100] }, )", c.Group, R"(, "children": [
      { "name": "a", "rect": { "size": [40, 20], "anchor": "center", "pivot": [0.3, 0.8] } },
      { "name": "b", "rect": { "size": [50, 30] },
        "LayoutElement": { "MinWidth": 60, "PreferredWidth": 100, "FlexibleWidth": 1 } },
      { "name": "c", "rect": { "size": [40, 20], "anchor": "bottomRight" } },
      { "name": "off", "active": false },
      { "name": "free", "rect": { "size": [1, 1], "anchor": "topLeft", "pivot": [0, 1] },
        "LayoutElement": { "IgnoresLayout": true } } ] })"));
    LayoutPass::Run();
    // The end is the same in each case, because the inactive child and the one that ignores the
    // layout are not moved.
    EXPECT_EQ(Places(group), JoinText(c.Expected, ", 150,50 0x0, 0,0 1x1")) << c.Group;
  }
}

TEST_F(LayoutGroupTest, FollowsWhatItsChildrenSay) {
  Object& bubble = Build(R"({ "name": "Bubble", "rect": { "size": [0, 0] }, "ContentSizeFitter": { "FitsWidth": true },
    "VerticalGroup": { "ControlsWidth": true, "ControlsHeight": true, "Padding": { "Left": 10, "Right": 10 } },
    "children": [
      { "name": "Row", "HorizontalGroup": { "ControlsWidth": true, "ControlsHeight": true }, "children": [
        { "name": "Label", "Text": { "Content": "four", "Size": 10 } },
        { "name": "Icon", "rect": { "size": [20, 20] } } ] } ] })");
  Text& label = *bubble.FindChild("Row/Label")->Get<Text>();
  LayoutPass::Run();
  // Letters of size 10 are 6 wide: 24 for the word, 20 for the icon and 20 of padding. The icon is
  // higher than a single line of 12.
  EXPECT_EQ(bubble.Place().Size(), (Vec2{64, 20}));
  label.SetContent("four<br>letters");
  LayoutPass::Run();
  // The longer line counts, 7 letters or 42, and two lines of 12 are now higher than the icon.
  EXPECT_EQ(bubble.Place().Size(), (Vec2{82, 24}));

  // The height of a text follows the width that it got.
  bubble.Get<ContentSizeFitter>()->FitsWidth = false;
  bubble.Place().SetSize({70, 0});
  label.SetContent("four more");
  LayoutPass::Run();
  // Of 70, padding and icon leave 30, too little for nine letters, so the text breaks into two
  // lines.
  EXPECT_EQ(label.Place().Size(), (Vec2{30, 24}));
  EXPECT_EQ(bubble.Place().Size(), (Vec2{70, 24}));
}

TEST_F(LayoutGroupTest, LeavesChildrenToOthersWhileNothingChanges) {
  Object& group = Build(R"({ "name": "Group", "rect": { "size": [100, 10] }, "HorizontalGroup": {}, "children": [
    { "name": "a", "rect": { "size": [10, 10] } }, { "name": "b", "rect": { "size": [10, 10] } } ] })");
  Transform& b = group.FindChild("b")->Place();
  LayoutPass::Run();
  b.SetAnchoredPosition({50, -5});
  LayoutPass::Run();
  EXPECT_EQ(b.AnchoredPosition(), (Vec2{50, -5}));
  group.FindChild("a")->SetActive(false);
  LayoutPass::Run();
  // With a gone, b is first, and its centre is 5 from the left. The move to 50 lasted only until
  // the group had a reason to arrange again.
  EXPECT_EQ(b.AnchoredPosition(), (Vec2{5, -5}));

  group.Get<HorizontalGroup>()->SetEnabled(false);
  b.SetAnchoredPosition({50, -5});
  group.FindChild("a")->SetActive(true);
  LayoutPass::Run();
  LayoutPass::RebuildNow(group);
  EXPECT_EQ(b.AnchoredPosition(), (Vec2{50, -5}));
  group.Get<HorizontalGroup>()->SetEnabled(true);
  LayoutPass::RebuildNow(group);
  EXPECT_EQ(b.AnchoredPosition(), (Vec2{15, -5}));
}

TEST_F(LayoutGroupTest, PlacesANewRowWhoseMemoryWasAnothers) {
  Object& list = Build(R"({ "name": "List", "rect": { "size": [100, 100] }, "VerticalGroup": {},
    "children": [ { "name": "Head", "rect": { "size": [100, 30] } } ] })");
  for (int round = 0; round < 20; ++round) {
    // The new row may get the address of the one just destroyed, and must not be taken for a row
    // that already has its place.
    Object& row = Object::Make("Row", &list);
    row.Place().SetSize({100, 20});
    LayoutPass::Run();
    ASSERT_EQ(Places(list), "0,0 100x30, 0,30 100x20") << "in round " << round;
    row.Destroy();
    World::EndFrame();
  }
}

TEST_F(LayoutGroupTest, MeasuresTemplates) {
  Object* row = Layouts::Read(R"({ "name": "Row", "rect": { "size": [100, 30] }, "HorizontalGroup": { "Spacing": 5 },
    "LayoutElement": { "PreferredHeight": 80 }, "children": [
    { "name": "a", "rect": { "size": [10, 10] } }, { "name": "b", "rect": { "size": [10, 10] } } ] })",
                              "test");
  // The width is the group's, 10 + 5 + 10. For the height, the 80 of the LayoutElement goes before
  // both the children's 10 and the row's own 30.
  EXPECT_EQ(PreferredSizeOf(*row), (Vec2{25, 80}));
  EXPECT_EQ(PreferredSizeOf(*row->FindChild("a")), (Vec2{10, 10}));
  // The template was read directly and not through Build, so the test frees it itself.
  Object::FreeTemplate(*row);
}

}  // namespace
}  // namespace quillon
