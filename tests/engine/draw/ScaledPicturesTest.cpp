/*
 * Asks a store of scaled sprite copies for items to draw and looks at how sharp, how exactly
 * placed and how costly they are. Time exists for the store as calls of BeginFrame(): between them
 * it spreads the work on large copies, tells resting sprites from moving ones and keeps its memory
 * bounded. Until a sharp copy is there, a rougher one is stretched to the right size. The
 * retouching beneath, resizing and recolouring of pixels, is tested directly at the end.
 */
#include <gtest/gtest.h>

#include "engine/draw/ScaledPictures.h"
#include "engine/draw/pixels/Raster.h"

namespace quillon {
namespace {

class ScaledPicturesTest : public testing::Test {
 protected:
  ScaledPicturesTest() {
    // A white tile with a dark frame and clear corners, at 1.5 pixels a unit.
    for (int y = 0; y < 60; ++y) {
      for (int x = 0; x < 60; ++x) {
        // The frame is 6 pixels thick, 4 units at 1.5 pixels a unit, and so lies within the
        // panel's border of 8 units, or 12 pixels.
        int edge = std::min({x, y, 59 - x, 59 - y});
        bool corner = std::min(x, 59 - x) + std::min(y, 59 - y) < 6;
        pixels_.Row(y)[x] = corner ? 0 : edge < 6 ? 0xFF203040 : 0xFFFFFFFF;
      }
    }
    tile_ = {"tile", {40, 40}, {0, 0, 40, 40}, {}, pixels_.View(), 1.5f};
    panel_ = tile_;
    panel_.Border = {8, 8, 8, 8};
  }

  // The sprites below hold views into these pixels, which therefore come first and are destroyed
  // last.
  Bitmap pixels_{60, 60};
  Sprite tile_, panel_;
  ScaledPictures pictures_;
  const Affine screen_{0.64f, 0, 0, -0.64f, 0, 200};  // as on a screen 720 pixels wide
};

TEST_F(ScaledPicturesTest, WhatRestsIsDrawnPixelForPixelAndTouches) {
  float end = 0;
  for (int i = 0; i < 12; ++i) {
    DrawItem item = pictures_.Draw(tile_, {float(i) * 40 + 3, 10, 40, 40}, screen_);
    EXPECT_TRUE(IsPixelForPixel(item));
    // A tile is 25.6 pixels wide, so whole-pixel copies can touch without a gap only if some are
    // 25 and others 26 wide. The comparison is exact on purpose.
    if (i > 0) EXPECT_EQ(item.Place.x, end);
    end = item.Place.x + float(item.Picture.Width);
  }
}

TEST_F(ScaledPicturesTest, SlowMovesKeepPartsOfPixelsAndRestsBecomeSharp) {
  DrawItem item;
  for (int frame = 0; frame < 60; ++frame) {
    // Half a unit is 0.32 pixels a frame. Snapped to whole pixels, such a move would jerk, so its
    // fraction is kept. From frame 30 on the tile rests and has 29 frames to become sharp.
    float at = 10 + 0.5f * float(std::min(frame, 30));
    pictures_.BeginFrame();
    item = pictures_.Draw(tile_, {at, 10, 40, 40}, screen_);
    if (frame > 0 && frame <= 30) EXPECT_NEAR(item.Place.x, at * 0.64f, 0.001f);
  }
  EXPECT_TRUE(IsPixelForPixel(item));
}

TEST_F(ScaledPicturesTest, GrowingMakesFewCopies) {
  const std::size_t one = 40 * 40 * 4;
  for (int frame = 0; frame < 600; ++frame) {
    pictures_.BeginFrame();
    float size = 30 + 25 * std::sin(float(frame) * 0.05f);
    DrawItem item = pictures_.Draw(tile_, {0, 0, size, size}, screen_);
    // The picture may be a copy of another size, stretched by the item's place. The first frame
    // may be off by a rounded half pixel, as nothing has moved yet.
    EXPECT_NEAR(item.Place.a * float(item.Picture.Width), size * 0.64f, frame == 0 ? 0.5f : 0.001f);
  }
  // Room for six copies of 40 by 40 pixels, against 600 frames of changing size.
  EXPECT_LT(pictures_.Bytes(), one * 6);
}

TEST_F(ScaledPicturesTest, ManyLargeOnesGetSharpOneAfterTheOther) {
  for (int sharp = 1; sharp <= 3; ++sharp) {
    pictures_.BeginFrame();
    for (int i = 1; i <= 3; ++i) {
      // The sizes differ, so that no copy can serve two of them. One gets sharp in each frame, in
      // the order in which they are drawn.
      float size = 500 + 50 * float(i);
      DrawItem item = pictures_.Draw(tile_, {0, 0, size, size}, screen_);
      EXPECT_EQ(IsPixelForPixel(item), i <= sharp) << i;
      EXPECT_NEAR(item.Place.a * float(item.Picture.Width), size * 0.64f, 0.5f);
    }
  }
}

TEST_F(ScaledPicturesTest, OneThatFillsTheScreenGetsSharpOverSeveralFrames) {
  DrawItem item;
  int frames = 0;
  do {
    pictures_.BeginFrame();
    item = pictures_.Draw(tile_, {0, 0, 1500, 1500}, screen_);
    EXPECT_NEAR(item.Place.a * float(item.Picture.Width), 960, 0.5f);
  } while (++frames < 20 && !IsPixelForPixel(item));
  EXPECT_GT(frames, 3);
  ASSERT_TRUE(IsPixelForPixel(item));

  const Bitmap atOnce = Resized(tile_.Pixels, 960, 960);
  // Row(960) is the end just past the last row. Work spread over frames must give the very pixels
  // that resizing in one go does.
  EXPECT_TRUE(std::equal(atOnce.Row(0), atOnce.Row(960), item.Picture.Pixels));
}

TEST_F(ScaledPicturesTest, LargePanelsAreRoughAtFirstAndAllGetSharp) {
  for (int frame = 0, sharp = 0; sharp < 3; ++frame) {
    // Ends the test if the three never become sharp together.
    ASSERT_LT(frame, 15);
    pictures_.BeginFrame();
    sharp = 0;
    for (float height : {1000.f, 1100.f, 1200.f}) {
      const DrawItem item = pictures_.Draw(panel_, {0, 0, 1000, height}, screen_);
      EXPECT_NEAR(item.Place.d * float(item.Picture.Height), height * 0.64f, 0.5f);
      // A tenth across is 100 units, far inside the 4 units of frame. Were the whole picture
      // stretched for the rough copy, its frame would reach 6 of 60 pixels, just up to this point.
      EXPECT_EQ(item.Picture.Row(item.Picture.Height / 2)[item.Picture.Width / 10], 0xFFFFFFFF) << "a thin frame";
      sharp += IsPixelForPixel(item);
    }
    if (frame == 0) EXPECT_EQ(sharp, 0);
  }
}

TEST_F(ScaledPicturesTest, APanelThatPopsUpBeforeAHugeBackdropIsClearWhenItArrives) {
  DrawItem panel;
  for (int frame = 1; frame <= 12; ++frame) {
    pictures_.BeginFrame();
    pictures_.Draw(tile_, {0, 0, 3600, 2000}, screen_);
    const float scale = float(frame) / 12;
    // The panel grows to full size in 12 frames while the backdrop asks for work as well. The
    // resting scale tells beforehand which copy will be needed: 1000 * 0.64 = 640 pixels wide.
    panel =
        pictures_.Draw(panel_, {0, 0, 1000, 1500}, screen_ * Affine::Stretch({scale, scale}), {.RestingScale = 0.64f});
  }
  EXPECT_EQ(panel.Picture.Width, 640);
}

TEST_F(ScaledPicturesTest, WhatIsClippedAwayCostsNothingUntilItShows) {
  const Rect over{500, 0, 40, 40};
  // The left edge lies at 500 * 0.64 = 320 pixels, beyond a clip that ends at 300 but within one
  // that ends at 330.
  pictures_.Draw(panel_, over, screen_, {.Clip = {0, 0, 300, 200}});
  EXPECT_EQ(pictures_.Bytes(), 0u);
  pictures_.BeginFrame();
  EXPECT_FALSE(BoundsOf(pictures_.Draw(panel_, over, screen_, {.Clip = {0, 0, 330, 200}})).IsEmpty());
}

TEST_F(ScaledPicturesTest, MemoryStaysBoundedAndUsedCopiesStay) {
  ScaledPictures pictures;
  pictures.SetMostBytes(100'000);
  PixelView kept = pictures.Draw(tile_, {0, 0, 40, 40}, screen_).Picture;
  for (int frame = 0; frame < 300; ++frame) {
    pictures.BeginFrame();
    // An equal view means that the copy was kept, not thrown out and made anew, although the panel
    // asks for another width in every frame.
    EXPECT_EQ(pictures.Draw(tile_, {0, 0, 40, 40}, screen_).Picture, kept);
    float width = 40 + float(frame);
    pictures.Draw(panel_, {0, 0, width, 40}, screen_);
    // The set limit may be passed for a while, here by less than 60'000 bytes.
    EXPECT_LT(pictures.Bytes(), 160'000u);
  }
}

TEST_F(ScaledPicturesTest, BordersKeepTheirWidth) {
  const Affine exact{1.5f, 0, 0, -1.5f, 0, 300};
  DrawItem item = pictures_.Draw(panel_, {0, 0, 100, 60}, exact);
  ASSERT_EQ(item.Picture.Width, 150);
  ASSERT_EQ(item.Picture.Height, 90);
  auto at = [&](int x, int y) { return item.Picture.Pixels[y * item.Picture.Stride + x]; };
  for (int y = 0; y < 90; ++y) {
    for (int x = 0; x < 150; ++x) {
      // In the corners the picture is as it was; between them its edges run on.
      int oldX = x < 12 ? x : x >= 138 ? x - 90 : 30, oldY = y < 12 ? y : y >= 78 ? y - 30 : 30;
      // Next to the seams between corner and edge, neighbouring pixels are mixed, so three on
      // either side are left out.
      if (std::abs(x - 12) < 3 || std::abs(x - 138) < 3 || std::abs(y - 12) < 3 || std::abs(y - 78) < 3) continue;
      ASSERT_EQ(at(x, y), pixels_.Row(oldY)[oldX]) << x << ' ' << y;
    }
  }
}

TEST_F(ScaledPicturesTest, BordersWithoutRoomKeepTheirShape) {
  const Affine exact{1.5f, 0, 0, -1.5f, 0, 300};
  for (const Vec2 size : {Vec2{100, 8}, {8, 100}}) {
    const PixelView picture = pictures_.Draw(panel_, {0, 0, size.x, size.y}, exact).Picture;
    // There is room for half of them one way, so the frame is half as thick the other way too.
    const auto brightness = [&](int in) {
      // Goes inwards along the long side, at the middle of the short one, which is 12 pixels
      // across.
      const int x = size.x > size.y ? in : 6, y = size.x > size.y ? 6 : in;
      return picture.Row(y)[x] & 0xFF;
    };
    EXPECT_LT(brightness(1), 0x60u) << size.x;
    // Halved, the frame is 3 pixels thick, so pixel 4 is past it; at its full 6 pixels it would
    // still be dark here.
    EXPECT_GT(brightness(4), 0xD0u) << size.x;
  }
}

TEST_F(ScaledPicturesTest, FillsShowTheirPart) {
  // Four dots, one in the middle of each quarter, from the top right on as a clock's hand goes.
  const Vec2 quarters[] = {{30, 10}, {30, 30}, {10, 30}, {10, 10}};
  struct Case {
    FillFrom From;
    float Share;
    const char* Shown;
  };
  // Whole ignores the share, and a share that is not a number shows nothing. In Shown the digits
  // follow `quarters`, so Left by half lights the last two, the dots at x = 10.
  const Case cases[] = {
      {FillFrom::Whole, 0, "1111"},         {FillFrom::Left, 0.5f, "0011"},      {FillFrom::Right, 0.5f, "1100"},
      {FillFrom::Top, 0.5f, "1001"},        {FillFrom::Bottom, 0.5f, "0110"},    {FillFrom::Left, 0, "0000"},
      {FillFrom::Clockwise, 0.25f, "1000"}, {FillFrom::Clockwise, 0.5f, "1100"}, {FillFrom::Clockwise, 0.75f, "1110"},
      {FillFrom::Clockwise, 1, "1111"},     {FillFrom::Clockwise, 0, "0000"},    {FillFrom::Right, NAN, "0000"},
      {FillFrom::Clockwise, NAN, "0000"}};
  for (const Case& c : cases) {
    Bitmap screen(40, 40);
    Draw(pictures_.Draw(tile_, {0, 0, 40, 40}, {1, 0, 0, -1, 0, 40}, {.Fill = c.From, .FillShare = c.Share}),
         TargetOf(screen), {0, 0, 40, 40});
    std::string shown;
    for (Vec2 at : quarters) shown += screen.Row(int(at.y))[int(at.x)] == 0xFFFFFFFF ? '1' : '0';
    EXPECT_EQ(shown, c.Shown) << int(c.From) << " by " << c.Share;
  }
}

TEST(RetouchTest, KeepsPlainColorsWhateverTheSize) {
  Bitmap gold(37, 23);
  for (int y = 0; y < 23; ++y) std::fill_n(gold.Row(y), 37, 0xFFFFC820);
  PixelView view = gold.View();
  // Covers the same size, shrinking down to one pixel, and growing. The weights of the mixed
  // pixels must add up to exactly one, or rounding would shift the colour.
  for (auto [width, height] : {std::pair{37, 23}, {5, 4}, {1, 1}, {36, 50}, {200, 3}, {111, 97}}) {
    Bitmap resized = Resized(view, width, height);
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) ASSERT_EQ(resized.Row(y)[x], 0xFFFFC820) << width << " wide at " << x << ' ' << y;
    }
  }
}

TEST(RetouchTest, BordersMayLeaveNoRoomBetweenThem) {
  Bitmap gold(40, 1);
  std::fill_n(gold.Row(0), 40, 0xFFFFC820);
  for (float rest : {0.f, 1e-6f, -1e-6f, 0.3f}) {
    // The borders take 1.4 and 1.6 - rest of the 3 pixels, which leaves `rest` for the middle:
    // nothing, next to nothing, slightly less than nothing, or 0.3. None of these may spoil the
    // colour.
    Bitmap resized = Resized(gold.View(), {3, 10, 10, 1.4f, 1.6f - rest}, {1});
    for (int x = 0; x < 3; ++x) EXPECT_EQ(resized.Row(0)[x], 0xFFFFC820) << rest << " at " << x;
  }
}

TEST(RetouchTest, Recolors) {
  struct Case {
    Recoloring By;
    std::uint32_t From, To;
  };
  // Pixels are multiplied by their opacity, so 0x80800000 is full red at half opacity. A turn by
  // 120 degrees makes red green, greys do not change under a turn, and red without saturation
  // becomes its brightness, 0.299 * 255 = 76 or 0x4C.
  const Case cases[] = {{{120, 1, 1}, 0xFFFF0000, 0xFF00FF00}, {{-120, 1, 1}, 0x80800000, 0x80000080},
                        {{0, 0, 1}, 0xFFFF0000, 0xFF4C4C4C},   {{0, 0, 1}, 0xFFFFFFFF, 0xFFFFFFFF},
                        {{77, 1, 1}, 0xFF808080, 0xFF808080},  {{0, 1, 0.5f}, 0x80804000, 0x80402000}};
  for (const Case& c : cases) {
    Bitmap dot(1, 1);
    dot.Row(0)[0] = c.From;
    RecolorRows(dot, c.By, 0, 1);
    EXPECT_EQ(dot.Row(0)[0], c.To) << std::hex << c.From;
  }
}

}  // namespace
}  // namespace quillon
