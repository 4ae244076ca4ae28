#pragma once
#include "engine/ui/arranging/LayoutSize.h"

namespace quillon {

/// A component that sets places and sizes by rules. It looks at what it depends on before each drawing, and moves
/// things only when its result is another than the last time: in between they may be moved by others.
class LayoutRule : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

  enum class Moves { IfChanged, Always };
  /// Answers whether anything may have moved.
  virtual bool LayOut(Axis axis, Moves moves) = 0;
};

/// Applies all rules.
class LayoutPass {
 public:
  /// Once a frame, when the cameras have moved and before anything is drawn.
  static void Run();
  /// At once for an object and all below it, active or not.
  static void RebuildNow(Object& object);

  /// While rules are applied: a number that changes when anything moves, so that sizes needn't be added up twice.
  /// 0 at all other times.
  static std::uint64_t Stamp();
};

}  // namespace quillon
