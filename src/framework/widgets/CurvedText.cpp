/*
 * Compares, frame by frame, what the bend depends on with what it was last made from, and moves
 * the corners of the visible letters when they differ.
 */
#include "framework/widgets/CurvedText.h"

#include <cmath>

namespace quillon {

void CurvedText::OnCreated() {
  text_ = Owner().Get<Text>();
  CurveScale *= 10;
}

CurvedText::Bend CurvedText::Wanted() const {
  const std::vector<Moment<float>>& points = VertexCurve.All();
  return {text_->Edition(), CurveScale, ShearAmount, points.size() > 1 ? points[1].Value : 0};
}

void CurvedText::Animate() {
  if (!isBent_ || Wanted() != done_) Refresh();
}

bool CurvedText::Refresh() {
  TextLayout& letters = text_->Letters();
  // Noted before the check for letters, so an empty text isn't tried again until something
  // changes.
  done_ = Wanted();
  isBent_ = true;
  if (letters.Count() == 0) return true;

  constexpr float step = 0.0001f;  // of the width, to see where the curve goes
  const Rect bounds = letters.Bounds();
  const Affine slant{1, 0, ShearAmount * 0.01f, 1, 0, 0};
  for (TextCharacter& letter : letters.Characters()) {
    if (!letter.Visible) continue;
    Vec2 foot{letter.Ink.Center().x, letter.Baseline()};
    // With bounds from 0 to 200, a letter centred at 50 has 0.25; a curve value of 2 there and a
    // scale of 10 raise it by 20.
    float along = (foot.x - bounds.x) / bounds.width;
    float height = VertexCurve.At(along, 0) * CurveScale;
    Vec2 ahead{bounds.width * step, VertexCurve.At(along + step, 0) * CurveScale - height};
    ahead = ahead / ahead.Length();
    Affine bend = Affine::Move(foot + Vec2{0, height}) * Affine{ahead.x, ahead.y, -ahead.y, ahead.x} * slant;
    // Starts again from the unbent box, so bends don't add up.
    letter.Corners = TextCharacter::CornersOf(letter.Ink);
    for (Vec2& corner : letter.Corners) corner = bend * (corner - foot);
  }
  return false;
}

}  // namespace quillon
