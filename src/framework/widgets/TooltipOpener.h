#pragma once
#include "engine/scene/References.h"

namespace quillon {

/// Tells in a bubble what something is for.
///
///     { "name": "Chest", "TooltipOpener": { "Tooltip": "Words" }, "MorvelButton": { "ClickAction":
///     "TooltipOpener.Open" } }
class TooltipOpener : public Component {
 public:
  Ref<Object> Tooltip;
  using Members = Fields<Field<&TooltipOpener::Tooltip>>;

  void Open() { Tooltip->SetActive(true); }
  using Actions = Methods<Method<&TooltipOpener::Open>>;
};

}  // namespace quillon
