/*
 * Checks which part of the screen a picture covers and which pixels it is drawn with. Add puts the
 * tested component on a square under a canvas; Shown gathers and draws it and returns the visible
 * rectangles. It also refills items_, so a test has to call Shown after a change before it reads a
 * picture there.
 */
#include "engine/draw/DrawList.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/GradientImage.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/UiTest.h"

namespace quillon {
namespace {

/// Pictures in a square of 100 units, whose lower left corner is that of the screen.
class ImageTest : public UiTest {
 protected:
  template <class T>
  T& Add() {
    Object& sheet = Build(R"({ "name": "Sheet", "Canvas": {}, "children": [
      { "name": "Square", "rect": { "anchor": "bottomLeft", "pivot": [0, 0] } } ] })");
    return sheet.FindChild("Square")->Add<T>();
  }

  /// The rectangles that show something, from the lower left corner of the screen.
  std::vector<Rect> Shown() {
    list_.Gather();
    items_.clear();
    pictures_.BeginFrame();
    list_.Draw(pictures_, items_);
    std::vector<Rect> shown;
    for (const DrawItem& item : items_) {
      PixelRect seen =
          PixelRect::Nearest(item.Place.BoundsOf({0, 0, float(item.Picture.Width), float(item.Picture.Height)}));
      // What the clip hides is left out here, so a picture can be larger than its rectangle. Pixel
      // rows count from the top of the screen, 2000 high, hence the lower edge is 2000 less
      // Bottom.
      seen = seen.Intersection(item.Clip);
      shown.push_back({float(seen.Left), float(2000 - seen.Bottom), float(seen.Width()), float(seen.Height())});
    }
    return shown;
  }

  static Bitmap Red(int width, int height) {
    Bitmap pixels(width, height);
    for (int y = 0; y < height; ++y) std::fill_n(pixels.Row(y), width, 0xFFFF0000);
    return pixels;
  }

  Bitmap pixels_ = Red(40, 20);
  // It views the memory of pixels_ and so has to be declared after it, as members are built in
  // order of declaration.
  Sprite wide_{"wide", {40, 20}, {0, 0, 40, 20}, {}, pixels_.View(), 1};
  std::vector<DrawItem> items_;

 private:
  DrawList list_;
  ScaledPictures pictures_;
};

TEST_F(ImageTest, FillsUp) {
  Image& image = Add<Image>();
  Sprite framed = wide_;
  framed.Border = {5, 5, 5, 5};
  image.FillAmount = 0.3f;
  for (const Sprite* sprite : {static_cast<const Sprite*>(nullptr), &std::as_const(wide_), &std::as_const(framed)}) {
    image.Sprite = sprite;
    image.Fill = FillFrom::Left;
    EXPECT_EQ(Shown(), std::vector{Rect(0, 0, 30, 100)});
    image.Fill = FillFrom::Top;
    EXPECT_EQ(Shown(), std::vector{Rect(0, 70, 100, 30)});
  }
}

TEST_F(ImageTest, ABarThatHasHardlyBegunIsntSqueezed) {
  Image& image = Add<Image>();
  Sprite round = wide_;
  round.Border = {15, 10, 15, 10};
  image.Sprite = &round;
  image.FillAmount = 0.05f;
  image.Fill = FillFrom::Left;
  EXPECT_EQ(Shown(), std::vector{Rect(0, 0, 5, 100)});
  // The ends are 15 wide each, so the bar is drawn 30 wide and clipped to 5.
  EXPECT_EQ(items_[0].Picture.Width, 30) << "both of its ends";
  image.Fill = FillFrom::Right;
  EXPECT_EQ(Shown(), std::vector{Rect(95, 0, 5, 100)});

  image.Place().SetSize({100, 10});
  image.FillAmount = 0.2f;
  Shown();
  // At half the sprite's height the ends shrink to 7.5 each, so 20 is room enough for both.
  EXPECT_EQ(items_[0].Picture.Width, 20) << "in a slim one the ends are small";
}

TEST_F(ImageTest, KeepsItsShape) {
  Image& image = Add<Image>();
  image.Sprite = &wide_;
  image.KeepsAspect = true;
  EXPECT_EQ(Shown(), std::vector{Rect(0, 25, 100, 50)});
  image.SetNativeSize();
  EXPECT_EQ(image.Place().Size(), (Vec2{40, 20}));
}

TEST_F(ImageTest, CoversAllAndNothingElse) {
  Image& image = Add<Image>();
  image.Sprite = &wide_;
  image.Covers = true;
  EXPECT_EQ(Shown(), std::vector{Rect(0, 0, 100, 100)});
  // To be 100 high the picture grows fivefold, from 40 to 200 in width, and half of that is cut
  // off.
  EXPECT_EQ(items_[0].Picture.Width, 200) << "not stretched";
}

TEST_F(ImageTest, TakesOnOtherColors) {
  Image& image = Add<Image>();
  image.Sprite = &wide_;
  ColorShift& grey = image.Owner().Parent()->Add<ColorShift>();
  grey.Saturation = 0;
  Shown();
  std::uint32_t pixel = *items_[0].Picture.Pixels;
  EXPECT_EQ(pixel >> 16 & 0xFF, pixel & 0xFF);
  grey.SetEnabled(false);
  Shown();
  EXPECT_EQ(*items_[0].Picture.Pixels, 0xFFFF0000);
}

TEST_F(ImageTest, RepeatsARawPicture) {
  RawImage& wall = Add<RawImage>();
  wall.Sprite = &wide_;
  // Across, it runs from -0.25 to 0.75, so the seam at 0 lies a quarter along, at 25. Upwards it
  // holds two pictures of 50 each, and the whole number 7 shifts nothing.
  wall.Part = {-0.25f, 7, 1, 2};
  EXPECT_EQ(Shown(), (std::vector{Rect(0, 0, 25, 50), Rect(25, 0, 75, 50), Rect(0, 50, 25, 50), Rect(25, 50, 75, 50)}));
}

TEST_F(ImageTest, GoesFromOneColorToAnother) {
  GradientImage& sky = Add<GradientImage>();
  sky.Upper = {1, 0, 0, 1};
  sky.Lower = {0, 0, 1, 0.5f};
  sky.Place().SetSize({100, 256});  // a row for each step of the colours
  EXPECT_EQ(Shown(), std::vector{Rect(0, 0, 100, 256)});
  const PixelView& picture = items_[0].Picture;
  EXPECT_EQ(*picture.Row(0), 0xFFFF0000);
  // Colours are multiplied by their alpha: at 0.5, full blue becomes 0x80, just like the alpha
  // itself.
  EXPECT_EQ(*picture.Row(picture.Height - 1), 0x80000080);
}

}  // namespace
}  // namespace quillon
