#pragma once
#include "engine/scene/Component.h"

namespace quillon {

/// A button that obeys the input lock. It can't be pressed yet.
class MorvelButton : public Component {
 public:
  void SetBypass(bool /*bypassInputBlock*/) {}
};

}  // namespace quillon
