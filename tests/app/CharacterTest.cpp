/*
 * Draws the same skeleton twice, once as an object of the world and once on a canvas, and compares
 * the resulting draw items one by one. MakeMia and Draw share the fixture's run, which provides
 * the shipped assets.
 */
#include <gtest/gtest.h>

#include "engine/Run.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "support/ShippedAssets.h"

namespace quillon {
namespace {

class CharacterTest : public testing::Test {
 protected:
  static SkeletonView& MakeMia() {
    SkeletonView& mia = Object::Make("mia").Add<SkeletonView>();
    mia.Data = Assets::Find<SkeletonData>("mia");
    return mia;
  }

  /// With so many pixels to a unit of her object.
  static std::vector<DrawItem> Draw(SkeletonView& mia, float scale) {
    ScaledPictures pictures;
    std::vector<DrawItem> items;
    // The scale of y is negated, so up in her object is up on a screen whose y grows downwards.
    Brush brush{{scale, 0, 0, -scale, 360, 1000}, 1, Everywhere, pictures, items};
    mia.Draw(brush);
    return items;
  }

  quillon::Run run_{WithShippedAssets()};
};

}  // namespace

TEST_F(CharacterTest, LooksTheSameInTheWorldAndOnACanvas) {
  SkeletonView &inWorld = MakeMia(), &onCanvas = MakeMia();
  onCanvas.Place().AddRect();
  // World units get 100 pixels and canvas units one, so equal results mean that a canvas draws her
  // 100 times as large in its own units.
  std::vector<DrawItem> one = Draw(inWorld, 100), other = Draw(onCanvas, 1);
  ASSERT_GE(one.size(), 10u) << "her bare body";
  ASSERT_EQ(other.size(), one.size());
  for (std::size_t i = 0; i < one.size(); ++i) {
    EXPECT_NEAR(one[i].Place.x, other[i].Place.x, 0.01) << i;
    EXPECT_NEAR(one[i].Place.y, other[i].Place.y, 0.01) << i;
    EXPECT_NEAR(one[i].Place.a, other[i].Place.a, 0.001) << i;
  }
}

}  // namespace quillon
