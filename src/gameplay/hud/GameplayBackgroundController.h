#pragma once
#include "engine/scene/References.h"
#include "engine/ui/Canvas.h"

namespace quillon {

/// What lies behind the board.
class GameplayBackgroundController : public Component {
 public:
  Ref<quillon::Canvas> Canvas;
  using Members = Fields<Field<&GameplayBackgroundController::Canvas>>;

  /// Right behind the popups: it hides the board. Nothing in this game calls it.
  void BringForward() {
    Canvas->Layer = SortingLayer::Popup;
    Canvas->Order = -1;
    Canvas->OverridesSorting = true;
  }
  using Actions = Methods<Method<&GameplayBackgroundController::BringForward>>;
};

}  // namespace quillon
