#pragma once
#include "engine/core/Math.h"

namespace quillon {

/// Whatever has a colour and an opacity that can be changed: pictures, texts, skeletons, groups.
class HasColor {
 public:
  virtual Color GetColor() const = 0;
  virtual void SetColor(Color color) = 0;

 protected:
  ~HasColor() = default;
};

}  // namespace quillon
