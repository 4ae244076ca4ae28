/*
 * Checks that a product of Affine maps applies its rightmost factor first.
 */
#include <gtest/gtest.h>

#include "engine/core/Math.h"

namespace quillon {

TEST(Affine, AppliesTheInnerChangeFirstAndFindsTheWayBack) {
  Affine quarterTurn{0, 1, -1, 0, 0, 0};
  Affine place = Affine::Move({10, 5}) * quarterTurn * Affine::Stretch({2, 3});

  // (1, 0) stretches to (2, 0), turns to (0, 2), then moves.
  EXPECT_EQ(place * Vec2(1, 0), Vec2(10, 7));
  EXPECT_EQ(place * Vec2(0, 1), Vec2(7, 5));
  EXPECT_EQ(place.Inverse() * Vec2(7, 5), Vec2(0, 1));
  EXPECT_EQ(place.BoundsOf({0, 0, 1, 1}), (Rect{7, 5, 3, 2}));
}

}  // namespace quillon
