#pragma once
#include "engine/scene/Component.h"

namespace quillon {

/// Lets the tab key go round the input fields below its object, and back with the shift key. What the next one holds is
/// marked, to be typed over.
class TabOrder : public Component {
 public:
  void OnStep() override;
};

}  // namespace quillon
