/*
 * Keeps a `Look` for each letter and lays it over the text's own layout. The tweens only write
 * into `looks_`; `Animate` later turns those values into corners and opacity.
 */
#include "framework/tweens/CharAnimator.h"

#include <numbers>
#include <optional>

#include "engine/scene/Object.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Text.h"

namespace quillon {

CharAnimator::Look& CharAnimator::At(int index) {
  // Grows the list up to the letter asked for, with plain looks between. That can move the others,
  // so don't keep a reference across calls. The index must not be negative.
  if (std::size_t(index) >= looks_.size()) looks_.resize(std::size_t(index) + 1);
  return looks_[std::size_t(index)];
}

Tween CharAnimator::Scale(int index, Vec2 to, float duration) {
  auto show = [this, index, to, from = std::optional<Vec2>()](float share) mutable {
    // The start is read at the first step, not when the tween is made, so a tween that waits
    // begins from what earlier ones left.
    if (!from) from = At(index).Scale;
    At(index).Scale = Lerp(*from, to, share);
  };
  return Tweens::Number(this, 0, 1, duration, show);
}

Tween CharAnimator::ScaleSide(int index, float Vec2::* side, float to, float duration) {
  auto show = [this, index, side, to, from = std::optional<float>()](float share) mutable {
    // Writes one side only, so x and y can run at the same time.
    float& scale = At(index).Scale.*side;
    if (!from) from = scale;
    scale = Lerp(*from, to, share);
  };
  return Tweens::Number(this, 0, 1, duration, show);
}

void CharAnimator::Animate() {
  Text* text = Owner().Get<Text>();
  if (!text || looks_.empty()) return;
  std::vector<TextCharacter>& letters = text->Letters().Characters();
  for (std::size_t i = 0; i < std::min(letters.size(), looks_.size()); ++i) {
    const Look& look = looks_[i];
    Vec2 center = letters[i].Ink.Center();
    float turn = look.Turn * std::numbers::pi_v<float> / 180, cosine = std::cos(turn), sine = std::sin(turn);
    // Read from the right: stretch, turn, then move back to the center. With ink from 0 to 10 and
    // a scale of 1.2, the corner at 10 is 5 from the center, becomes 6, and lands on 11.
    Affine place =
        Affine::Move(center + look.Offset) * Affine{cosine, sine, -sine, cosine} * Affine::Stretch(look.Scale);
    // Starts again from the ink, or each call would add to the one before.
    letters[i].Corners = TextCharacter::CornersOf(letters[i].Ink);
    for (Vec2& corner : letters[i].Corners) corner = place * (corner - center);
    letters[i].Tint.a = look.Alpha;
  }
}

}  // namespace quillon
