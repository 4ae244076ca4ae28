/*
 * Turns a number into the filled part of a ring. `SetValue` stops a running tween, `Take` caps the
 * number and makes a share of it, and `FillCircleValue` maps that share onto the fill limits. The
 * result is set at once or tweened, and `Turn` keeps the handle and the coloured images in step in
 * both cases. `CircleFillHandler` goes from `Take` straight to the fill, without the limits.
 */
#include "framework/widgets/MorvelCircularProgressBar.h"

#include <algorithm>

#include "engine/tween/Tweens.h"

namespace quillon {

void MorvelCircularProgressBar::Initialize(std::int32_t max, std::int32_t current, Color progressBackgroundColor,
                                           Color centerColor, Color progressColor) {
  placeHolder->Tint = progressBackgroundColor;
  center->Tint = centerColor;
  SetProgressColor(progressColor);
  Reset(max, current);
}

void MorvelCircularProgressBar::Reset(std::int32_t max, std::int32_t current) {
  // The highest value has to be there first, because `Take` caps and divides by it.
  maxValue = max;
  SetValue(current, FillMode::AtOnce);
}

void MorvelCircularProgressBar::SetProgressColor(Color color) {
  for (const Ref<Image>& image : progress) image->Tint = color;
}

float MorvelCircularProgressBar::Take(std::int32_t newValue) {
  // Only the top is capped here; `FillCircleValue` clamps a share below 0.
  currentValue = std::min(newValue, maxValue);
  float share = maxValue > 0 ? float(currentValue) / float(maxValue) : 0;
  if (offset <= 0) return share;
  // With an offset of 10, zero gives (0 + 5 - 4) / 100 = 0.01, half gives (45 + 5) / 100 = 0.5,
  // and the highest value gives (90 + 5) / 100 = 0.95.
  float end = offset * 0.5f - (currentValue < 1 ? 4 : 0);
  return (share * (100 - offset) + end) / 100;
}

void MorvelCircularProgressBar::SetValue(std::int32_t newValue, FillMode mode, Callback callback) {
  // Otherwise a tween still running would go on writing over the new fill.
  activeTween_.Kill();
  FillCircleValue(Take(newValue), mode, std::move(callback));
}

void MorvelCircularProgressBar::FillCircleValue(float value, FillMode mode, Callback callback) {
  // With limits of 0 and 0.8, a share of 0.5 fills 0.4 of the ring.
  float fill = Lerp(fillLimits_.x, fillLimits_.y, std::clamp(value, 0.f, 1.f));
  mode == FillMode::Animated ? DoFill(fill, std::move(callback)) : SetFillAmount(fill);
}

void MorvelCircularProgressBar::SetFillAmount(float fill) {
  circleFillImage->FillAmount = fill;
  Turn(fill);
}

void MorvelCircularProgressBar::DoFill(float fill, Callback callback) {
  activeTween_ = Tweens::Value(circleFillImage, fill, animationDuration)
                     .Ease(Ease::Linear)
                     .OnUpdate([this](float) { Turn(circleFillImage->FillAmount); }, this);
  if (callback) activeTween_.OnCompleted([callback] { callback(true); });
}

void MorvelCircularProgressBar::Turn(float fill) {
  for (const Ref<Image>& image : progress) image->Owner().SetActive(fill > 0);  // round ends alone would be a dot
  // A quarter of the ring turns the handle by -90 degrees and the edge image by 90.
  if (fillHandler) fillHandler->Place().SetLocalRotation({0, 0, -360 * fill});
  if (handlerEdgeImage) handlerEdgeImage->Place().SetLocalRotation({0, 0, 360 * fill});
}

void CircleFillHandler::Initialize(std::int32_t max, std::int32_t current, Color progressBackgroundColor,
                                   Color centerColor, Color progressColor) {
  // Without a placeholder the numbers stay as they are too.
  if (!placeHolder) return;
  MorvelCircularProgressBar::Initialize(max, current, progressBackgroundColor, centerColor, progressColor);
}

void CircleFillHandler::SetValue(std::int32_t newValue, FillMode mode, Callback callback) {
  // The usual offset of -1 becomes 0, with which `Take` answers the plain share.
  offset = std::clamp(offset, 0.f, float(std::max(maxValue, 0)));
  float fill = Take(newValue);
  if (mode == FillMode::Animated) return DoFill(fill, std::move(callback));
  if (circleFillImage) SetFillAmount(fill);
  if (callback) callback(true);
}

}  // namespace quillon
