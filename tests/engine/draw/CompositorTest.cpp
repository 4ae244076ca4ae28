/*
 * Checks that a compositor which redraws only changed cells ends with the same pixels as a full
 * draw. The fixture makes four pictures and a screen, and AnyItem() picks random ways to draw
 * them. One test changes a list of items for 200 frames and compares each frame with a fresh
 * drawing; the other looks at the reported rectangles in a few fixed cases.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/draw/pixels/Compositor.h"

namespace quillon {
namespace {

// Neither is a multiple of the 64 pixels of a cell, so the last column is 44 wide and the last row
// 4 high.
constexpr int Width = 300, Height = 260;

class CompositorTest : public testing::Test {
 protected:
  CompositorTest() {
    // The sizes run from 40 × 30 to 250 × 300, the last one taller than the screen.
    for (int i = 0; i < 4; ++i) {
      Bitmap picture(40 + 70 * i, 30 + 90 * i);
      for (int y = 0; y < picture.Height(); ++y) {
        for (int x = 0; x < picture.Width(); ++x) {
          // The first two pictures get a translucent edge, so that what lies below them matters.
          // Elsewhere the sum may run into the top byte, but the 0xFF there keeps the pixel
          // opaque.
          bool clear = i < 2 && (x < 5 || y < 5);
          picture.Row(y)[x] = clear ? 0x20101010 : 0xFF000000 | std::uint32_t(x * 7 + y * 65793 * i);
        }
      }
      pictures_.push_back(std::move(picture));
      // Growing pictures_ moves the earlier bitmaps after their views were taken, so the views
      // count on a move leaving the pixels in place.
      views_.push_back(pictures_.back().View());
    }
    compositor_.SetTarget(TargetOf(screen_));
  }

  DrawItem AnyItem() {
    auto any = [this](float low, float high) { return std::uniform_real_distribution(low, high)(random_); };
    DrawItem item{views_[random_() % views_.size()],
                  Affine::Move({std::round(any(-80, 250)), std::round(any(-80, 250))})};
    // The extra matrix stands on the right and so applies first: it turns and stretches the
    // picture about its own origin, and the move stays as it was.
    if (random_() % 4 == 0) item.Place = item.Place * Affine{any(0.2f, 2), any(-1, 1), any(-1, 1), any(0.2f, 2), 0, 0};
    if (random_() % 4 == 0) item.Tint = {1, any(0, 1), 1, any(0, 1)};
    if (random_() % 4 == 0) item.Clip = {50, 20, 170, 200};
    if (random_() % 8 == 0) item.Mode = Blend::Add;
    return item;
  }

  std::vector<Bitmap> pictures_;
  std::vector<PixelView> views_;
  std::mt19937 random_{7};
  Bitmap screen_{Width, Height};
  Compositor compositor_;
};

TEST_F(CompositorTest, ChangedCellsMakeTheSameScreenAsAFullDraw) {
  std::vector<DrawItem> items;
  for (int frame = 0; frame < 200; ++frame) {
    std::size_t place = items.empty() ? 0 : random_() % items.size();
    // Inserts until there are five items, then in a third of the frames while there are fewer than
    // 40. Otherwise an item is removed, replaced or swapped with the last, which changes nothing
    // but the order.
    if (items.size() < 5 || (items.size() < 40 && random_() % 3 == 0)) {
      items.insert(items.begin() + std::ptrdiff_t(place), AnyItem());
    } else if (random_() % 3 == 0) {
      items.erase(items.begin() + std::ptrdiff_t(place));
    } else if (random_() % 2 == 0) {
      items[place] = AnyItem();
    } else {
      std::swap(items[place], items.back());
    }
    Bitmap before = screen_, expected(Width, Height);
    std::span<const PixelRect> changed = compositor_.Draw(items);

    for (int y = 0; y < Height; ++y) std::fill_n(expected.Row(y), Width, 0xFF000000);
    for (const DrawItem& item : items) Draw(item, TargetOf(expected), {0, 0, Width, Height});
    // Brings the old screen up to date in the reported parts alone. If it still differs from the
    // new screen, a pixel changed outside of them.
    for (const PixelRect& part : changed) {
      for (int y = part.Top; y < part.Bottom; ++y) {
        std::copy(screen_.Row(y) + part.Left, screen_.Row(y) + part.Right, before.Row(y) + part.Left);
      }
    }
    for (int y = 0; y < Height; ++y) {
      ASSERT_TRUE(std::equal(screen_.Row(y), screen_.Row(y) + Width, expected.Row(y)))
          << "frame " << frame << " row " << y;
      ASSERT_TRUE(std::equal(screen_.Row(y), screen_.Row(y) + Width, before.Row(y)))
          << "a change was not reported in frame " << frame << ", row " << y;
    }
  }
}

TEST_F(CompositorTest, DrawsNothingTwice) {
  std::vector<DrawItem> items{{views_[3], {}}, {views_[0], Affine::Move({10, 10})}};
  ASSERT_EQ(compositor_.Draw(items).size(), 1u);
  EXPECT_EQ(compositor_.Draw(items).size(), 0u);
  // A mark that no item would draw: it survives exactly as long as its cell is left alone.
  screen_.Row(0)[0] = 5;
  EXPECT_EQ(compositor_.Draw(items).size(), 0u);
  EXPECT_EQ(screen_.Row(0)[0], 5u) << "an unchanged cell was drawn again";

  // The 40 × 30 picture covers x from 10 to 50 before and from 12 to 52 after, both within the
  // first cell, so one cell is reported.
  items[1].Place.x = 12;
  std::span<const PixelRect> changed = compositor_.Draw(items);
  ASSERT_EQ(changed.size(), 1u);
  EXPECT_EQ(changed[0], (PixelRect{0, 0, 64, 64}));

  compositor_.RedrawAll();
  changed = compositor_.Draw(items);
  ASSERT_EQ(changed.size(), 1u);
  EXPECT_EQ(changed[0], (PixelRect{0, 0, Width, Height}));

  // A new target is drawn in full although the items are the same, and the rectangle ends at its
  // edge and not at that of a cell.
  Bitmap small(70, 10);
  compositor_.SetTarget(TargetOf(small));
  EXPECT_EQ(compositor_.Draw(items)[0], (PixelRect{0, 0, 70, 10}));
  EXPECT_EQ(small.Row(5)[5], screen_.Row(5)[5]);
}

}  // namespace
}  // namespace quillon
