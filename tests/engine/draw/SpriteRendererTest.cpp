/*
 * Draws a sprite whose picture overhangs its nominal size, with and without borders, and compares
 * the corners on the screen.
 */
#include <gtest/gtest.h>

#include "engine/draw/ScaledPictures.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/World.h"

namespace quillon {

TEST(SpriteRenderer, ShowsAHundredUnitsAsOneOfTheWorld) {
  Bitmap pixels(140, 120);
  Sprite tray{"tray", {100, 100}, {-20, -20, 140, 120}, {}, pixels.View(), 1};
  for (const SpriteBorder& border : {SpriteBorder{}, SpriteBorder{30, 30, 30, 30}}) {
    tray.Border = border;
    SpriteRenderer& renderer = Object::Make("tray").Add<SpriteRenderer>();
    renderer.Sprite = &tray;
    ScaledPictures pictures;
    std::vector<DrawItem> items;
    Brush brush{{50, 0, 0, -50, 200, 200}, 1, Everywhere, pictures, items};
    renderer.Draw(brush);

    ASSERT_EQ(items.size(), 1u);
    // Across, the picture runs from -20 to 120, so -70 to 70 about the middle; at 50 pixels per
    // hundred units that is 165 to 235.
    EXPECT_EQ(items[0].Place * Vec2(0, 0), Vec2(165, 175));
    EXPECT_EQ(items[0].Place * Vec2(float(items[0].Picture.Width), float(items[0].Picture.Height)), Vec2(235, 235));
  }
  World::Clear();
}

}  // namespace quillon
