/*
 * Checks how a text built from a small layout reacts when its place, content, key, size or color
 * changes. The tests read results straight after a change with no frame between, so the getters
 * must bring letters and words up to date themselves.
 */
#include "engine/ui/Text.h"
#include "engine/ui/UiTest.h"

namespace quillon {
namespace {

class TextTest : public UiTest {
 protected:
  void TearDown() override {
    // The translator is static, so one left behind would speak in the next test.
    Text::SetTranslator(nullptr);
    UiTest::TearDown();
  }
  static Text& BuildText(std::string_view layout) { return *Build(layout).Get<Text>(); }
};

TEST_F(TextTest, LaysItselfOutWhenAnythingChanged) {
  Text& text = BuildText(R"({ "name": "Label", "rect": { "size": [100, 100] },
    "Text": { "Content": "five five", "Size": 10 } })");
  EXPECT_EQ(text.Letters().LineCount(), 1);
  text.Letters().Characters()[0].Corners[0].y += 5;
  EXPECT_TRUE(text.Letters().Characters()[0].IsMoved());

  int edition = text.Edition();
  text.Place().SetSize({30, 100});
  // Nine characters of 6 make 54, which fits in 100 but not in 30.
  EXPECT_EQ(text.Letters().LineCount(), 2);
  EXPECT_FALSE(text.Letters().Characters()[0].IsMoved());
  EXPECT_NE(text.Edition(), edition);
  text.SetContent("five");
  EXPECT_EQ(text.Letters().Count(), 4);
  text.Size = 20;
  // Four characters of 0.6 * 20 are 48 wide, and one line of 1.2 * 20 is 24 high.
  EXPECT_EQ(text.Letters().PreferredSize(), (Vec2{48, 24}));
}

TEST_F(TextTest, SaysWhatItsKeyMeans) {
  Text& text = BuildText(R"({ "name": "Label", "Text": { "Content": "Ready", "Key": "key_ready" } })");
  EXPECT_EQ(text.Content(), "key_ready");
  Text::SetTranslator([](std::string_view key) { return key == "key_ready" ? "Bereit" : ""; });
  EXPECT_EQ(text.Content(), "Bereit");
  text.SetKey("key_unknown");
  EXPECT_EQ(text.Content(), "Ready");
  text.SetContent("Go");
  Text::SetTranslator(nullptr);
  EXPECT_EQ(text.Content(), "Go");
}

TEST_F(TextTest, TakesAColorAndFades) {
  Text& text = BuildText(R"({ "name": "Label", "Text": { "Fill": "#FF0000" } })");
  EXPECT_EQ(text.GetColor(), (Color{1, 0, 0, 1}));
  text.SetColor({0, 1, 0, 0.5f});
  EXPECT_EQ(text.GetColor(), (Color{0, 1, 0, 0.5f}));
  // Only the alpha reaches the tint, which stays white.
  EXPECT_EQ(text.Tint, White.WithAlpha(0.5f));
}

}  // namespace
}  // namespace quillon
