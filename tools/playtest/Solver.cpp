/*
 * Copies the running scene into a deal and a board of the rules, searches there, and hands back
 * the scene's own tiles. Tiles go by index: the tile list, the item ids and the places of the
 * layout share one order, with the tray's tiles in front, so an index that comes from the rules
 * leads straight to a tile of the scene. The searches play on boards of their own and leave the
 * scene as it is.
 */
#include "playtest/Solver.h"

#include <algorithm>

#include "gameplay/rules/Board.h"
#include "gameplay/scene/GameplayScene.h"
#include "levels/Players.h"

namespace quillon {
namespace {

/// The scene as the rules see it. What waits in the tray comes first, on places where it covers nothing.
struct Position {
  explicit Position(const GameplayScene& scene) : HasExtraSlot(scene.IsPlusOneActive()) {
    std::vector<BoardLayout::Place> places;
    for (const Ref<TileItem>& tile : scene.HeldTiles()) {
      // Tiles already in a match are left out, or they would still fill the tray of the rules.
      if (tile->PreMatching || tile->Matching) continue;
      places.push_back({.X = -10 - 2 * std::int32_t(places.size()), .Y = -10});
      Tiles.push_back(tile);
    }
    Deal.InTray = Tiles.size();
    for (const Ref<TileItem>& tile : scene.TilesInPlay()) {
      const TileItemData& data = *tile->TileItemData;
      places.push_back({data.GridData.X, data.GridData.Y, data.Layer, data.Type});
      Tiles.push_back(tile);
    }
    for (const Ref<TileItem>& tile : Tiles) Deal.ItemIds.push_back(tile->ItemId());
    Deal.Layout = std::make_shared<BoardLayout>(std::move(places));
  }

  Board LayOut() const {
    Board board(Deal.Layout, Deal.ItemIds);
    if (HasExtraSlot) board.OpenExtraSlot();
    // The first InTray indices are the held tiles; taking them brings a fresh board to where the
    // scene stands.
    for (std::size_t tile = 0; tile < Deal.InTray; tile++) board.Take(int(tile));
    return board;
  }

  bool HasExtraSlot;
  TileList Tiles;
  quillon::Deal Deal;
};

}  // namespace

TileList FindWayToWin(const GameplayScene& scene) {
  const Position position(scene);
  TileList way;
  for (std::uint16_t tile : FindWay(position.Deal)) way.push_back(position.Tiles[tile]);
  return way;
}

// Plays random games from the same position until one overfills the tray, and gives up with an
// empty list after 200. The fixed seed makes the same position give the same way.
TileList FindWayToLose(const GameplayScene& scene) {
  constexpr int mostTries = 200;
  const Position position(scene);
  Random random(1);
  for (int attempt = 0; attempt < mostTries; attempt++) {
    Board board = position.LayOut();
    auto makesTriple = [&board](int tile) {
      return std::ranges::count(board.Tray(), board.ItemId(tile), [&](int held) { return board.ItemId(held); }) == 2;
    };

    TileList way;
    while (board.Result() == ResultType::None) {
      std::vector<std::uint16_t> choice(board.FreeTiles().begin(), board.FreeTiles().end());
      // With two of a face in the tray, a third is passed over. If every free tile would complete
      // a triple, all of them stay, since nothing could be drawn from an empty choice.
      if (!std::ranges::all_of(choice, makesTriple)) std::erase_if(choice, makesTriple);
      const std::uint16_t tile = choice[std::size_t(random.Int(0, std::int32_t(choice.size())))];
      board.Take(tile);
      way.push_back(position.Tiles[tile]);
    }
    if (board.Result() == ResultType::CapacityExceed) return way;
  }
  return {};
}

Ref<TileItem> FindCarefulMove(const GameplayScene& scene, Random& random) {
  const Position position(scene);
  const Board board = position.LayOut();
  const bool digs = random.Int(0, 5) == 0;
  const int tile = digs ? ChooseThinking(position.Deal, board, random) : ChooseCarefully(board, random);
  return position.Tiles.at(std::size_t(tile));
}

}  // namespace quillon
