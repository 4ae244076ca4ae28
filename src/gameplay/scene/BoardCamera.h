#pragma once
#include "engine/draw/Camera.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

/// How the player sees the board. A small level is shown larger, but no tile lies behind the bars, the tray or a
/// banner, and in a window that becomes narrow everything gets smaller to stay in view.
class BoardCamera {
 public:
  /// Brings these tiles, and the board on which they lie, between the bar above and the tray.
  void SetCamera(const TileList& tiles, Object& board);
  void FitScreen();
  bool IsFitted() const;

  /// How much of the largest board the level takes.
  float Ratio() const { return ratio_; }
  /// What is seen of the world for this level, however narrow the window is.
  float GetCameraSize() const { return LargestSize * ratio_; }

 private:
  static constexpr float LargestSize = 8;

  float ratio_ = 1;
  float fittedAspect_ = 0;  ///< the shape of the screen that the camera fits
};

}  // namespace quillon
