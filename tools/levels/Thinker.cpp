/*
 * Picks the next tap by drawing up a plan for each face and playing it through in a simulated
 * tray. Choose first lets LookAt renew what shows; then, face by face, PlanFor leaves a plan in
 * `plan_`, and CostOf uses it up and leaves its opening move in `firstTap_`. These members are
 * shared scratch space, so the calls have to keep that order. `above_` depends on the layout
 * alone, which is why PlayThinking can keep one object for a whole game.
 */
#include <algorithm>
#include <array>

#include "Players.h"
#include "data/levels/LevelProblems.h"
#include "gameplay/rules/Board.h"

namespace quillon {
namespace {

/// Plans with every face that shows, and digs for what the tray waits for.
class Thinker {
 public:
  explicit Thinker(const Deal& deal) : above_(std::size_t(deal.Layout->Count())) {
    for (int tile = 0; tile < deal.Layout->Count(); tile++) {
      // Turns the layout's links round: `above_[t]` lists what the deal laid on t. It isn't
      // updated later, so its readers ask IsOnBoard too.
      for (std::uint16_t lower : deal.Layout->Below(tile)) above_[lower].push_back(std::uint16_t(tile));
    }
    for (std::int32_t face : deal.ItemIds) faces_ = std::max(faces_, std::size_t(face) + 1);
  }

  /// The tile that leads to the cheapest triple, or −1 if he sees none that the tray has room for.
  int Choose(const Board& board, Random& random) {
    LookAt(board);
    int best = -1;
    // A plan that overfills the tray costs 1000 and so doesn't get below this; if no plan does, −1
    // remains and the callers turn to the careful player's choice.
    float leastCost = 1000;
    for (std::size_t face = 1; face < faces_; face++) {
      if (!PlanFor(board, face)) continue;
      const float cost = CostOf(board) + random.Float() * 0.1f;
      if (cost < leastCost) best = firstTap_, leastCost = cost;
    }
    return best;
  }

 private:
  /// Finds out which tiles show, if only by a corner.
  void LookAt(const Board& board) {
    seen_.assign(faces_, {});
    inTray_.assign(faces_, 0);
    for (std::uint16_t tile : board.Tray()) inTray_[std::size_t(board.ItemId(tile))]++;
    isSeen_.assign(above_.size(), false);
    // A tile covers four cells, so the grid has one row and one column more than BoardRows and
    // BoardColumns. A tile at X 3, Y 5 fills columns 3 and 4 of rows 5 and 6.
    std::array<std::array<std::int32_t, BoardColumns + 1>, BoardRows + 1> highest{};
    auto cells = [&](std::size_t tile, auto visit) {
      const BoardLayout::Place& place = board.Place(int(tile));
      for (int cell = 0; cell < 4; cell++) {
        visit(highest[std::size_t(place.Y + cell / 2)][std::size_t(place.X + cell % 2)], place.Layer);
      }
    };
    for (std::size_t tile = 0; tile < above_.size(); tile++) {
      if (board.IsOnBoard(int(tile))) cells(tile, [](int& top, int layer) { top = std::max(top, layer); });
    }
    // Only now are the heights final. Being the highest in one of its four cells is enough for a
    // tile to show.
    for (std::size_t tile = 0; tile < above_.size(); tile++) {
      if (!board.IsOnBoard(int(tile))) continue;
      cells(tile, [&](int top, int layer) { isSeen_[tile] = isSeen_[tile] || top == layer; });
      if (isSeen_[tile]) seen_[std::size_t(board.ItemId(int(tile)))].push_back(std::uint16_t(tile));
    }
  }

  /// Puts into `plan_` what must go for a triple of this face, in an order that the board allows.
  bool PlanFor(const Board& board, std::size_t face) {
    const int missing = 3 - inTray_[face];
    plan_.clear();
    if (std::ssize(seen_[face]) < missing) return false;
    auto isPlanned = [&](std::uint16_t tile) { return std::ranges::find(plan_, tile) != plan_.end(); };
    while (std::ranges::count_if(seen_[face], isPlanned) < missing) {
      std::size_t least = 1000;
      for (std::uint16_t tile : seen_[face]) {
        if (isPlanned(tile)) continue;
        // Each try starts from the plan so far, so tiles that two digs share are counted once.
        // Digging for one tile may bring in another of the same face that lies on it.
        way_ = plan_;
        Dig(board, tile);
        if (way_.size() < least) least = way_.size(), bestWay_ = way_;
      }
      plan_ = bestWay_;
    }
    return true;
  }

  // Appends what still lies on the tile before the tile itself, so the result can be tapped from
  // front to back.
  void Dig(const Board& board, std::uint16_t tile) {
    for (std::uint16_t upper : above_[tile]) {
      if (board.IsOnBoard(upper) && std::ranges::find(way_, upper) == way_.end()) Dig(board, upper);
    }
    way_.push_back(tile);
  }

  /// Plays the plan in his head: what is full, and what stays behind.
  float CostOf(const Board& board) {
    counts_ = inTray_;
    int held = int(board.Tray().size()), most = held;
    const std::size_t length = plan_.size();
    firstTap_ = -1;
    while (!plan_.empty()) {
      const std::uint16_t tile = TakeNext(board);
      if (firstTap_ < 0) firstTap_ = tile;
      held++;
      int& count = counts_[std::size_t(board.ItemId(tile))];
      // A tile that doesn't show is dead weight, since he can't know its face. A third one clears
      // before the peak is taken: from 6 held the tray goes to 4, and `most` stays 6.
      if (isSeen_[tile] && ++count == 3) {
        count = 0, held -= 3;
      } else {
        most = std::max(most, held);
      }
    }
    if (most >= board.Capacity()) return 1000;
    // With 2 left over, a peak of 5 and 4 taps this is 4 + 2.5 + 0.4 = 6.9. One tile left behind
    // weighs as much as 20 taps.
    return float(held) * 2 + float(most) * 0.5f + float(length) * 0.1f;
  }

  /// Of the planned tiles that are free by then, the one that its likes wait for.
  std::uint16_t TakeNext(const Board& board) {
    // The front of the plan is always free, because Dig put its covers before it and they are gone
    // by now.
    auto next = plan_.begin();
    int bestWait = -1;
    for (auto tile = plan_.begin(); tile != plan_.end(); ++tile) {
      const bool isCovered = std::ranges::any_of(above_[*tile], [&](std::uint16_t upper) {
        return board.IsOnBoard(upper) && std::ranges::find(plan_, upper) != plan_.end();
      });
      if (isCovered) continue;
      const int waiting = isSeen_[*tile] ? counts_[std::size_t(board.ItemId(*tile))] : 0;
      if (waiting > bestWait) next = tile, bestWait = waiting;
    }
    const std::uint16_t taken = *next;
    plan_.erase(next);
    return taken;
  }

  std::vector<std::vector<std::uint16_t>> above_, seen_;
  std::vector<bool> isSeen_;
  std::vector<int> inTray_, counts_;
  std::vector<std::uint16_t> plan_, way_, bestWay_;
  std::size_t faces_ = 0;
  int firstTap_ = -1;
};

}  // namespace

int ChooseThinking(const Deal& deal, const Board& board, Random& random) {
  const int tile = Thinker(deal).Choose(board, random);
  return tile >= 0 ? tile : ChooseCarefully(board, random);
}

bool PlayThinking(const Deal& deal, Random& random) {
  Thinker thinker(deal);
  Board board(deal.Layout, deal.ItemIds);
  while (board.Result() == ResultType::None) {
    const int tile = thinker.Choose(board, random);
    board.Take(tile >= 0 ? tile : ChooseCarefully(board, random));
  }
  return board.Result() == ResultType::Win;
}

}  // namespace quillon
