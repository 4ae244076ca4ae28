/*
 * Carries out the moves of one phase and keeps its list of free tiles up to date after each.
 * Taking and hinting go through Collect, which uses Leave to lift a tile off the board, while Undo
 * and PlayOn bring tiles back through Return. Leave and Return change the cover counts and the
 * free list together; Shuffle leaves the counts alone and rebuilds the list.
 */
#include "gameplay/rules/Board.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <tuple>

#include "gameplay/rules/TrayRules.h"

namespace quillon {
namespace {

/// The faces in the tray. A hint may fill it beyond its end, but never by more than two tiles.
class TrayFaces {
 public:
  TrayFaces(const Board& board) {
    for (std::uint16_t tile : board.Tray()) faces_[count_++] = board.ItemId(tile);
  }
  operator std::span<const std::int32_t>() const { return {faces_.data(), count_}; }
  std::int32_t operator[](std::size_t place) const { return faces_[place]; }

 private:
  // With the extra slot a hint may start at 7 tiles and add three before the triple clears: 10 for
  // a moment, within these 11.
  std::array<std::int32_t, Board::TrayCapacity + 4> faces_;
  std::size_t count_ = 0;
};

}  // namespace

// The initialisers read layout_, not the emptied parameter, which works because layout_ is
// declared before the other two.
Board::Board(std::shared_ptr<const BoardLayout> layout, std::vector<std::int32_t> itemIds)
    : layout_(std::move(layout)), coverCounts_(layout_->CoverCounts()), tilesLeft_(layout_->Count()) {
  if (itemIds.size() != std::size_t(tilesLeft_)) throw std::invalid_argument("a board needs one face a tile");
  for (std::size_t i = 0; i < itemIds.size(); i++) {
    tiles_.push_back({itemIds[i], std::uint16_t(i), 0, 0, true, false});
    tileAt_.push_back(std::uint16_t(i));
  }
  for (std::uint16_t tile : layout_->Order()) tiles_[tile].Turn = nextTurn_++;
  free_.reserve(tiles_.size());
  tray_.reserve(TrayCapacity + 4);
  lastMoves_.reserve(tiles_.size());
  for (int tile = 0; tile < tilesLeft_; tile++) {
    if (IsFree(tile)) AddFree(tile);
  }
}

ResultType Board::Result() const {
  if (tilesLeft_ == 0) return ResultType::Win;
  if (IsTrayFull()) return ResultType::CapacityExceed;
  if (free_.empty()) return ResultType::OutOfMoves;
  return ResultType::None;
}

bool Board::Take(int tile) {
  if (IsTrayFull() || !IsFree(tile)) return false;
  // A tile that completed a triple has left the tray again, so there is nothing to undo. Tiles
  // that a hint collects aren't recorded either.
  if (!Collect(tile)) lastMoves_.push_back(std::uint16_t(tile));
  return true;
}

bool Board::Undo() {
  if (IsTrayFull()) return false;
  // Moves whose tile has since cleared are dropped on the way. After A, B, A and a third A that
  // clears them, the record is A, B, A: the last A is skipped and B goes back.
  while (!lastMoves_.empty()) {
    const auto last = std::ranges::find(tray_, lastMoves_.back());
    lastMoves_.pop_back();
    if (last == tray_.end()) continue;
    ReturnFromTray(std::size_t(last - tray_.begin()));
    return true;
  }
  return false;
}

bool Board::Hint(Random& random) {
  if (IsTrayFull()) return false;
  const std::vector<int> left = TilesByReach();
  auto alike = [&](std::int32_t face) {
    return std::ranges::count_if(left, [&](int tile) { return face != Joker && ItemId(tile) == face; });
  };

  const TrayFaces tray(*this);
  std::int32_t face = Joker;
  int missing = 1;
  for (std::size_t i = 1; i < tray_.size() && face == Joker; i++) {
    // Comparing neighbours is enough only as long as equal faces lie side by side in the tray.
    if (tray[i] == tray[i - 1] && alike(tray[i]) >= 1) face = tray[i];
  }
  for (std::size_t i = 0; i < tray_.size() && face == Joker; i++) {
    if (alike(tray[i]) >= 2) face = tray[i], missing = 2;
  }
  int begun = -1;
  if (face == Joker) {
    std::vector<int> beginnings;
    std::ranges::copy_if(left, std::back_inserter(beginnings), [&](int tile) { return alike(ItemId(tile)) >= 3; });
    if (beginnings.empty()) return false;
    const auto freeOnes = std::ranges::count_if(beginnings, [&](int tile) { return IsFree(tile); });  // come first
    const auto choice = freeOnes > 0 ? freeOnes : std::ssize(beginnings);
    // `beginnings` keeps the order of TilesByReach, so the first `freeOnes` entries are the free
    // ones. Only if there are none does a covered tile begin the triple; Collect takes those too.
    begun = beginnings[std::size_t(random.Int(0, static_cast<std::int32_t>(choice)))];
    face = ItemId(begun);
    missing = 2;
    Collect(begun);
  }
  for (int tile : left) {
    if (missing == 0) break;
    // `left` was listed before anything was collected, so it still holds the tile that began the
    // triple.
    if (tile == begun || ItemId(tile) != face) continue;
    if (IsOnBoard(tile)) Collect(tile);  // it may have gone meanwhile, for a joker that took its place
    missing--;
  }
  return true;
}

// The tiles swap places among themselves, so the same places stay occupied and coverCounts_
// remains right. Tiles in the tray keep their places, which aren't dealt out, so they can still
// return to them.
void Board::Shuffle(Random& random) {
  std::vector<std::uint16_t> moved, places;
  for (int tile = 0; tile < static_cast<int>(tiles_.size()); tile++) {
    if (IsOnBoard(tile) && (tiles_[std::size_t(tile)].WasCollected || !IsBound((*layout_)[tile].Type))) {
      moved.push_back(std::uint16_t(tile));
    }
  }
  std::ranges::sort(moved, {}, [&](std::uint16_t tile) { return std::tuple(Place(tile).Layer, tiles_[tile].Turn); });
  for (std::uint16_t tile : moved) places.push_back(tiles_[tile].Place);
  // Place i is swapped with one from 0 to i, itself included; Int must therefore exclude its upper
  // end.
  for (std::size_t i = 1; i < places.size(); i++) {
    std::swap(places[i], places[std::size_t(random.Int(0, static_cast<std::int32_t>(i) + 1))]);
  }

  for (std::size_t i = 0; i < moved.size(); i++) {
    Tile& tile = tiles_[moved[i]];
    tile.Place = places[i];
    tile.Turn = nextTurn_++;
    tile.WasCollected = true;  // nothing binds it any more
    tileAt_[places[i]] = moved[i];
  }
  free_.clear();
  for (int tile = 0; tile < static_cast<int>(tiles_.size()); tile++) {
    if (IsFree(tile)) AddFree(tile);
  }
}

void Board::PlayOn(Random& random) {
  // A tray of seven keeps its two leftmost tiles. The returned ones count as collected, so the
  // shuffle may move them whatever their type.
  for (int i = 0; i < 5 && !tray_.empty(); i++) ReturnFromTray(tray_.size() - 1);
  Shuffle(random);
}

void Board::TakeUpAgain(std::span<const std::uint16_t> tiles) {
  for (std::uint16_t tile : tiles) tiles_[tile].Turn = nextTurn_++;
  // Only the moves of tiles that lie in the tray are kept with a board.
  std::erase_if(lastMoves_, [this](std::uint16_t tile) { return std::ranges::count(tray_, tile) == 0; });
}

void Board::AddFree(int tile) {
  tiles_[std::size_t(tile)].FreeIndex = std::uint16_t(free_.size());
  free_.push_back(std::uint16_t(tile));
}

void Board::RemoveFree(int tile) {
  // The last entry fills the gap: removing 4 from {4, 7, 9} leaves {9, 7}, and 9 gets index 0. The
  // tile must be listed, or its index is stale.
  const std::uint16_t index = tiles_[std::size_t(tile)].FreeIndex;
  free_[index] = free_.back();
  tiles_[free_[index]].FreeIndex = index;
  free_.pop_back();
}

void Board::Leave(int tile) {
  // Must come before IsOnBoard is cleared, since IsFree would then be false and the tile would
  // stay listed.
  if (IsFree(tile)) RemoveFree(tile);
  tiles_[std::size_t(tile)].IsOnBoard = false;
  tilesLeft_--;
  for (std::uint16_t place : layout_->Below(PlaceOf(tile))) {
    if (--coverCounts_[place] == 0 && IsOnBoard(tileAt_[place])) AddFree(tileAt_[place]);
  }
}

void Board::Return(int tile) {
  for (std::uint16_t place : layout_->Below(PlaceOf(tile))) {
    // Asked before the count rises, because afterwards the tile no longer passes as free and would
    // stay in the list.
    if (IsFree(tileAt_[place])) RemoveFree(tileAt_[place]);
    coverCounts_[place]++;
  }
  tiles_[std::size_t(tile)].IsOnBoard = true;
  tiles_[std::size_t(tile)].Turn = nextTurn_++;
  tilesLeft_++;
  // A hint can take a tile from under others, so a returning one may still be covered.
  if (IsFree(tile)) AddFree(tile);
}

void Board::ReturnFromTray(std::size_t trayPlace) {
  const std::uint16_t tile = tray_[trayPlace];
  tray_.erase(tray_.begin() + std::ptrdiff_t(trayPlace));
  Return(tile);
}

bool Board::Collect(int tile) {
  Leave(tile);
  tiles_[std::size_t(tile)].WasCollected = true;
  const std::int32_t face = ItemId(tile);
  tray_.insert(tray_.begin() + std::ptrdiff_t(FindTrayPlace(TrayFaces(*this), face)), std::uint16_t(tile));

  const std::optional<Triple> triple = FindTriple(TrayFaces(*this), face);
  if (!triple) return false;
  // Erasing from the right keeps the smaller places valid, which relies on their ascending order.
  for (std::size_t i = 3; i > 0; i--) tray_.erase(tray_.begin() + std::ptrdiff_t(triple->Places[i - 1]));
  triples_++;
  if (triple->Spare) {
    const std::vector<int> left = TilesByReach();
    const auto spare = std::ranges::find_if(
        left, [&](int other) { return *triple->Spare == Joker || ItemId(other) == *triple->Spare; });
    // The spare tile leaves the board without entering the tray; a spare of Joker accepts any
    // tile, so the easiest to reach goes.
    if (spare != left.end()) Leave(*spare);
  }
  return true;
}

std::vector<int> Board::TilesByReach() const {
  std::vector<int> left;
  for (int tile = 0; tile < static_cast<int>(tiles_.size()); tile++) {
    if (IsOnBoard(tile)) left.push_back(tile);
  }
  // Free tiles come first, then lower layers, then earlier turns. Turns are unique, so there are
  // no ties for the unstable sort to settle.
  std::ranges::sort(
      left, {}, [&](int tile) { return std::tuple(!IsFree(tile), Place(tile).Layer, tiles_[std::size_t(tile)].Turn); });
  return left;
}

}  // namespace quillon
