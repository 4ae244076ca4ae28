#pragma once
#include "engine/draw/animation/Animated.h"
#include "engine/draw/animation/Timeline.h"
#include "engine/scene/References.h"
#include "engine/ui/Text.h"

namespace quillon {

/// Bends the text on the same object along a curve, and slants its letters. Nothing that is shown in this game has one.
class CurvedText : public Component, public Animated {
 public:
  /// How high the text is raised, from its left end (0) to its right (1).
  Timeline<float> VertexCurve{{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};
  /// Units of the canvas to a unit of the curve. Layouts write tenths of it.
  float CurveScale = 1;
  float ShearAmount = 1;  ///< hundredths of a letter's height
  using Members =
      Fields<Field<&CurvedText::VertexCurve>, Field<&CurvedText::CurveScale>, Field<&CurvedText::ShearAmount>>;

  /// Bends it now; true if there is nothing to bend.
  bool Refresh();
  /// Bends it with the next frame, even if nothing seems to have changed. It looks at the text, both amounts and the
  /// curve's second point.
  void SetRefresh() { isBent_ = false; }

  void OnCreated() override;
  void Animate() override;

 private:
  /// What it looks at.
  struct Bend {
    int Edition = -1;
    float CurveScale = 0, ShearAmount = 0, SecondPoint = 0;
    bool operator==(const Bend&) const = default;
  };
  Bend Wanted() const;

  Ref<Text> text_;
  Bend done_;
  bool isBent_ = false;
};

}  // namespace quillon
