#include <algorithm>
#include <array>
#include <bit>
#include <stdexcept>
#include <unordered_set>
#include <utility>

#include "Players.h"
#include "gameplay/rules/Board.h"

namespace quillon {
namespace {

constexpr int MostFacesSearched = 64;

/// A set of tiles.
template <std::size_t Words>
struct Tiles {
  std::array<std::uint64_t, Words> Bits{};

  void Add(std::size_t tile) { Bits[tile / 64] |= 1ull << tile % 64; }
  void Remove(std::size_t tile) { Bits[tile / 64] &= ~(1ull << tile % 64); }
  bool Has(std::size_t tile) const { return Bits[tile / 64] >> tile % 64 & 1; }
  bool operator==(const Tiles&) const = default;
  void operator|=(const Tiles& other) {
    for (std::size_t i = 0; i < Words; i++) Bits[i] |= other.Bits[i];
  }

  int CountWith(const Tiles& other) const {
    int count = 0;
    for (std::size_t i = 0; i < Words; i++) count += std::popcount(Bits[i] & other.Bits[i]);
    return count;
  }
  int CountWithout(const Tiles& other) const {
    int count = 0;
    for (std::size_t i = 0; i < Words; i++) count += std::popcount(Bits[i] & ~other.Bits[i]);
    return count;
  }
  bool IsWithin(const Tiles& other) const {
    std::uint64_t outside = 0;
    for (std::size_t i = 0; i < Words; i++) outside |= Bits[i] & ~other.Bits[i];
    return outside == 0;
  }
  /// The last tile that is in both; there must be one.
  std::size_t LastWith(const Tiles& other) const {
    std::size_t i = Words - 1;
    while ((Bits[i] & other.Bits[i]) == 0) i--;
    return i * 64 + 63 - std::size_t(std::countl_zero(Bits[i] & other.Bits[i]));
  }
  template <class Visit>
  void Each(Visit visit) const {
    for (std::size_t i = 0; i < Words; i++) {
      for (std::uint64_t bits = Bits[i]; bits; bits &= bits - 1) visit(i * 64 + std::size_t(std::countr_zero(bits)));
    }
  }
  std::uint64_t Hash() const {
    std::uint64_t hash = 0;
    for (std::uint64_t word : Bits) hash = (std::rotl(hash, 23) ^ word) * 0x9E3779B97F4A7C15;
    return hash ^ hash >> 31;
  }
};

/// Plays many games of one deal side by side and goes on with the most promising ones. What can be cleared right away
/// is, so that only tiles that stay in the tray are a choice.
template <std::size_t Words>
class Search {
 public:
  Search(const Deal& deal, std::span<const std::int32_t> faces) : layout_(*deal.Layout), inTray_(deal.InTray) {
    const std::size_t count = std::size_t(layout_.Count());
    above_.resize(count), buried_.resize(count);
    for (std::size_t tile = 0; tile < count; tile++) {
      for (std::uint16_t lower : layout_.Below(int(tile))) above_[lower].Add(tile);
      faces_.push_back(std::uint8_t(std::ranges::lower_bound(faces, deal.ItemIds[tile]) - faces.begin()));
      alike_[faces_.back()].Add(tile);
      all_.Add(tile);
    }
    // From the highest layer down, so that what lies on a covering tile is known already.
    for (auto tile = layout_.Order().rbegin(); tile != layout_.Order().rend(); ++tile) {
      buried_[*tile] = above_[*tile];
      above_[*tile].Each([&](std::size_t upper) { buried_[*tile] |= buried_[upper]; });
    }
  }

  /// The taps of a game that is won, or none. The more games, the surer, and the slower.
  std::vector<std::uint16_t> Run(std::size_t games) {
    steps_.clear();
    std::vector<std::uint16_t> taps;
    std::vector<Game> current{Start(taps)}, next;
    std::unordered_set<std::uint64_t> seen;
    while (!current.empty()) {
      next.clear();
      seen.clear();
      for (const Game& game : current) {
        if (game.Taken == all_) return TapsOf(game);
        if (game.InTray >= Board::TrayCapacity - 1) continue;
        game.Free.Each([&](std::size_t tile) {
          Game changed = game;
          taps.clear();
          Take(changed, tile, taps);
          if (!seen.insert(changed.Taken.Hash()).second) return;
          changed.Worth = WorthOf(changed);
          changed.LastStep = std::uint32_t(steps_.size());
          steps_.push_back({game.LastStep, std::uint16_t(tile)});
          next.push_back(changed);
        });
      }
      if (next.size() > games) {
        std::ranges::nth_element(next, next.begin() + std::ptrdiff_t(games), std::greater(), &Game::Worth);
        next.resize(games);
      }
      std::swap(current, next);
    }
    return {};
  }

 private:
  static constexpr std::uint32_t NoStep = ~0u;
  struct Game {
    Tiles<Words> Taken, Free;
    std::uint64_t Tray[2] = {};  ///< two bits a face: how many of it wait there
    int InTray = 0;
    float Worth = 0;
    std::uint32_t LastStep = NoStep;
  };
  /// A choice that was made, and the one before it.
  struct Step {
    std::uint32_t Before;
    std::uint16_t Tile;
  };

  Game Start(std::vector<std::uint16_t>& taps) {
    Game game;
    for (std::size_t tile = 0; tile < above_.size(); tile++) {
      if (above_[tile] == Tiles<Words>()) game.Free.Add(tile);
    }
    for (std::size_t tile = 0; tile < inTray_; tile++) Collect(game, tile);
    Clear(game, ~0ull, taps);
    return game;
  }

  static int Waiting(const Game& game, std::size_t face) { return int(game.Tray[face / 32] >> face % 32 * 2 & 3); }

  /// Takes a tile and all that can be cleared then. The taps are added.
  void Take(Game& game, std::size_t tile, std::vector<std::uint16_t>& taps) {
    taps.push_back(std::uint16_t(tile));
    Clear(game, Collect(game, tile) | 1ull << faces_[tile], taps);
  }

  /// The answer has a bit for each face of which more tiles are free now.
  std::uint64_t Collect(Game& game, std::size_t tile) {
    const std::size_t face = faces_[tile];
    game.Taken.Add(tile);
    game.Free.Remove(tile);
    if (Waiting(game, face) == 2) {
      game.Tray[face / 32] &= ~(3ull << face % 32 * 2);
      game.InTray -= 2;
    } else {
      game.Tray[face / 32] += 1ull << face % 32 * 2;
      game.InTray++;
    }
    std::uint64_t freed = 0;
    for (std::uint16_t lower : layout_.Below(int(tile))) {
      if (!above_[lower].IsWithin(game.Taken)) continue;
      game.Free.Add(lower);
      freed |= 1ull << faces_[lower];
    }
    return freed;
  }

  /// Clears every triple of the changed faces that lies free, as far as the tray has room.
  void Clear(Game& game, std::uint64_t changed, std::vector<std::uint16_t>& taps) {
    std::uint64_t lacksRoom = 0;
    while (changed) {
      const std::size_t face = std::size_t(std::countr_zero(changed));
      changed &= changed - 1;
      const int missing = 3 - Waiting(game, face);
      if (game.Free.CountWith(alike_[face]) < missing) continue;
      if (game.InTray + missing > Board::TrayCapacity) {
        lacksRoom |= 1ull << face;
        continue;
      }
      for (int i = 0; i < missing; i++) {
        const std::size_t tile = game.Free.LastWith(alike_[face]);
        taps.push_back(std::uint16_t(tile));
        changed |= Collect(game, tile);
      }
      changed |= lacksRoom | 1ull << face;
      lacksRoom = 0;
    }
  }

  /// The more is gone and the fewer tiles lie on those that the tray waits for, the better.
  float WorthOf(const Game& game) const {
    float worth = 0.5f * float(game.Taken.CountWith(all_) - game.InTray * game.InTray);
    for (std::size_t half = 0; half < 2; half++) {
      for (std::uint64_t bits = game.Tray[half]; bits;) {
        const std::size_t place = std::size_t(std::countr_zero(bits)) / 2;
        bits &= ~(3ull << place * 2);
        worth -= float(BurdenOn(half * 32 + place, game));
      }
    }
    return worth;
  }

  /// How many tiles must go before a face that waits in the tray can be cleared.
  int BurdenOn(std::size_t face, const Game& game) const {
    int least = 1000, second = 1000;
    alike_[face].Each([&](std::size_t tile) {
      if (game.Taken.Has(tile)) return;
      const int burden = buried_[tile].CountWithout(game.Taken);
      if (burden < least) {
        second = std::exchange(least, burden);
      } else {
        second = std::min(second, burden);
      }
    });
    return Waiting(game, face) == 2 ? least : least + second;
  }

  std::vector<std::uint16_t> TapsOf(const Game& end) {
    std::vector<std::uint16_t> choices, taps;
    for (std::uint32_t step = end.LastStep; step != NoStep; step = steps_[step].Before) {
      choices.push_back(steps_[step].Tile);
    }
    Game game = Start(taps);
    for (auto choice = choices.rbegin(); choice != choices.rend(); ++choice) Take(game, *choice, taps);
    return taps;
  }

  const BoardLayout& layout_;
  std::size_t inTray_;
  std::vector<Tiles<Words>> above_, buried_;  ///< by tile: what covers it, and all that must go first
  std::vector<std::uint8_t> faces_;
  std::array<Tiles<Words>, MostFacesSearched> alike_;
  Tiles<Words> all_;
  std::vector<Step> steps_;
};

template <std::size_t Words>
std::vector<std::uint16_t> FindWayWith(const Deal& deal, std::span<const std::int32_t> faces) {
  Search<Words> search(deal, faces);
  for (std::size_t games : {4, 32, 256, 1024}) {
    std::vector<std::uint16_t> taps = search.Run(games);
    if (!taps.empty()) return taps;
  }
  return {};
}

}  // namespace

std::vector<std::uint16_t> FindWay(const Deal& deal) {
  std::vector<std::int32_t> faces = deal.ItemIds;
  std::ranges::sort(faces);
  faces.erase(std::ranges::unique(faces).begin(), faces.end());
  const int count = deal.Layout->Count();
  if (count > 2048 || faces.size() > MostFacesSearched)
    throw std::runtime_error("this level is too large to be solved");
  if (count <= 128) return FindWayWith<2>(deal, faces);
  if (count <= 256) return FindWayWith<4>(deal, faces);
  if (count <= 512) return FindWayWith<8>(deal, faces);
  return FindWayWith<32>(deal, faces);
}

}  // namespace quillon
