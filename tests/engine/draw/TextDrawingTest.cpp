/*
 * Lays out the word Hop in real font files and inspects the draw items that come out: their order,
 * tints, places and pictures. One layout is drawn repeatedly in most tests, since it remembers its
 * last place and scale and chooses between sharp and sliding letters by them. The later tests turn
 * to the fonts and the glyph cache beneath.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/draw/text/TextLayout.h"

namespace quillon {

namespace {

constexpr PixelRect Screen{0, 0, 400, 200};
// Texts count y upwards and the screen downwards, so y becomes 200 - y.
constexpr Affine Upright{1, 0, 0, -1, 0, 200};

/// Texts in the game's own typefaces.
class TextDrawingTest : public testing::Test {
 protected:
  TextDrawingTest() {
    format_.Face = &fonts_.Find("Heading");
    format_.Size = 50;
    layout_.Set("Hop", format_, {0, 0, 400, 200});
  }

  // Each call counts as another frame for the layout; whether it came out sharp is left in
  // isSharp_.
  std::vector<DrawItem> Draw(const Affine& place, const TextStyle& style = {}, float restingScale = 0) {
    std::vector<DrawItem> items;
    isSharp_ = layout_.Draw(style, {place, Screen, White, restingScale}, items);
    return items;
  }

  Fonts fonts_{{.Fonts = {{"Heading", {"", {"opentype/dosis/Dosis-ExtraBold.otf"}, {}}},
                          {"Korean", {"", {"truetype/nanum/NanumSquareRoundB.ttf"}, {}}}},
                .Symbols = {"truetype/noto/NotoColorEmoji.ttf"}}};
  TextFormat format_;
  TextLayout layout_;
  bool isSharp_ = false;
};

}  // namespace

TEST_F(TextDrawingTest, DrawsShadowsBelowOutlinesBelowLetters) {
  TextStyle style;
  style.OutlineColor = {1, 0, 0, 1};
  style.OutlineWidth = 0.1f;
  style.ShadowColor = {0, 0, 1, 0.5f};
  style.ShadowOffset = {0, -0.2f};
  std::vector<DrawItem> items = Draw(Upright, style);

  // Three letters in three passes, grouped by pass and not by letter, so that no shadow falls on a
  // neighbouring letter.
  ASSERT_EQ(items.size(), 9u);
  for (std::size_t i = 0; i < 3; i++) {
    EXPECT_EQ(items[i].Tint, style.ShadowColor);
    EXPECT_EQ(items[i + 3].Tint, style.OutlineColor);
    EXPECT_EQ(items[i + 6].Tint, White);
    // The offset is a share of the size: 0.2 of 50 is 10 pixels, and down the screen is plus.
    EXPECT_EQ(items[i].Place.y, items[i + 3].Place.y + 10);
    // An outline of 0.1 of 50 adds 5 pixels on both sides; the 2 allow for rounding.
    EXPECT_NEAR(items[i + 3].Picture.Width, items[i + 6].Picture.Width + 10, 2);
  }
}

TEST_F(TextDrawingTest, StandsOnWholePixelsUnlessItSlidesSlowly) {
  struct Case {
    float X;
    bool IsWhole;
  };
  // The order counts, as each place is judged against the one before: steps of 1.1 and 1.2 are a
  // slow slide, no step is rest, and a leap of 47.7 is no slide.
  for (const Case& c : {Case{0.3f, true}, {1.4f, false}, {2.6f, false}, {2.6f, true}, {50.3f, true}}) {
    Affine place = Draw(Affine::Move({c.X, 0}) * Upright)[0].Place;
    EXPECT_EQ(place == Affine::Move({std::round(place.x), std::round(place.y)}), c.IsWhole) << c.X;
    EXPECT_EQ(isSharp_, c.IsWhole);
  }
}

TEST_F(TextDrawingTest, GrowsWithoutNewLettersUntilItRests) {
  // With a resting scale of 1 the letters are made at their final size at once and shrunk in
  // drawing, so the loop finds its pictures already there.
  Draw(Upright * Affine::Stretch({0.5f, 0.5f}), {}, 1);
  std::size_t count = fonts_.Pictures().Count();
  for (float scale = 0.6f; scale < 1.2f; scale += 0.05f) {
    std::vector<DrawItem> items = Draw(Upright * Affine::Stretch({scale, scale}), {}, 1);
    EXPECT_NEAR(items[0].Place.a, scale, 0.01f);
  }
  EXPECT_EQ(fonts_.Pictures().Count(), count);

  Affine last = Upright * Affine::Stretch({1.3f, 1.3f});
  // The first draw at 1.3 still counts as growing. The second finds the scale unchanged, and gets
  // letters made for it that need no more stretching.
  Draw(last, {}, 1);
  EXPECT_FALSE(isSharp_);
  EXPECT_EQ(Draw(last, {}, 1)[0].Place.a, 1);
  EXPECT_TRUE(isSharp_);
}

TEST_F(TextDrawingTest, FadesLettersFromTopToFoot) {
  TextStyle style;
  style.Fill = {1, 0, 0, 1};
  style.LowerFill = Color{0, 0, 1, 1};
  PixelView letter = Draw(Upright, style)[0].Picture;  // the H has ink from top to foot
  auto ink = [&](int y) {
    std::uint32_t most = 0;
    // Alpha is the top byte, so the greatest value in a row is its most solid pixel.
    for (int x = 0; x < letter.Width; x++) most = std::max(most, letter.Pixels[y * letter.Stride + x]);
    return most;
  };
  EXPECT_GT(ink(2) >> 16 & 255, 200u);
  EXPECT_LT(ink(2) & 255, 55u);
  EXPECT_LT(ink(letter.Height - 3) >> 16 & 255, 55u);
  EXPECT_GT(ink(letter.Height - 3) & 255, 200u);
}

TEST_F(TextDrawingTest, FollowsMovedCornersTintsAndTheShownCount) {
  Vec2 before = Draw(Upright)[1].Place * Vec2(0, 0);
  TextCharacter& letter = layout_.Characters()[1];
  // Doubles the letter about its middle and lifts it by 30. Its upper edge rises further than
  // that, as the growth adds to it.
  for (Vec2& corner : letter.Corners) corner = letter.Ink.Center() + (corner - letter.Ink.Center()) * 2 + Vec2(0, 30);
  letter.Tint = {1, 1, 1, 0.5f};
  DrawItem item = Draw(Upright)[1];
  EXPECT_NEAR(item.Place.a, 2, 0.01f);
  EXPECT_NEAR(item.Place.d, 2, 0.01f);
  EXPECT_LT((item.Place * Vec2(0, 0)).y, before.y - 30);
  EXPECT_EQ(item.Tint.a, 0.5f);

  layout_.ShowFirst(1);
  EXPECT_EQ(Draw(Upright).size(), 1u);
  layout_.ShowFirst(3);
  // The text stands far right of a screen 400 wide, and yields no items at all.
  EXPECT_EQ(Draw(Affine::Move({5000, 0}) * Upright).size(), 0u);
}

TEST_F(TextDrawingTest, KernsAndFindsCharactersInOtherFonts) {
  Font& heading = fonts_.Find("Heading");
  Glyph v = heading.Find('V'), a = heading.Find('A'), h = heading.Find('H');
  EXPECT_LT(v.File->Kerning(v.Index, a.Index), -0.01f);
  EXPECT_EQ(v.File->Kerning(h.Index, h.Index), 0);

  EXPECT_TRUE(heading.Find(U'🍎').File->HasColors());
  // Glyph 0 is what a font shows for a character it lacks.
  EXPECT_EQ(heading.Find(U'타').Index, 0u);
  heading.SetFallbacks({&fonts_.Find("Korean")});
  EXPECT_EQ(heading.Find(U'타').File, &fonts_.Find("Korean").Main());
}

TEST(Fonts, SayOnceWhatIsMissingAndGoOn) {
  LogCapture log;
  Fonts fonts({.Fonts = {{"Body", {"", {"nowhere.otf", "elsewhere/Cabin-Bold.otf"}, {"Nobody"}}},
                         {"Heading", {"", {"nowhere.otf"}, {}}}},
               .Symbols = {}});
  EXPECT_NE(fonts.Find("Body").Find('a').Index, 0u) << "a file is found in any folder";
  // Heading has no file that can be found, so it borrows the main file of Body.
  EXPECT_EQ(&fonts.Find("Heading").Main(), &fonts.Find("Body").Main());
  EXPECT_EQ(&fonts.Find("Nobody"), &fonts.Find("Body"));
  // Two warnings in all, though nowhere.otf is listed twice and Nobody is both a fallback and
  // asked for.
  EXPECT_EQ(log.Warnings().size(), 2u);
}

TEST(GlyphCache, KeepsWhatTheLastFramesShow) {
  FontFile boxes(nullptr, "");
  GlyphCache cache(100'000);
  auto show = [&](std::uint32_t first, std::uint32_t end) {
    cache.BeginFrame();
    for (std::uint32_t i = first; i < end; i++) cache.Find({.File = &boxes, .Glyph = i, .Size = 64 * 64});
  };
  show(0, 30);
  // The limit gives way within a frame, as pictures handed out must stay valid until it is drawn.
  EXPECT_GT(cache.Bytes(), 100'000u);
  PixelView shown = cache.Find({.File = &boxes, .Glyph = 29, .Size = 64 * 64}).Pixels;
  show(29, 31);
  // Glyphs 0 to 28 were shown a frame ago, so they are still kept. One frame later they may go,
  // and the cache shrinks to half its limit, while 29 keeps its very pixels.
  EXPECT_EQ(cache.Count(), 31u);
  show(29, 31);
  EXPECT_LE(cache.Bytes(), 50'000u);
  EXPECT_EQ(cache.Find({.File = &boxes, .Glyph = 29, .Size = 64 * 64}).Pixels, shown);
}

}  // namespace quillon
