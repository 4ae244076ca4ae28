#pragma once

namespace quillon {

/// Anything that one number sets: a slider, the fill of a picture, the place of a scroll view.
class HasValue {
 public:
  virtual float GetValue() const = 0;
  virtual void SetValue(float value) = 0;

 protected:
  ~HasValue() = default;
};

}  // namespace quillon
