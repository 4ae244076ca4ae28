#pragma once
#include <optional>
#include <vector>

#include "engine/draw/pixels/Raster.h"

namespace quillon {

/// Lets what was just seen fade away over what takes its place, so that nothing large comes or goes at one blow. For
/// one target.
class SoftCut {
 public:
  /// The next frame to be drawn is the first after the cut. A cut in the middle of another goes on from what is seen.
  void Begin() { isDue_ = true; }

  /// Lays what is left of the picture before the cut over the items. The target still shows the last frame.
  void Draw(const PixelTarget& target, double seconds, std::vector<DrawItem>& items);

 private:
  void KeepPicture(const PixelTarget& target);

  bool isDue_ = false;
  double age_ = 0;
  Bitmap before_;
  std::optional<PixelView> shown_;  ///< of it, until it has faded away
};

}  // namespace quillon
