/*
 * Checks that UtilsScroll brings a point or an item of a list to the middle of its window, at once
 * or over time. The content is 80 × 500 at scale 2, so 1000 is drawn behind a window of 300 and
 * 700 can be scrolled, while its width of 160 fits into 200. Position 0 is the bottom and 1 the
 * top.
 */
#include "framework/utils/UtilsScroll.h"
#include "framework/widgets/WidgetTest.h"

namespace quillon {
namespace {

/// A window of 200 × 300 over a content that is drawn at twice its size. Only its height is hidden in part.
class UtilsScrollTest : public WidgetTest {
 protected:
  ScrollView& View = *Build(R"({"name": "List", "rect": {"size": [200, 300]},
    "ScrollView": {"Content": "Rows", "IsHorizontal": true, "IsElastic": false, "HasInertia": false}, "children": [
      {"name": "Rows", "scale": 2, "rect": {"anchor": "topLeft", "pivot": [0, 1], "size": [80, 500]}, "children": [
        {"name": "Row", "rect": {"anchor": "bottom", "size": [80, 20], "at": [0, 250]}} ]} ]})")
                          .Get<ScrollView>();
  // Taken from View, so it must be declared after it.
  Object& Row = *View.Content->FindChild("Row");
};

TEST_F(UtilsScrollTest, BringsAPointToTheMiddle) {
  // The position is (height × 2 - 150) / 700, held between 0 and 1: 250 gives 350 / 700 = 0.5, and
  // 75 is the lowest point that can reach the middle.
  for (auto [height, position] : {std::pair(0.f, 0.f), {75.f, 0.f}, {250.f, 0.5f}, {425.f, 1.f}, {500.f, 1.f}}) {
    Vec2 result = UtilsScroll::CalculateFocusedScrollPosition(View, Vec2{80, height});
    EXPECT_NEAR(result.y, position, 1e-4f) << height;
    EXPECT_EQ(result.x, View.NormalizedPosition().x) << "nothing is hidden at the sides";
  }
  UtilsScroll::FocusOnItem(View, Row);
  EXPECT_NEAR(Row.Place().WorldCenter().y, View.Place().WorldCenter().y, 1e-3f);
  UtilsScroll::FocusAtPoint(View, {0, 500});
  EXPECT_NEAR(View.NormalizedPosition().y, 1, 1e-4f);
  View.IsVertical = false;
  // The point at the bottom would give 0, but without vertical scrolling the current 1 is kept.
  EXPECT_NEAR(UtilsScroll::CalculateFocusedScrollPosition(View, Vec2()).y, 1, 1e-4f);
}

TEST_F(UtilsScrollTest, GoesThereGently) {
  int ends = 0;
  UtilsScroll::FocusAtPoint(View, {0, 500});
  // Counts only calls that report true, so ends stays 0 until the move has arrived.
  Task<> routine = UtilsScroll::FocusOnItemRoutine(View, Row, 1, [&](bool isDone) { ends += isDone; });
  Row.Place().SetAnchoredPosition({0, 0});  // it looks a frame later
  Frame();
  Frame(0.5);
  EXPECT_NEAR(View.NormalizedPosition().y, 0.25f, 1e-3f) << "three quarters of the way in half of the time";
  EXPECT_EQ(ends, 0);
  Frame(0.5);
  EXPECT_NEAR(View.NormalizedPosition().y, 0, 1e-4f);
  EXPECT_EQ(ends, 1);

  // This callback counts whatever it is told, so ends staying at 1 shows that it isn't called at
  // all once the list is gone.
  UtilsScroll::LerpToScrollPositionRoutine(View, {0, 1}, 1, [&](bool) { ++ends; });
  View.Owner().Destroy();
  Play(1.5);
  EXPECT_EQ(ends, 1) << "it closed before it arrived";
}

}  // namespace
}  // namespace quillon
