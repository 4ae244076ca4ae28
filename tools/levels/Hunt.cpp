#include "Hunt.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <optional>
#include <stdexcept>

#include "../ForAll.h"
#include "Album.h"
#include "Depth.h"
#include "Inventor.h"
#include "Trial.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

constexpr int GlanceDeals = 10, RoughDeals = 50, FineDeals = 300, SearchedDeals = 30;
constexpr std::uint64_t TuningSeed = 1'000'000;  // what is chosen here is judged on other deals
constexpr int FewestFaces = 4, MostFaces = 16;
constexpr int LongestEnding = 12;  // percent
constexpr int FewestFree = 7, MostFree = 12;

/// What a level should be like.
struct Wish {
  LevelData::LevelType Type = LevelData::LevelType::Default;
  int FewestTiles = 54, MostTiles = 100;
  PlayStyle Player = PlayStyle::Careful;
  int Wins = 80;                            ///< percent of his deals
  int MostCarelessWins = 100;               ///< a level that is won as often without care is another level
  int FewestThinkingWins = 98;              ///< who digs for what he needs should nearly always be rewarded
  int MostIdle = 20;                        ///< percent of the deals
  int MostCoasting = 12, FewestTight = 25;  ///< the same; so the second half asks something too
  int LongestRow = 20;                      ///< so many taps at the most that ask nothing; beyond, a level feels long
};

Wish ForCareful(Wish wish) {
  wish.MostCarelessWins = std::max(25, 45 + (wish.Wins - 78) * 5 / 2);
  return wish;
}

/// Ten levels rise to a hard one; behind it the player can rest.
Wish WishFor(int level, Road road) {
  if (road == Road::Days) return ForCareful({.FewestTiles = 60, .MostTiles = 102, .Wins = level % 7 == 0 ? 62 : 80});
  if (level == 25 || level == 30) {  // a first taste of levels that want thinking
    return {.FewestTiles = 28 + level, .MostTiles = 60 + level, .Wins = 108 - level};
  }
  if (level <= 30) {
    const int rest = level % 5 == 1 ? 6 : 0;
    return {.FewestTiles = 28 + level,
            .MostTiles = 60 + level,
            .Player = PlayStyle::Careless,
            .Wins = 98 - level + rest,
            .MostIdle = 25};
  }
  if (level % 50 == 0) {
    const bool isNumber = level % 100 == 0;  // digits have many ends, and each of them is free
    return {.Type = LevelData::LevelType::SuperHard,
            .FewestTiles = 51,
            .MostTiles = isNumber ? 84 : 75,
            .Wins = 30,
            .FewestThinkingWins = 95,
            .MostIdle = isNumber ? 15 : 5,
            .MostCoasting = 4,
            .FewestTight = 65,
            .LongestRow = isNumber ? 24 : 18};
  }
  if (level % 10 == 0)
    return {.Type = LevelData::LevelType::Hard,
            .FewestTiles = 51,
            .MostTiles = 81,
            .Wins = 52,
            .FewestThinkingWins = 98,
            .MostIdle = 15,
            .MostCoasting = 10,
            .FewestTight = 40,
            .LongestRow = 22};
  constexpr std::array Steps = {0, 7, 1, -2, 3, -9, 5, 0, -3, 4};  // by the last digit
  const int climb = std::min(level, 400) / 30;
  Wish wish =
      ForCareful({.FewestTiles = 51, .MostTiles = 84 + climb, .Wins = 92 - climb + Steps[std::size_t(level % 10)]});
  if (level % 5 == 1) wish.MostIdle = 40;
  if (level % 10 == 1) wish.FewestTiles = 42, wish.MostTiles = 60;
  return wish;
}

/// Whether a level is a pile to dig in: large tiles, few free ones, and darker ones that show what is coming.
bool IsWorthDigging(const Depth& depth, Inventor::Kind kind) {
  using enum Inventor::Kind;
  const int mostFree = kind == Number ? 2 * MostFree : MostFree;  // digits end in many strokes
  if (depth.Free < FewestFree || depth.Free > mostFree || depth.PercentShaded < 25) return false;
  if (kind == Poster || kind == Number) return true;
  const bool fillsTheBoard = depth.Width >= 5 && depth.Width <= NarrowWidth && depth.Height >= 5 && depth.Height <= 10;
  return fillsTheBoard && depth.Layers >= 3 && depth.Layers <= 14;
}

struct Candidate {
  Design Made;
  int Error = 1000;  ///< percent off the wish
};

class Hunter {
 public:
  Hunter(const Shapes& shapes, const Album& album, Road road) : shapes_(shapes), album_(album), road_(road) {}

  /// Tries one design after the other, and is content with less the longer it takes.
  Candidate Find(int level) const {
    const Wish wish = WishFor(level, road_);
    Inventor inventor(level, shapes_, album_, std::uint64_t((road_ == Road::Days ? 10'000 : 0) + level));
    Inventor::Kind kind = wish.Type != LevelData::LevelType::SuperHard ? inventor.KindInTurn()
                          : level % 100 == 0                           ? Inventor::Kind::Number
                                                                       : Inventor::Kind::Poster;
    Candidate best;
    for (int round = 0; best.Error > 2 + round / 5; round++) {
      if (round == 500) throw std::runtime_error(JoinText("nothing was found for level ", level));
      const std::optional<Design> design = Invent(inventor, kind, {level, FewestFaces, wish.Type, {}}, wish, round / 5);
      const bool isPatient = design && round % 8 != 7;
      if (!isPatient && kind != Inventor::Kind::Number) kind = inventor.AnotherKind(kind);
      if (!design) continue;
      Candidate candidate = Tune(*design, wish);
      const Trial trial(MakeLevel(candidate.Made, shapes_));
      // What takes longest to find out comes last.
      auto isStillBest = [&](int error) {
        candidate.Error = std::max(candidate.Error, error);
        return candidate.Error < best.Error;
      };
      auto tooOften = [&] {
        return trial.PercentWonBy(PlayStyle::Careless, FineDeals, TuningSeed) - wish.MostCarelessWins;
      };
      const bool isHard = wish.Type != LevelData::LevelType::Default;
      auto lacksReward = [&](int deals) {
        return 2 * (wish.FewestThinkingWins - trial.PercentWonBy(PlayStyle::Thinking, deals, TuningSeed));
      };
      auto asksTooLittle = [&] {
        const Questions asked = trial.Ask(RoughDeals, TuningSeed);
        return std::max({asked.Coasting - wish.MostCoasting, wish.FewestTight - asked.Tight,
                         2 * (int(asked.LongestRow) - wish.LongestRow)}) /
               2;
      };
      if (isStillBest(trial.PercentIdle(FineDeals, TuningSeed) - wish.MostIdle) && isStillBest(asksTooLittle()) &&
          (wish.MostCarelessWins == 100 || isStillBest(tooOften() / 2 + 2)) && isStillBest(lacksReward(RoughDeals)) &&
          (!isHard || isStillBest(lacksReward(FineDeals))) && CanBeWon(trial)) {
        best = candidate;
      }
    }
    return best;
  }

 private:
  /// A level that nobody has seen yet, of the right size and depth, and so many percent too idle at the most. None if
  /// this kind has no such level left.
  std::optional<Design> Invent(Inventor& inventor, Inventor::Kind kind, Design design, const Wish& wish,
                               int tooIdle) const {
    constexpr std::array faces = {5, 7, 10};  // or so, in the end
    design.Faces = faces[std::size_t(wish.Type)];
    for (int i = 0; i < 200; i++) {
      design.Parts = inventor.Invent(kind);
      const BoardLayout layout = LayOut(design, shapes_);
      if (layout.Count() < wish.FewestTiles || layout.Count() > wish.MostTiles || layout.Count() % 3 != 0) continue;
      const Depth depth = MeasureDepth(layout);
      if (!IsWorthDigging(depth, kind) || album_.HasLike(design.Level, depth)) continue;
      if (!Inventor::IsPicture(kind) && IsFrame(depth.Look) && album_.HasFrameNear(design.Level)) continue;
      const Trial trial(MakeLevel(design, shapes_));
      auto isIdle = [&](int deals) { return trial.PercentIdle(deals, TuningSeed) > wish.MostIdle + tooIdle; };
      if (isIdle(GlanceDeals) || isIdle(RoughDeals)) continue;
      const Questions asked = trial.Ask(GlanceDeals, TuningSeed);
      if (asked.Coasting > 2 * wish.MostCoasting + tooIdle) continue;
      if (asked.LongestRow > float(wish.LongestRow + 5 + tooIdle)) continue;
      if (trial.PercentEnding(RoughDeals, TuningSeed) <= LongestEnding + i / 20) return design;
    }
    return {};
  }

  /// Finds the number of faces that comes closest to the wish: the more, the harder. A few deals show where to look.
  Candidate Tune(Design design, const Wish& wish) const {
    int low = FewestFaces, high = MostFaces;
    while (low < high) {
      design.Faces = (low + high) / 2;
      if (PercentWon(design, wish.Player, RoughDeals) > wish.Wins + 3) {
        low = design.Faces + 1;
      } else {
        high = design.Faces;
      }
    }
    Candidate best;
    for (design.Faces = low; design.Faces >= FewestFaces && design.Faces <= MostFaces;) {
      const int tooEasy = PercentWon(design, wish.Player, FineDeals) - wish.Wins;
      if (std::abs(tooEasy) >= best.Error) break;
      best = {design, std::abs(tooEasy)};
      if (best.Error <= 3) break;
      design.Faces += tooEasy > 0 ? 1 : -1;
    }
    return best;
  }

  int PercentWon(const Design& design, PlayStyle player, int deals) const {
    return Trial(MakeLevel(design, shapes_)).PercentWonBy(player, deals, TuningSeed);
  }

  /// What the careful player wins can be won, so only deals that he loses are searched.
  static bool CanBeWon(const Trial& trial) {
    int searched = 0;
    for (std::uint64_t seed = TuningSeed; seed < TuningSeed + 100 && searched < SearchedDeals; seed++) {
      if (trial.IsWonBy(PlayStyle::Careful, seed)) continue;
      if (!trial.IsWonBy(PlayStyle::Searching, seed)) return false;
      searched++;
    }
    return true;
  }

  const Shapes& shapes_;
  const Album& album_;
  const Road road_;
};

}  // namespace

std::vector<Design> CompleteRoad(std::vector<Design> known, const std::vector<Design>& others, int count, Road road,
                                 const Shapes& shapes) {
  Album album(shapes);
  for (const Design& design : known) album.Add(design);
  for (const Design& design : others) album.AddLook(design);
  const Hunter hunter(shapes, album, road);

  // Levels that lie far apart are looked for side by side.
  constexpr int stride = 50;
  for (int first = 1; first <= stride; first++) {
    std::vector<int> levels;
    for (int level = first; level <= count; level += stride) {
      if (std::ranges::find(known, level, &Design::Level) == known.end()) levels.push_back(level);
    }
    std::vector<Candidate> found(levels.size());
    ForAll(levels.size(), [&](std::size_t i) { found[i] = hunter.Find(levels[i]); });
    for (Candidate& one : found) {
      if (album.HasLike(one.Made.Level, MeasureDepth(LayOut(one.Made, shapes)))) one = hunter.Find(one.Made.Level);
      album.Add(one.Made);
      known.push_back(one.Made);
      std::printf("%s  # %d\n", WriteDesign(one.Made).c_str(), one.Error);
    }
    std::fflush(stdout);
  }
  std::ranges::sort(known, {}, &Design::Level);
  return known;
}

}  // namespace quillon
