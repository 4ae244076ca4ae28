/*
 * Plays deals to their end with two strategies that look only at the tray and the free tiles. Play
 * sets up a new board and asks a strategy for one tile after another until there is a result;
 * whatever a strategy must remember between taps lives in variables that its lambda captures. The
 * caller's random source moves on with the choices.
 */
#include "Players.h"

#include <algorithm>

#include "gameplay/rules/Board.h"

namespace quillon {
namespace {

int CountInTray(const Board& board, std::int32_t face) {
  return static_cast<int>(std::ranges::count(board.Tray(), face, [&](int tile) { return board.ItemId(tile); }));
}

/// Whether all that is missing for a triple lies free and fits the tray.
bool CanClear(const Board& board, std::int32_t face) {
  // With one tile of the face in the tray two are missing, so two must lie free and the tray needs
  // two places, one of them for the tile that completes the triple.
  const int missing = 3 - CountInTray(board, face);
  const auto free = std::ranges::count(board.FreeTiles(), face, [&](int tile) { return board.ItemId(tile); });
  return free >= missing && static_cast<int>(board.Tray().size()) + missing <= board.Capacity();
}

template <class Choose>
bool Play(const Deal& deal, Choose choose) {
  Board board(deal.Layout, deal.ItemIds);
  while (board.Result() == ResultType::None) board.Take(choose(board));
  return board.Result() == ResultType::Win;
}

int ChooseAny(std::span<const std::uint16_t> tiles, Random& random) {
  return tiles[std::size_t(random.Int(0, static_cast<std::int32_t>(tiles.size())))];
}

}  // namespace

bool PlayCarelessly(const Deal& deal, Random& random) {
  std::vector<std::uint16_t> alike;
  return Play(deal, [&](const Board& board) {
    alike.clear();
    for (std::uint16_t tile : board.FreeTiles()) {
      if (CountInTray(board, board.ItemId(tile)) > 0) alike.push_back(tile);
    }
    return ChooseAny(alike.empty() ? board.FreeTiles() : alike, random);
  });
}

int ChooseCarefully(const Board& board, Random& random) {
  thread_local std::vector<int> inTray, free;  // by face; the hunt makes millions of moves
  std::size_t faces = 0;
  // Faces serve as indices, so the lists need one entry more than the highest face in the tray or
  // free.
  for (std::uint16_t tile : board.Tray()) faces = std::max(faces, std::size_t(board.ItemId(tile)) + 1);
  for (std::uint16_t tile : board.FreeTiles()) faces = std::max(faces, std::size_t(board.ItemId(tile)) + 1);
  inTray.assign(faces, 0), free.assign(faces, 0);
  for (std::uint16_t tile : board.Tray()) inTray[std::size_t(board.ItemId(tile))]++;
  for (std::uint16_t tile : board.FreeTiles()) free[std::size_t(board.ItemId(tile))]++;
  const int room = board.Capacity() - static_cast<int>(board.Tray().size());

  int best = -1;
  float bestWorth = -1000;
  for (std::uint16_t tile : board.FreeTiles()) {
    const std::size_t face = std::size_t(board.ItemId(tile));
    const int missing = 3 - inTray[face];
    // A triple that can be finished at once costs no room in the end. Otherwise a tile is worth what it leads to.
    float worth = free[face] >= missing && missing <= room ? 100.f - 20.f * float(missing)
                                                           : 3.f * float(inTray[face]) + 0.5f * float(free[face]);
    // Finishing is worth 80, 60 or 40 with one, two or three missing. One in the tray and two free
    // without room give 3 + 1 = 4. The random part decides between equals.
    worth += random.Float();
    if (worth > bestWorth) best = tile, bestWorth = worth;
  }
  return best;
}

CarefulGame WatchCarefully(const Deal& deal, Random& random) {
  CarefulGame game;
  game.IsWon = Play(deal, [&](const Board& board) {
    const int tile = ChooseCarefully(board, random);
    const bool isOpen = CanClear(board, board.ItemId(tile));
    // Judged before the tile is taken. Taps that are open, closed, open, open leave 2 here.
    game.Ending = isOpen ? game.Ending + 1 : 0;
    return tile;
  });
  return game;
}

}  // namespace quillon
