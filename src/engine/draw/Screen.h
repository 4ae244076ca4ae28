#pragma once
#include <span>
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/SoftCut.h"
#include "engine/draw/pixels/Compositor.h"

namespace quillon {

/// Shows the world: gathers what can be seen, has it draw itself, and brings the pixels up to date. What rests is not
/// drawn again.
class Screen {
 public:
  /// Gives back what changed. The target may be another one each time. The seconds are those since the last frame.
  std::span<const PixelRect> Draw(const PixelTarget& target, double seconds = 0);
  /// What the next frame shows for the first time, or no longer, comes and goes softly.
  void SoftenCut() { cut_.Begin(); }
  /// For pixels that somebody else has touched.
  void RedrawAll() { compositor_.RedrawAll(); }

 private:
  void SetTarget(const PixelTarget& target);
  void Tidy();

  DrawList list_;
  ScaledPictures pictures_;
  std::vector<DrawItem> items_;
  SoftCut cut_;
  Compositor compositor_;
  PixelTarget target_;
  int framesSinceTidying_ = 0;
};

}  // namespace quillon
