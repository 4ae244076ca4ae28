#pragma once
#include <array>
#include <deque>

#include "framework/widgets/IGameplayInput.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

/// From the finger to the tray: which tile each finger presses, and which were tapped and wait for their turn.
class Taps {
 public:
  /// A finger came down on this tile, or was lifted from it; none is anywhere else. It holds one tile at most.
  void Touch(TileItem* tile, IGameplayInput::Touch touch, int touchId);
  bool IsHeldBy(int touchId, const TileItem* tile) const { return pressed_.at(std::size_t(touchId)).Get() == tile; }
  /// A finger left the board without being lifted.
  void CheckToReleaseTile(int touchId);
  void ReleasePressedTiles();

  void Add(TileItem& tile) { queue_.push_back(tile); }
  bool IsAnyWaiting() const { return !queue_.empty(); }
  std::size_t WaitingCount() const { return queue_.size(); }
  /// None if it has gone meanwhile.
  Ref<TileItem> TakeNext();
  /// They came too late.
  void HandBack();

 private:
  std::array<Ref<TileItem>, 5> pressed_;  ///< by finger
  std::deque<Ref<TileItem>> queue_;
};

}  // namespace quillon
