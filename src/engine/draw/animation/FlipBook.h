#pragma once
#include <vector>

#include "engine/draw/Art.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/animation/Animated.h"

namespace quillon {

/// Pictures shown one after the other, like a coin that turns. It fills its rectangle in a canvas; in the world it is
/// as large as the picture. Switched off, it disappears; switched on, it goes on.
///
///     "FlipBook": { "Frames": ["coin/turn-1", "coin/turn-2", "coin/turn-3"], "StartsAnywhere": true }
class FlipBook : public Drawable, public Animated {
 public:
  std::vector<SpriteRef> Frames;
  float FramesPerSecond = 12;
  bool Loops = true;            ///< or stays at the last picture
  bool StartsAnywhere = false;  ///< so that many side by side don't move as one
  using Members = Fields<Drawable::Members, Field<&FlipBook::Frames>, Field<&FlipBook::FramesPerSecond>,
                         Field<&FlipBook::Loops>, Field<&FlipBook::StartsAnywhere>>;

  /// From the first picture on, or from a share of the whole.
  void Play(float from = 0);
  void PlayFromAnywhere();
  /// Which picture shows.
  std::size_t Frame() const;

  void OnCreated() override;
  void Animate() override;
  void Draw(Brush& brush) override;
  Rect LocalBounds() const override;

 private:
  double frames_ = 0;  ///< since the first
};

}  // namespace quillon
