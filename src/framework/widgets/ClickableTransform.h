#pragma once
#include <string>

#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"

namespace quillon {

/// Notes in the log that it was clicked, for those who look where clicks go. No layout has one.
class ClickableTransform : public Component, public TakesClick {
 public:
  std::string Name;
  using Members = Fields<Field<&ClickableTransform::Name>>;

  void OnClick(const PointerEvent& event) override;
};

}  // namespace quillon
