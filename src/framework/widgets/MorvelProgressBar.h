#pragma once
#include <cstdint>

#include "engine/scene/References.h"
#include "engine/ui/Slider.h"

namespace quillon {

/// A bar that fills up. It jumps to its values yet.
class MorvelProgressBar : public Component {
 public:
  Ref<Slider> slider;
  using Members = Fields<Field<&MorvelProgressBar::slider>>;

  bool IsInitialized() const { return max_ > 0; }
  void Initialize(std::int32_t max, std::int32_t current) {
    max_ = max;
    SetFillAmount(current);
  }
  void SetFillAmount(std::int32_t amount, bool /*disableAnimate*/ = true) {
    current_ = amount;
    if (slider) slider->SetWithoutNotice(max_ > 0 ? float(amount) / float(max_) : 0);
  }
  std::int32_t GetCurrentInt() const { return current_; }

 private:
  std::int32_t max_ = 0;
  std::int32_t current_ = 0;
};

}  // namespace quillon
