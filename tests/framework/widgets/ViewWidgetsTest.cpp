/*
 * Tests text bent along a curve, a view that limits the width of its contents, a scrolling
 * picture, a badge, and a panel that hides when something else is touched. Most are built from a
 * JSON layout on a canvas, moved on by frames or taps, and judged by the geometry, colour or
 * visibility that results. Several tests ask when a widget notices a change: at the next frame,
 * after an explicit call, or at the end of an animation.
 */
#include "engine/core/json/Json.h"
#include "framework/widgets/AutoHideDeselectHandler.h"
#include "framework/widgets/CurvedText.h"
#include "framework/widgets/DrawableSprite.h"
#include "framework/widgets/GameView.h"
#include "framework/widgets/ImageScroller.h"
#include "framework/widgets/WidgetTest.h"

namespace quillon {
namespace {

using ViewWidgetsTest = WidgetTest;

/// How high the letter's foot stands above where it would stand in a straight text, and how much it leans.
struct Stand {
  float Raised, Slant;
};
// Corners 0 and 3 are the foot of the letter, 1 and 2 its top, so each average is the middle of an
// edge. A positive slant means that the top lies to the right of the foot.
Stand StandOf(Text& text, int index) {
  const TextCharacter& letter = text.Letters().Characters()[std::size_t(index)];
  Vec2 bottom = (letter.Corners[0] + letter.Corners[3]) / 2, top = (letter.Corners[1] + letter.Corners[2]) / 2;
  return {bottom.y - letter.Ink.y, top.x - bottom.x};
}

TEST_F(ViewWidgetsTest, TextFollowsTheCurve) {
  Object& title = Build(R"({"name": "Title", "rect": {"size": [900, 100]}, "Text": {"Content": "AAAAA"},
                            "CurvedText": {"ShearAmount": 0, "VertexCurve": [[0, 0], [0.5, 2], [1, 0]]}})");
  Text& text = *title.Get<Text>();
  CurvedText& curve = *title.Get<CurvedText>();
  // Letter 2 of five stands in the middle of the text, where the curve has its peak of 2, and is
  // lifted by 20. It stays upright because the climb before it and the fall after it balance.
  EXPECT_NEAR(StandOf(text, 2).Raised, 20, 0.1f);
  EXPECT_NEAR(StandOf(text, 2).Slant, 0, 0.1f);
  EXPECT_LT(StandOf(text, 1).Slant, -1) << "leans back where the text climbs";
  EXPECT_GT(StandOf(text, 3).Slant, 1);

  text.SetContent("AAA");
  Frame();
  EXPECT_NEAR(StandOf(text, 1).Raised, 20, 0.1f) << "another text is bent too";

  curve.VertexCurve = Timeline<float>({{0, 0}, {0.5f, 2}, {1, 9}});
  Frame();
  // The end of the curve went from 0 to 9, but its second point is unchanged, so the text keeps
  // its old bend until SetRefresh asks for a new one.
  EXPECT_LT(StandOf(text, 2).Raised, 20) << "only the second point is looked at";
  curve.SetRefresh();
  Frame();
  EXPECT_GT(StandOf(text, 2).Raised, 20);

  curve.CurveScale = 0;
  curve.ShearAmount = 10;
  Frame();
  // Scale and shear are noticed without SetRefresh. A scale of 0 flattens the curve, so the lean
  // that remains comes from ShearAmount alone.
  EXPECT_NEAR(StandOf(text, 1).Raised, 0, 1e-3f);
  EXPECT_GT(StandOf(text, 1).Slant, 1);

  text.SetContent("");
  Frame();
  // A frame without letters does not use up the request to bend.
  EXPECT_TRUE(curve.Refresh());
}

TEST_F(ViewWidgetsTest, AWideScreenKeepsContentsTogether) {
  for (auto [screen, width] : {std::pair(Vec2{1125, 2000}, 1000), {Vec2{1242, 2000}, 1100}}) {
    View::SetScreen(screen);
    Object& root = Build(R"({"name": "View", "GameView": {"MaxContentWidth": 1100, "TopContentUI": "Top",
        "MiddleContentUI": "Middle", "BottomContentUI": "Bottom"}, "children": [
          {"name": "Top", "rect": {"size": [10, 70]}}, {"name": "Middle", "rect": {"size": [10, 70]}},
          {"name": "Bottom", "rect": {"anchor": "stretch"}} ]})");
    GameView& view = *root.Get<GameView>();
    view.RootCanvas = root.Parent()->Get<Canvas>();
    // The narrower screen gets a limit of 1000 and the wider one keeps the 1100 of the layout, so
    // the expected width equals the limit in both rounds. Canvas and limit are in place before
    // Initialize, as the sizes are read right after it.
    if (width == 1000) view.MaxContentWidth = 1000;
    view.Initialize();
    for (const char* name : {"Top", "Middle", "Bottom"}) {
      // Top and Middle grow from 10 units to the limit, while the stretched Bottom is held to it;
      // heights stay as they were.
      EXPECT_NEAR(root.FindChild(name)->Place().Size().x, width, 1e-2f) << name;
    }
    EXPECT_EQ(root.FindChild("Top")->Place().Size().y, 70);
  }
}

TEST_F(ViewWidgetsTest, APictureRunsByAfterItsDelay) {
  Object& wall = Build(R"({"name": "Wall", "RawImage": {"Part": [0, 0, 2, 1]},
                           "ImageScroller": {"Image": ".", "Speed": [0.5, -0.5], "Delay": 1}})");
  Rect& part = wall.Get<RawImage>()->Part;
  Play(0.98);
  EXPECT_EQ(part.x, 0);
  Frame();
  Play(1);
  EXPECT_NEAR(part.x, 0.5f, 0.02f);
  // y runs downwards from 0 at 0.5 a second and wraps round, so -0.5 is seen as 0.5.
  EXPECT_NEAR(part.y, 0.5f, 0.02f);
  EXPECT_EQ(part.width, 2);
}

TEST_F(ViewWidgetsTest, ABadgeIsSortedWithItsParent) {
  Object& tile = Object::Make("Tile");
  tile.Add<SortingGroup>().Layer = SortingLayer::Worldspace;
  auto& badge = Object::Make("Badge", &tile).Add<DrawableSprite>();
  // The layer is read as soon as the badge is added, so the parent needs its group before that.
  EXPECT_EQ(badge.Owner().Get<SortingGroup>()->Layer, SortingLayer::Worldspace);
  badge.InactiveColor = {0.5f, 0.5f, 0.5f, 1};
  badge.ArrangeColor(false);
  EXPECT_EQ(badge.Renderer()->Tint, badge.InactiveColor);
  badge.ArrangeColor(true);
  EXPECT_EQ(badge.Renderer()->Tint, White);

  Sprite crown;
  badge.SetSprite(&crown);
  EXPECT_TRUE(badge.Owner().IsActive());
  EXPECT_EQ(badge.Renderer()->Sprite, SpriteRef(&crown));
  badge.SetSprite({});
  // Without a picture the whole object is switched off, not just its renderer.
  EXPECT_FALSE(badge.Owner().IsActive());
}

TEST_F(ViewWidgetsTest, APanelHidesWhenSomethingElseIsTouched) {
  Object& room = Build(R"({"name": "Room", "rect": {"size": [1000, 1000]}, "Image": {}, "children": [
    {"name": "Panel", "active": false, "scale": 2, "rect": {"size": [100, 100]}, "Image": {},
     "AutoHideDeselectHandler": {"AnimateAppear": true}} ]})");
  Object& panel = *room.FindChild("Panel");
  AutoHideDeselectHandler& handler = *panel.Get<AutoHideDeselectHandler>();
  auto scale = [&] { return panel.Place().LocalScale().x; };

  panel.SetActive(true);
  EXPECT_EQ(scale(), 0);
  Play(0.1);
  // The panel grows from 0, overshoots by a tenth to 2.2 and settles at 2, the scale of its layout
  // and not 1.
  EXPECT_NEAR(scale(), 2.2f, 0.01f);
  Play(0.12);
  EXPECT_NEAR(scale(), 2, 1e-4f);
  Tap(panel);
  EXPECT_TRUE(panel.IsActive());
  // 400 units from the middle is still inside the room, which reaches to 500, but misses the
  // panel, which is 100 × 2 = 200 wide.
  Tap(room, {400, 0});
  EXPECT_FALSE(panel.IsActive());

  auto loop = std::make_shared<AnimationLoop>();
  ASSERT_TRUE(ReadJson(R"({"AnimationItems": {"0": {"type": "DoScale", "Duration": 0.2}}})", *loop));
  handler.DisappearLoop = loop;
  for (bool comesBack : {true, false}) {
    panel.SetActive(true);
    Play(0.3);
    Tap(room, {400, 0});
    EXPECT_TRUE(panel.IsActive()) << "it takes its time";
    // Active is set while the panel is disappearing and decides how that ends: true leaves it
    // shown at its full scale of 2, false hides it.
    handler.Active = comesBack;
    Play(0.6);
    EXPECT_EQ(panel.IsActive(), comesBack);
    if (comesBack) EXPECT_NEAR(scale(), 2, 1e-4f);
    panel.SetActive(false);
  }
}

}  // namespace
}  // namespace quillon
