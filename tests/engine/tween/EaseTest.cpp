/*
 * Checks the easing functions at their ends and at three points between, and the curves that are
 * drawn as a list of values. The named eases are taken from the enum itself, so a new one is
 * checked at its ends without a change here.
 */
#include <gtest/gtest.h>

#include "engine/core/EnumNames.h"
#include "engine/tween/Ease.h"

namespace quillon {
namespace {

TEST(EaseTest, BeginsAtNothingAndEndsWithAll) {
  for (Ease ease : EnumValues<Ease>()) {
    EXPECT_EQ(EaseAt(ease, 0), 0) << EnumName(ease);
    EXPECT_EQ(EaseAt(ease, 1), 1) << EnumName(ease);
    // The tolerance leaves room for eases that start steeply: OutCirc is already at about 0.014
    // here.
    EXPECT_NEAR(EaseAt(ease, 0.0001f), 0, 0.02) << EnumName(ease) << " leaps at its beginning";
    EXPECT_NEAR(EaseAt(ease, 0.9999f), 1, 0.02) << EnumName(ease) << " leaps at its end";
  }
}

TEST(EaseTest, TakesTheKnownWay) {
  // The values follow from the formulas, as OutQuad at a quarter is 1 - 0.75² = 0.4375. InExpo is
  // scaled to begin at exactly 0, so its half is 31/1023 and not 1/32.
  struct {
    Ease Way;
    float Quarter, Half, ThreeQuarters;
  } cases[] = {
      {Ease::Linear, 0.25f, 0.5f, 0.75f},
      {Ease::InSine, 0.07612f, 0.29289f, 0.61732f},
      {Ease::OutSine, 0.38268f, 0.70711f, 0.92388f},
      {Ease::InQuad, 0.0625f, 0.25f, 0.5625f},
      {Ease::OutQuad, 0.4375f, 0.75f, 0.9375f},
      {Ease::InOutQuad, 0.125f, 0.5f, 0.875f},
      {Ease::OutCubic, 0.57813f, 0.875f, 0.98438f},
      {Ease::InQuart, 0.00391f, 0.0625f, 0.31641f},
      {Ease::OutQuint, 0.76270f, 0.96875f, 0.99902f},
      {Ease::InExpo, 0.00455f, 0.03030f, 0.17598f},
      {Ease::OutCirc, 0.66144f, 0.86603f, 0.96825f},
      {Ease::InBack, -0.06414f, -0.08770f, 0.18259f},
      {Ease::OutBack, 0.81741f, 1.08770f, 1.06414f},
      {Ease::OutElastic, 0.91161f, 1.01563f, 1.00552f},
      {Ease::OutBounce, 0.47266f, 0.76563f, 0.97266f},
      {Ease::InOutBounce, 0.11719f, 0.5f, 0.88281f},
  };
  for (auto& way : cases) {
    EXPECT_NEAR(EaseAt(way.Way, 0.25f), way.Quarter, 1e-4) << EnumName(way.Way);
    EXPECT_NEAR(EaseAt(way.Way, 0.5f), way.Half, 1e-4) << EnumName(way.Way);
    EXPECT_NEAR(EaseAt(way.Way, 0.75f), way.ThreeQuarters, 1e-4) << EnumName(way.Way);
  }
}

TEST(EaseTest, ADrawnCurveIsLevelBeyondItsEnds) {
  // The values are spread evenly over 0 to 1, so 0.25 lies midway between 0.2 and 1.4, at 0.8.
  Curve curve{{0.2f, 1.4f, 1}};
  EXPECT_FLOAT_EQ(curve.At(-3), 0.2f);
  EXPECT_FLOAT_EQ(curve.At(0.25f), 0.8f);
  EXPECT_FLOAT_EQ(curve.At(0.5f), 1.4f);
  EXPECT_FLOAT_EQ(curve.At(1.7f), 1);
  EXPECT_FLOAT_EQ((Curve{{0.5f}}).At(0.9f), 0.5f);
}

}  // namespace
}  // namespace quillon
