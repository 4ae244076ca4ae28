#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/core/Task.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

class GameplayCollectionArea;

/// The tiles that the player holds, from left to right, and the triples on their way out. `GameplayCollectionArea`
/// knows where the slots are, and how many.
///
/// Three alike count as gone at once: they only clear when the last of them has landed.
class Tray : public OutlivesItsTasks {
 public:
  Ref<GameplayCollectionArea> Area;

  /// Also those that are about to clear.
  TileList& Tiles() { return tiles_; }
  const TileList& Tiles() const { return tiles_; }
  std::vector<std::int32_t> ItemIds() const;

  bool IsFull() const;
  /// And nothing in it is about to go.
  bool IsFullForGood() const;
  bool IsAllLeaving() const;
  /// A triple will make room as soon as its last tile has landed.
  bool IsRoomComing() const;

  /// Forgets the tiles that are about to clear. False if there are none.
  bool MakeRoom();
  /// Puts the tile beside those like it, and lets it fly there. The others make way.
  void Insert(TileItem& tile, bool isHint);
  enum class Wait { ForTriples, No };
  /// Moves the tiles to their slots.
  Task<> SetHeldTilePositions(Wait wait);

  // Three alike.
  using ThreeTiles = std::array<Ref<TileItem>, 3>;
  /// From now on they don't count.
  ThreeTiles MarkTriple(const std::array<std::size_t, 3>& places);
  /// Clears them when the newest has landed. The last three of a phase wait until they have the tray for themselves.
  void ClearTriple(const ThreeTiles& triple, TileItem& newest, bool isLast, std::function<void(ThreeTiles)> whenGone);
  bool IsAnyClearing() const { return clearingCount_ > 0; }
  /// Into the tray, or out of it.
  bool IsAnyOnItsWay() const;

  /// Another board begins: what still goes on here ends.
  void Clear();

 private:
  Task<> ClearLanded(ThreeTiles triple, bool isLast, std::function<void(ThreeTiles)> whenGone);

  TileList tiles_;
  std::int32_t clearingCount_ = 0;  ///< triples on their way out
  TokenSource board_;
};

}  // namespace quillon
