#pragma once
#include <vector>

namespace quillon {

/// How a movement gains and loses speed. *In* begins gently, *Out* ends gently, *InOut* does both; *Back* swings a
/// little too far.
enum class Ease : int {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
};

/// How much of the way is done after a share of the time; exactly 0 up to the beginning and 1 from the end on.
float EaseAt(Ease ease, float share);

/// A movement drawn by a designer: samples at even distances, with straight lines between them.
struct Curve {
  std::vector<float> Samples;

  /// Before the first sample and behind the last, the curve goes on level.
  float At(float share) const;
};

}  // namespace quillon
