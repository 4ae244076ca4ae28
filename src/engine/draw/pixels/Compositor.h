#pragma once
#include <span>
#include <vector>

#include "engine/draw/pixels/Fingerprint.h"
#include "engine/draw/pixels/Raster.h"

namespace quillon {

/// Keeps the picture of the screen true to the frame's list of items, with as little drawing as possible: the screen
/// is cut into cells, each remembers what was drawn in it, and only those for which that changed are drawn again,
/// shared out among a few threads. A quiet screen costs no more than a look through the list.
///
/// What moves mostly does so in front of things that rest. So each cell also keeps a picture of the lowest items that
/// were the same twice, and draws only the others over it.
class Compositor {
 public:
  /// Draws into these pixels from now on, and all of them the next time.
  void SetTarget(const PixelTarget& target);

  /// Forgets what was drawn: for a target whose pixels somebody else changed.
  void RedrawAll();

  /// Makes the target show the items, the first one lowest, on black. Gives back the rectangles that changed, which
  /// never overlap; they are kept until the next call.
  std::span<const PixelRect> Draw(std::span<const DrawItem> items);

 private:
  struct Cell {
    Fingerprint Drawn, Wanted;        ///< of all that touches it
    std::vector<Fingerprint> Layers;  ///< of the lowest item that it shows, of the lowest two, and so on
    std::size_t Resting = 0;          ///< how many of them are in the picture of what rests
  };

  void Sort(std::span<const DrawItem> items);
  void CollectChanged();
  void DrawCell(std::size_t index, std::span<const DrawItem> items);
  PixelRect AreaOf(std::size_t index) const;

  PixelTarget target_;
  bool isUpToDate_ = false;
  std::vector<Fingerprint> drawn_, wanted_;  ///< of the items
  Bitmap resting_;
  std::size_t columns_ = 0, rows_ = 0;
  std::vector<Cell> cells_;
  std::vector<PixelRect> boxes_;                   ///< of the items
  std::vector<std::vector<std::uint32_t>> bands_;  ///< for each row of cells, the items that touch it
  std::vector<std::size_t> stale_;                 ///< cells to be drawn this time
  std::vector<PixelRect> changed_;
};

}  // namespace quillon
