/*
 * Plays by taking open triples, the one that uncovers most first, and records where that stops
 * working. Choose weighs each face through Imagine, which tries the taps on `covers_` and then
 * undoes them. `covers_` and `left_` are kept beside the board, so both game loops call
 * Tidier::Take for each tile that they take from the board. WatchTidying lets the thinking player
 * make one tap whenever no triple is open and goes on; IsIdle ends there.
 */
#include <algorithm>

#include "Players.h"
#include "gameplay/rules/Board.h"

namespace quillon {
namespace {

/// Finds the triple that opens most. He sees what lies under it, but not further.
class Tidier {
 public:
  // Keeps references into the deal, which has to outlive it and hold at least one tile.
  explicit Tidier(const Deal& deal)
      : layout_(*deal.Layout),
        faces_(std::size_t(std::ranges::max(deal.ItemIds)) + 1),
        faceOf_(deal.ItemIds),
        covers_(layout_.CoverCounts()),
        free_(faces_),
        left_(faces_) {
    for (std::int32_t face : faceOf_) left_[std::size_t(face)]++;
  }

  /// What has to be taken for it; nothing if no triple lies open.
  std::vector<std::uint16_t> Choose(const Board& board, Random& random) {
    inTray_.assign(faces_, 0);
    for (auto& tiles : free_) tiles.clear();
    for (std::uint16_t tile : board.Tray()) inTray_[std::size_t(board.ItemId(tile))]++;
    for (std::uint16_t tile : board.FreeTiles()) free_[std::size_t(board.ItemId(tile))].push_back(tile);
    const int room = board.Capacity() - int(board.Tray().size());

    Triple best;
    for (std::size_t face = 1; face < faces_; face++) {
      const int missing = 3 - inTray_[face];
      // With 5 of 7 places full there is room for 2, so a face with none in the tray is passed
      // over though three of it lie open.
      if (std::ssize(free_[face]) < missing || missing > room) continue;
      Triple triple = Imagine(board, face, missing);
      triple.Worth += random.Float();
      if (triple.Worth > best.Worth) best = std::move(triple);
    }
    return best.Tiles;
  }

  void Take(std::uint16_t tile) {
    for (std::uint16_t lower : layout_.Below(tile)) covers_[lower]--;
    left_[std::size_t(faceOf_[tile])]--;
  }

  /// Whether the tray could still fill, with two of each face that is left.
  bool CanFail(const Board& board) const {
    // Two of each face is the most that a tray holds without a triple. With a capacity of 7, four
    // faces left make 8 and it can fill; three make 6 and it can't.
    return 2 * std::ranges::count_if(left_, [](int tiles) { return tiles > 0; }) >= board.Capacity();
  }

 private:
  struct Triple {
    std::vector<std::uint16_t> Tiles;
    float Worth = -1;
  };

  /// Where more tiles than needed lie open, he takes those that lie on most.
  Triple Imagine(const Board& board, std::size_t face, int missing) {
    constexpr float worthOfAnother = 100;
    Triple triple{.Worth = 0};
    std::vector<std::uint16_t> choice = free_[face];
    std::vector<int> within(faces_);  // reach, by face
    for (std::size_t i = 0; i < faces_; i++) within[i] = inTray_[i] + int(free_[i].size());
    // The triple itself is used up: with 1 in the tray and 4 open, 2 stay within reach.
    within[face] -= 3;
    while (missing-- > 0) {
      // Chosen one at a time, as each tap changes what the next one opens: a tile under two of
      // them comes free only with the second.
      const auto tile = std::ranges::max_element(choice, {}, [this](std::uint16_t one) { return CountOpened(one); });
      for (std::uint16_t lower : layout_.Below(*tile)) {
        if (--covers_[lower] == 0) triple.Worth++, within[std::size_t(board.ItemId(lower))]++;
      }
      triple.Tiles.push_back(*tile);
      choice.erase(tile);
    }
    // Puts back what was tried, or the next face would be judged on a board that doesn't exist.
    for (std::uint16_t tile : triple.Tiles) {
      for (std::uint16_t lower : layout_.Below(tile)) covers_[lower]++;
    }
    if (std::ranges::max(within) >= 3) triple.Worth += worthOfAnother;
    return triple;
  }

  int CountOpened(std::uint16_t tile) const {
    return int(std::ranges::count_if(layout_.Below(tile), [this](std::uint16_t lower) { return covers_[lower] == 1; }));
  }

  const BoardLayout& layout_;
  const std::size_t faces_;
  const std::vector<std::int32_t>& faceOf_;
  std::vector<std::uint16_t> covers_;  ///< how many tiles lie on each one now
  // By face.
  std::vector<std::vector<std::uint16_t>> free_;
  std::vector<int> inTray_, left_;
};

}  // namespace

TidyGame WatchTidying(const Deal& deal, Random& random) {
  Board board(deal.Layout, deal.ItemIds);
  Tidier tidier(deal);
  TidyGame game;
  int row = 0;
  for (bool isStopped = false; board.Result() == ResultType::None;) {
    std::vector<std::uint16_t> tiles = tidier.Choose(board, random);
    const bool mustThink = tiles.empty(), canFail = tidier.CanFail(board);
    // Rounded up: with 44 of 90 left, 100 − 48 makes 52.
    const int gone = 100 - board.TilesLeft() * 100 / deal.Layout->Count();
    // Stops that follow one another count as one. The last one is moved on only while the tray
    // could still fill.
    if (mustThink && !isStopped) {
      if (game.Stops++ == 0) game.FirstStop = gone;
      if (canFail) game.LastStop = gone;
    }
    isStopped = mustThink;
    row = mustThink ? 0 : row + int(tiles.size());
    game.LongestRow = std::max(game.LongestRow, row);
    if (mustThink) tiles = {std::uint16_t(ChooseThinking(deal, board, random))};
    for (std::uint16_t tile : tiles) {
      tidier.Take(tile), board.Take(tile);
      const int held = int(board.Tray().size());
      game.MostInTray = std::max(game.MostInTray, held);
      if (canFail && gone >= 50) game.LateInTray = std::max(game.LateInTray, held);
    }
  }
  return game;
}

bool IsIdle(const Deal& deal, Random& random) {
  Board board(deal.Layout, deal.ItemIds);
  Tidier tidier(deal);
  while (board.TilesLeft() * 2 > deal.Layout->Count()) {
    const std::vector<std::uint16_t> tiles = tidier.Choose(board, random);
    if (tiles.empty()) return false;
    for (std::uint16_t tile : tiles) tidier.Take(tile), board.Take(tile);
  }
  return true;
}

}  // namespace quillon
