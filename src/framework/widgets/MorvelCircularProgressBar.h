#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "framework/widgets/MorvelProgressBar.h"

namespace quillon {

/// A ring that closes as a number grows, with a handle and an end that go round with it.
class MorvelCircularProgressBar : public Component {
 public:
  using Callback = std::function<void(bool)>;

  std::int32_t maxValue = 0;
  std::int32_t currentValue = 0;
  /// The share of the ring, in hundredths, that its round end takes up: above 0, a little shows already at zero, and
  /// the ring never quite closes.
  float offset = -1;
  float animationDuration = 1;
  Ref<Image> circleFillImage;
  Ref<Object> handlerEdgeImage;  ///< no layout binds it
  Ref<Object> fillHandler;
  Ref<Image> placeHolder;
  Ref<Image> center;
  std::vector<Ref<Image>> progress;  ///< all that has the progress's colour
  using Members =
      Fields<Field<&MorvelCircularProgressBar::maxValue>, Field<&MorvelCircularProgressBar::currentValue>,
             Field<&MorvelCircularProgressBar::offset>, Field<&MorvelCircularProgressBar::animationDuration>,
             Field<&MorvelCircularProgressBar::circleFillImage>, Field<&MorvelCircularProgressBar::handlerEdgeImage>,
             Field<&MorvelCircularProgressBar::fillHandler>, Field<&MorvelCircularProgressBar::placeHolder>,
             Field<&MorvelCircularProgressBar::center>, Field<&MorvelCircularProgressBar::progress>>;

  virtual void Initialize(std::int32_t max, std::int32_t current, Color progressBackgroundColor, Color centerColor,
                          Color progressColor);
  void Reset(std::int32_t max, std::int32_t current);
  void SetProgressColor(Color color);
  /// How full the ring is at zero and at the highest value.
  void SetMinMax(Vec2 fillLimits) { fillLimits_ = fillLimits; }

  /// The callback is only for the end of an animation.
  virtual void SetValue(std::int32_t newValue, FillMode mode, Callback callback = {});
  void SetMaxValue(FillMode mode, Callback callback = {}) { SetValue(maxValue, mode, std::move(callback)); }
  /// A share of the whole, from 0 to 1.
  void FillCircleValue(float value, FillMode mode, Callback callback = {});

  void SetFillAmount(float fill);
  void DoFill(float fill, Callback callback = {});

  void OnDestroyed() override { activeTween_.Kill(); }

 protected:
  /// Takes a new value, and answers which share it is, with room for the round end.
  float Take(std::int32_t newValue);

 private:
  void Turn(float fill);

  Vec2 fillLimits_{0, 1};
  Tween activeTween_;
};

/// An older ring, which fills up all the way and always calls back. No layout has one.
class CircleFillHandler : public MorvelCircularProgressBar {
 public:
  using Members = MorvelCircularProgressBar::Members;

  void Initialize(std::int32_t max, std::int32_t current, Color progressBackgroundColor, Color centerColor,
                  Color progressColor) override;
  void SetValue(std::int32_t newValue, FillMode mode, Callback callback = {}) override;
};

}  // namespace quillon
