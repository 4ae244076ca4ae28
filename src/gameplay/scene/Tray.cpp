/*
 * Holds the row of collected tiles and takes matched triples out of it. A tile goes in beside its
 * like; a triple is first marked, then waits for its tiles to land, plays its animation and leaves
 * the row, after which the others close up. The flags `PreMatching` and `Matching` on the tiles
 * tell these stages apart, and a counter tracks triples that still clear. Waits and callbacks are
 * bound to the token of the board, so that they end with it.
 */
#include "gameplay/scene/Tray.h"

#include <algorithm>

#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/rules/TrayRules.h"

namespace quillon {
namespace {

bool IsLeaving(const Ref<TileItem>& tile) { return tile->PreMatching || tile->Matching; }
bool IsClearing(const Ref<TileItem>& tile) { return tile->Matching; }
bool IsFlying(const Ref<TileItem>& tile) { return tile->Moving || tile->Collecting || tile->IsHinting; }

}  // namespace

std::vector<std::int32_t> Tray::ItemIds() const {
  std::vector<std::int32_t> ids;
  for (const Ref<TileItem>& tile : tiles_) ids.push_back(tile->ItemId());
  return ids;
}

// Counts marked tiles too, as long as they are in the row.
bool Tray::IsFull() const { return std::ssize(tiles_) >= Area->GetCollectionCapacityWithBooster(); }

bool Tray::IsFullForGood() const {
  // With 7 tiles, 3 of them marked, and a capacity of 7, 4 remain: `IsFull` is true, but this is
  // false.
  return std::ssize(tiles_) - std::ranges::count_if(tiles_, IsLeaving) >= Area->GetCollectionCapacityWithBooster();
}

// Also true for an empty tray.
bool Tray::IsAllLeaving() const { return std::ranges::all_of(tiles_, IsLeaving); }

bool Tray::IsRoomComing() const {
  return std::ranges::any_of(tiles_, [](const Ref<TileItem>& tile) { return tile->PreMatching && !tile->Matching; });
}

// Only the row forgets them. A triple on its way out has its own references and still counts in
// `clearingCount_`.
bool Tray::MakeRoom() { return std::erase_if(tiles_, IsLeaving) > 0; }

void Tray::Insert(TileItem& tile, bool isHint) {
  const std::size_t place = FindTrayPlace(ItemIds(), tile.ItemId());
  tiles_.insert(tiles_.begin() + std::ptrdiff_t(place), tile);
  // Tiles left of the new one keep their slots. If it goes to place 1 of a row of three, places 1
  // to 3 get a new order and target, and only place 1 jumps.
  for (std::size_t i = place; i < tiles_.size(); i++) {
    TileItem& held = *tiles_[i];
    held.SetSortingOrder(std::int32_t(i) + GameplayCollectionArea::GetHeldItemSortOrder());
    held.AnimationHolder->CollectAnimation(Area->GetCollectionPosition(i), {.Jump = i == place, .Hint = isHint});
  }
}

Task<> Tray::SetHeldTilePositions(Wait wait) {
  if (wait == Wait::ForTriples) {
    co_await Until([this] { return std::ranges::none_of(tiles_, IsClearing); }).Under(board_.Get());
  }
  for (std::size_t i = 0; i < tiles_.size(); i++) {
    TileItem& tile = *tiles_[i];
    // Leaving tiles are not moved, but still take up their index, so those to their right keep a
    // gap until the triple is erased.
    if (tile.PreMatching || tile.Matching) continue;
    tile.SetSortingOrder(std::int32_t(i) + GameplayCollectionArea::GetHeldItemSortOrder());
    // One that still flies turns towards its new slot, or slides there when it has landed.
    tile.Move(Area->GetCollectionPosition(i),
              wait == Wait::ForTriples ? TileItem::MoveType::Slide : TileItem::MoveType::SlideBack);
  }
}

// Three alike.

Tray::ThreeTiles Tray::MarkTriple(const std::array<std::size_t, 3>& places) {
  ThreeTiles triple;
  for (std::size_t i = 0; i < 3; i++) {
    triple[i] = tiles_[places[i]];
    triple[i]->PreMatching = true;
  }
  return triple;
}

void Tray::ClearTriple(const ThreeTiles& triple, TileItem& newest, bool isLast,
                       std::function<void(ThreeTiles)> whenGone) {
  // Raised before the tiles land, so `IsAnyClearing` is true from here on; `finish` lowers it
  // again.
  ++clearingCount_;
  newest.SetWaitingMoveCallback([this, board = board_.Get(), triple, isLast, whenGone = std::move(whenGone)] {
    if (!board.IsCancelled()) ClearLanded(triple, isLast, whenGone).Under(board);
  });
  SetHeldTilePositions(Wait::ForTriples);
}

Task<> Tray::ClearLanded(ThreeTiles triple, bool isLast, std::function<void(ThreeTiles)> whenGone) {
  // The newest has landed, but the other two may still be shifting or hinting.
  co_await Until([triple] { return std::ranges::none_of(triple, IsFlying); });
  // Left to right on screen, as the index given to `Match3Animation` follows this order.
  std::ranges::sort(triple, {}, [](const Ref<TileItem>& tile) { return tile->Place().Position().x; });
  for (const Ref<TileItem>& tile : triple) {
    if (tile->Matching) co_return;
    tile->Matching = true;
  }
  if (isLast) {
    // A count of 1 means that only this triple is left, so the row can be replaced by it.
    co_await Until([this] { return clearingCount_ == 1; });
    tiles_.assign(triple.begin(), triple.end());
  }
  auto finish = [this, board = board_.Get(), triple, whenGone] {
    if (board.IsCancelled()) return;
    clearingCount_ = std::max(0, clearingCount_ - 1);
    // Erase first, then move: the slots follow from the index. When places 1 to 3 of five go, the
    // tile at 4 slides to 1.
    std::erase_if(tiles_, [&](const Ref<TileItem>& tile) { return std::ranges::count(triple, tile) > 0; });
    SetHeldTilePositions(Wait::No);
    whenGone(triple);
  };
  for (int i = 0; i < 3; i++) triple[std::size_t(i)]->Match3Animation(i, finish, isLast);
}

bool Tray::IsAnyOnItsWay() const {
  return IsAnyClearing() || std::ranges::any_of(tiles_, [](const Ref<TileItem>& tile) { return tile->Collecting; });
}

void Tray::Clear() {
  // Callbacks hold the old token and check it, so none of them touches the new row.
  board_.Renew();
  tiles_.clear();
  clearingCount_ = 0;
}

}  // namespace quillon
