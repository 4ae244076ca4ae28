#include "Hunt.h"

#include <algorithm>
#include <array>
#include <cstdio>

#include "Inventor.h"
#include "Trial.h"

namespace quillon {
namespace {

constexpr int TuningDeals = 100;
constexpr std::uint64_t TuningSeed = 1'000'000;  // what is chosen here is judged on other deals
constexpr int FewestFaces = 4, MostFaces = 20;

/// What a level should be like.
struct Wish {
  LevelData::LevelType Type = LevelData::LevelType::Default;
  int FewestTiles = 60, MostTiles = 130;
  bool IsForCareless = false;  ///< the share is that of careless players, else of careful ones
  int Wins = 80;               ///< percent
};

/// Ten levels rise to a hard one; behind it the player can rest.
Wish WishFor(int level, Road road) {
  if (road == Road::Days) return {.FewestTiles = 75, .MostTiles = 150, .Wins = level % 7 == 0 ? 62 : 80};
  if (level <= 30) {
    const int rest = level % 5 == 1 ? 6 : 0;
    return {.FewestTiles = 24 + level, .MostTiles = 54 + 2 * level, .IsForCareless = true, .Wins = 96 - level + rest};
  }
  if (level % 50 == 0) {
    return {.Type = LevelData::LevelType::SuperHard, .FewestTiles = 120, .MostTiles = 180, .Wins = 42};
  }
  if (level % 10 == 0) return {.Type = LevelData::LevelType::Hard, .FewestTiles = 105, .MostTiles = 165, .Wins = 54};
  constexpr std::array Steps = {0, 7, 1, -2, 3, -9, 5, 0, -3, 4};  // by the last digit
  const int climb = std::min(level, 400) / 30;
  return {.FewestTiles = 60 + climb, .MostTiles = 110 + 2 * climb, .Wins = 91 - climb + Steps[std::size_t(level % 10)]};
}

struct Candidate {
  Design Made;
  int Error = 1000;  ///< percent off the wish
};

class Hunter {
 public:
  Hunter(const Shapes& shapes, Road road) : shapes_(shapes), road_(road), album_(shapes) {}

  void Remember(const Design& design) { album_.Add(design); }

  Design Find(int level) const {
    const Wish wish = WishFor(level, road_);
    Candidate best;
    for (int round = 0; round < 6 && best.Error > 3; round++) {
      std::vector<Candidate> candidates(16);
      ForAll(candidates.size(), [&](std::size_t i) {
        const int seed = ((road_ == Road::Days ? 10'000 : 0) + level) * 100 + round * 16 + int(i);
        candidates[i].Made = {level, FewestFaces, wish.Type, Invent(level, wish, std::uint64_t(seed))};
        Tune(candidates[i], wish);
      });
      candidates.push_back(best);
      best = std::ranges::min(candidates, {}, &Candidate::Error);
    }
    std::printf("%s  # %d\n", WriteDesign(best.Made).c_str(), best.Error);
    return best.Made;
  }

 private:
  /// The parts of a level that nobody has seen yet, of the right size.
  std::vector<Part> Invent(int level, const Wish& wish, std::uint64_t seed) const {
    Inventor inventor(level, shapes_, album_, seed);
    const bool isMilestone = road_ == Road::Journey && level % 100 == 0;
    for (int layers = 2; isMilestone; layers++) {
      Design design{.Parts = inventor.WriteNumber(layers)};
      if (MakeLevel(design, shapes_).GetTotalTileDataCount() > 110) return design.Parts;
    }
    for (;;) {
      // Not every kind fits as easily, so each gets its chance before another one is tried.
      const Inventor::Kind kind = inventor.DrawKind();
      for (int i = 0; i < 40; i++) {
        Design design{.Parts = inventor.Invent(kind)};
        if (!album_.Has(design) && Fits(design, wish)) return design.Parts;
      }
    }
  }

  /// Whether a level has the right size, and something to uncover.
  bool Fits(const Design& design, const Wish& wish) const {
    const LevelCreateData level = MakeLevel(design, shapes_);
    const int tiles = level.GetTotalTileDataCount();
    if (tiles < wish.FewestTiles || tiles > wish.MostTiles) return false;
    return std::ranges::count(Trial(level).Layout().CoverCounts(), 0) * 4 < tiles * 3;
  }

  /// Finds the number of faces that comes closest to the wish: the more, the harder.
  void Tune(Candidate& candidate, const Wish& wish) const {
    int low = FewestFaces, high = MostFaces;
    while (low <= high) {
      Design design = candidate.Made;
      design.Faces = (low + high) / 2;
      const int wins = PercentWon(Trial(MakeLevel(design, shapes_)), wish, TuningDeals);
      const int error = ErrorOf(design, wins, wish);
      if (error < candidate.Error) candidate = {design, error};
      if (wins > wish.Wins) {
        low = design.Faces + 1;
      } else {
        high = design.Faces - 1;
      }
    }
    // The best of many is often only a lucky one, so all are judged on more deals.
    const Trial trial(MakeLevel(candidate.Made, shapes_));
    candidate.Error = ErrorOf(candidate.Made, PercentWon(trial, wish, 4 * TuningDeals), wish);
    for (std::uint64_t seed = TuningSeed; seed < TuningSeed + TuningDeals; seed++) {
      if (!trial.WinsBySearching(seed)) candidate.Error += 20;
    }
  }

  static int PercentWon(const Trial& trial, const Wish& wish, int deals) {
    int wins = 0;
    for (std::uint64_t seed = TuningSeed; seed < TuningSeed + std::uint64_t(deals); seed++) {
      wins += wish.IsForCareless ? trial.WinsCarelessly(seed) : trial.WinsCarefully(seed);
    }
    return wins * 100 / deals;
  }

  static int ErrorOf(const Design& design, int wins, const Wish& wish) {
    constexpr int usualFaces = 16;
    return std::abs(wins - wish.Wins) + std::max(design.Faces - usualFaces, 0);
  }

  const Shapes& shapes_;
  const Road road_;
  Album album_;
};

}  // namespace

std::vector<Design> CompleteRoad(std::vector<Design> known, int count, Road road, const Shapes& shapes) {
  Hunter hunter(shapes, road);
  for (const Design& design : known) hunter.Remember(design);
  for (int level = 1; level <= count; level++) {
    if (std::ranges::find(known, level, &Design::Level) != known.end()) continue;
    known.push_back(hunter.Find(level));
    hunter.Remember(known.back());
  }
  std::ranges::sort(known, {}, &Design::Level);
  return known;
}

}  // namespace quillon
