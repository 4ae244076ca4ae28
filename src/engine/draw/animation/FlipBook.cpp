/*
 * Keeps a running count of pictures since the first, which Animate raises with the time passed;
 * Frame turns it into one picture when asked, and bounds and drawing both go by that picture.
 */
#include "engine/draw/animation/FlipBook.h"

#include "engine/core/ClassState.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Object.h"

namespace quillon {

void FlipBook::Play(float from) { frames_ = double(AsShare(from)) * double(Frames.size()); }

void FlipBook::PlayFromAnywhere() {
  static ClassState chance(Random(2));  // looks take none of the game's random numbers
  Play(chance->Float());
}

std::size_t FlipBook::Frame() const {
  if (Frames.empty()) return 0;
  std::size_t passed = std::size_t(frames_);
  // A count of 7 over three pictures shows picture 1 in a loop, and otherwise picture 2, the last.
  return Loops ? passed % Frames.size() : std::min(passed, Frames.size() - 1);
}

void FlipBook::OnCreated() {
  Drawable::OnCreated();
  if (StartsAnywhere) PlayFromAnywhere();
}

void FlipBook::Animate() {
  // A negative rate counts as 0, since Frame casts the count to an unsigned number and it must not
  // fall below zero.
  if (IsActive()) frames_ += double(Time::Delta()) * std::max(FramesPerSecond, 0.f);
}

Rect FlipBook::LocalBounds() const {
  if (Place().HasRect() || Frames.empty() || !Frames[Frame()]) return Drawable::LocalBounds();
  Vec2 size = FromPictureUnits(Owner()).Direction(Frames[Frame()]->Size);
  return {-size.x / 2, -size.y / 2, size.x, size.y};
}

void FlipBook::Draw(Brush& brush) {
  if (Frames.empty() || !Frames[Frame()]) return;
  SpriteLook look{.Tint = Tint.WithAlpha(Tint.a * brush.Alpha), .Clip = brush.Clip};
  if (brush.Colors) look.Colors = *brush.Colors;
  brush.Items.push_back(brush.Pictures.Draw(*Frames[Frame()], LocalBounds(), brush.ToPixels, look));
}

}  // namespace quillon
