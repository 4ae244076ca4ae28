#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/Raster.h"

namespace quillon {

/// Keeps the picture of the screen true to the frame's list of items, with as little drawing as possible: the screen
/// is cut into cells, each remembers what was drawn in it, and only those for which that changed are drawn again,
/// shared out among a few threads. A quiet screen costs no more than a look through the list.
class Compositor {
 public:
  Compositor();
  ~Compositor();

  /// Draws into these pixels from now on, and all of them the next time.
  void SetTarget(const PixelTarget& target);

  /// Forgets what was drawn: for a target whose pixels somebody else changed.
  void RedrawAll();

  /// Makes the target show the items, the first one lowest, on black. Gives back the rectangles that changed, which
  /// never overlap; they are kept until the next call.
  std::span<const PixelRect> Draw(std::span<const DrawItem> items);

 private:
  struct Cell {
    std::uint64_t Drawn = 0;  ///< what it shows, as a number
    std::uint64_t Wanted = 0;
  };

  void Sort(std::span<const DrawItem> items);
  void CollectStale();
  void CollectChanged();
  void DrawPart(const PixelRect& part, std::span<const DrawItem> items) const;

  PixelTarget target_;
  std::size_t columns_ = 0, rows_ = 0;
  std::vector<Cell> cells_;
  std::vector<PixelRect> boxes_;                   ///< of the items
  std::vector<std::vector<std::uint32_t>> bands_;  ///< for each row of cells, the items that touch it
  std::vector<PixelRect> stale_;                   ///< parts to be drawn this time
  std::vector<PixelRect> changed_;
  std::unique_ptr<class DrawingCrew> crew_;
};

}  // namespace quillon
