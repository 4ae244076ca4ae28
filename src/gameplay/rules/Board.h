#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Random.h"
#include "events/kinds/ResultType.h"
#include "gameplay/rules/BoardLayout.h"

namespace quillon {

/// One phase of a level in play: what lies on the board and in the tray once everything has landed.
///
/// Tiles are numbered as in the layout. A shuffle changes the places, never the numbers or the faces.
class Board {
 public:
  static constexpr int TrayCapacity = 7;

  /// `itemIds` are the faces that were dealt, one a tile.
  Board(std::shared_ptr<const BoardLayout> layout, std::vector<std::int32_t> itemIds);

  // What there is to see.
  bool IsOnBoard(int tile) const { return tiles_[std::size_t(tile)].IsOnBoard; }
  bool IsFree(int tile) const { return IsOnBoard(tile) && coverCounts_[PlaceOf(tile)] == 0; }
  std::int32_t ItemId(int tile) const { return tiles_[std::size_t(tile)].ItemId; }
  const BoardLayout::Place& Place(int tile) const { return (*layout_)[PlaceOf(tile)]; }
  /// The free tiles, in no order that means anything.
  std::span<const std::uint16_t> FreeTiles() const { return free_; }
  int TilesLeft() const { return tilesLeft_; }
  /// The tiles in the tray, from left to right.
  std::span<const std::uint16_t> Tray() const { return tray_; }
  int Capacity() const { return TrayCapacity + hasExtraSlot_; }
  int Triples() const { return triples_; }

  /// Where the phase stands. An empty board wins, whatever the tray holds.
  ResultType Result() const;

  // What the player can do. What can't be done changes nothing and is false; with a full tray that is all but `PlayOn`.
  bool Take(int tile);
  /// Puts the tile taken last back to its place, if it is still in the tray.
  bool Undo();
  /// Completes a triple: a pair in the tray, else a single tile there, else one that begins on the board.
  bool Hint(Random& random);
  /// Deals the places of all tiles anew, except for those bound to theirs.
  void Shuffle(Random& random);
  /// Goes on after a full tray: its last five tiles return to the board, which is then shuffled.
  void PlayOn(Random& random);
  void OpenExtraSlot() { hasExtraSlot_ = true; }
  /// He has left and comes back: all lies as it did, but the board lists its tiles in this order now.
  void TakeUpAgain(std::span<const std::uint16_t> tiles);

 private:
  struct Tile {
    std::int32_t ItemId;
    std::uint16_t Place;
    std::uint16_t FreeIndex;  ///< where the free tiles list it, while it is one
    std::uint32_t Turn;       ///< its turn in the board's list among those of its layer
    bool IsOnBoard;
    bool WasCollected;
  };

  bool IsTrayFull() const { return static_cast<int>(tray_.size()) >= Capacity(); }
  int PlaceOf(int tile) const { return tiles_[std::size_t(tile)].Place; }
  void AddFree(int tile);
  void RemoveFree(int tile);
  void Leave(int tile);
  void Return(int tile);
  /// Puts a tile of the board into the tray; true if a triple cleared.
  bool Collect(int tile);
  /// The tiles left, the easiest to reach first.
  std::vector<int> TilesByReach() const;
  void ReturnFromTray(std::size_t trayPlace);

  std::shared_ptr<const BoardLayout> layout_;
  std::vector<Tile> tiles_;
  std::vector<std::uint16_t> tileAt_;       ///< by place, whether it lies there still or not
  std::vector<std::uint16_t> coverCounts_;  ///< by place: how many tiles cover it now
  std::vector<std::uint16_t> free_, tray_, lastMoves_;
  std::uint32_t nextTurn_ = 0;
  int tilesLeft_ = 0;
  int triples_ = 0;
  bool hasExtraSlot_ = false;
};

}  // namespace quillon
