/*
 * Plays levels on trial and prints the averages as a table of text. Judge measures one level,
 * JudgeAll does so for a whole list, and Line turns any group of results into one row. JudgeRoads
 * measures the journey once and then sorts the results into stretches, while JudgeLevels gives
 * each level a row of its own. The widths in Line's format have to match the headings in Head.
 */
#include "Judge.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <iterator>

#include "../ForAll.h"
#include "Depth.h"
#include "Trial.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

// The results for one level. Line averages these fields through pointers to members, so a new
// numeric field needs only a column there and a heading.
struct Judged {
  int Level = 0;
  LevelData::LevelType Type = LevelData::LevelType::Default;
  bool IsPicture = false;
  std::string Look;
  int Tiles = 0, Free = 0;
  Questions Asked;
  int Careless = 0, Careful = 0, Thinking = 0;  ///< percent of the deals
};

Judged Judge(const Design& design, int deals, const Shapes& shapes) {
  // The same fixed seed and number of deals go to the questions and to all three play styles, so
  // that their figures can be compared.
  constexpr std::uint64_t seed = 1;
  const Trial trial(MakeLevel(design, shapes));
  const Depth depth = MeasureDepth(trial.Layout());
  // One part with a drawn shape is enough to make the level a picture; shapes known only by their
  // size, such as a box, do not count.
  auto isDrawn = [&](const Part& part) { return shapes.Drawn().contains(part.Shape); };
  return {.Level = design.Level,
          .Type = design.Type,
          .IsPicture = std::ranges::any_of(design.Parts, isDrawn),
          .Look = depth.Look,
          .Tiles = depth.Tiles,
          .Free = depth.Free,
          .Asked = trial.Ask(deals, seed),
          .Careless = trial.PercentWonBy(PlayStyle::Careless, deals, seed),
          .Careful = trial.PercentWonBy(PlayStyle::Careful, deals, seed),
          .Thinking = trial.PercentWonBy(PlayStyle::Thinking, deals, seed)};
}

std::vector<Judged> JudgeAll(std::span<const Design> road, int deals, const Shapes& shapes) {
  // The list has its full size beforehand and each call writes only its own element, so results
  // keep the order of the road whichever is finished first.
  std::vector<Judged> levels(road.size());
  ForAll(road.size(), [&](std::size_t i) { levels[i] = Judge(road[i], deals, shapes); });
  return levels;
}

/// The most levels in a row that show no picture.
int LongestWithoutPicture(std::span<const Judged> levels) {
  int longest = 0, row = 0;
  // A picture sets the row back to 0. For picture, none, none, picture, none, it runs 0, 1, 2, 0,
  // 1 and the answer is 2.
  for (const Judged& level : levels) longest = std::max(longest, row = level.IsPicture ? 0 : row + 1);
  return longest;
}

/// How many look like one of those shortly before them.
int CountDoubles(std::span<const Judged> levels) {
  // Only levels within the given list are compared. In the stretch 61-400, level 61 is not held
  // against 60, and among hard levels only other hard ones count. A level with several doubles
  // counts once.
  return int(std::ranges::count_if(levels, [&](const Judged& level) {
    return std::ranges::any_of(levels, [&](const Judged& other) {
      return other.Level < level.Level && other.Level >= level.Level - NearLevels && AreAlike(other.Look, level.Look);
    });
  }));
}

// The stops tell how many of the tiles are gone by then; "longest" is the longest row of taps without one.
constexpr char Head[] =
    "levels      tiles  free count  idle first-stop last-stop coasting tight stops longest in-tray  careless  careful  "
    "thinking  pictures";

// Needs at least one level, since each mean divides by their number.
std::string Line(const std::string& name, std::span<const Judged> levels) {
  const auto count = float(levels.size());
  // Takes a pointer to any field that converts to float. A bool gives a share between 0 and 1,
  // which is why IsPicture is multiplied by 100 below.
  auto mean = [&](auto figure) {
    float sum = 0;
    for (const Judged& level : levels) sum += float(std::invoke(figure, level));
    return double(sum / count);
  };
  auto asked = [&](auto figure) { return mean([&](const Judged& one) { return std::invoke(figure, one.Asked); }); };
  char line[200];
  std::snprintf(line, sizeof line,
                "%-11s %5.0f %5.0f %5.0f %4.0f%% %9.0f%% %8.0f%% %7.0f%% %4.0f%% %5.1f %7.1f %7.1f %8.0f%% %7.0f%% "
                "%8.0f%% %8.0f%%",
                name.c_str(), mean(&Judged::Tiles), mean(&Judged::Free), double(count), asked(&Questions::Idle),
                asked(&Questions::FirstStop), asked(&Questions::LastStop), asked(&Questions::Coasting),
                asked(&Questions::Tight), asked(&Questions::Stops), asked(&Questions::LongestRow),
                asked(&Questions::MostInTray), mean(&Judged::Careless), mean(&Judged::Careful), mean(&Judged::Thinking),
                mean(&Judged::IsPicture) * 100);
  return line;
}

}  // namespace

std::string JudgeRoads(std::span<const Design> journey, std::span<const Design> days, int deals, const Shapes& shapes) {
  using enum LevelData::LevelType;
  const std::vector<Judged> levels = JudgeAll(journey, deals, shapes);
  auto between = [](int first, int last) {
    return [=](const Judged& level) { return level.Level >= first && level.Level <= last; };
  };
  auto isOf = [](LevelData::LevelType type) { return [=](const Judged& level) { return level.Type == type; }; };
  // The stretches overlap on purpose of their conditions: level 71 counts in 61-400, in resting
  // and in after-hard, while 66 is in the first two only.
  const struct {
    const char* Name;
    std::function<bool(const Judged&)> Holds;
  } stretches[] = {
      {"1-5", between(1, 5)},
      {"6-14", between(6, 14)},
      {"15-19", between(15, 19)},
      {"20-30", between(20, 30)},
      {"31-60", between(31, 60)},
      {"61-400", between(61, 400)},
      {"401-1600", between(401, 1600)},
      {"resting", [](const Judged& level) { return level.Level > 30 && level.Level % 5 == 1; }},
      {"after-hard", [](const Judged& level) { return level.Level > 30 && level.Level % 10 == 1; }},
      {"hard", isOf(Hard)},
      {"very-hard", isOf(SuperHard)},
  };
  // "without" is the longest row of levels without a picture, "doubles" those that look like one shortly before them.
  std::string text = JoinText(Head, "  without  doubles\n");
  auto add = [&](const char* name, std::span<const Judged> some) {
    char neighbours[40];
    std::snprintf(neighbours, sizeof neighbours, " %8d %8d\n", LongestWithoutPicture(some), CountDoubles(some));
    text += Line(name, some) + neighbours;
  };
  for (const auto& stretch : stretches) {
    std::vector<Judged> some;
    std::ranges::copy_if(levels, std::back_inserter(some), stretch.Holds);
    // A stretch the journey does not reach yet gets no row, as there would be nothing to average.
    if (!some.empty()) add(stretch.Name, some);
  }
  // Days are judged apart, so they are neither in the stretches above nor compared with the
  // journey for doubles.
  add("days", JudgeAll(days, deals, shapes));
  return text;
}

std::string JudgeLevels(std::span<const Design> levels, int deals, const Shapes& shapes) {
  std::string text = JoinText(Head, '\n');
  for (const Judged& level : JudgeAll(levels, deals, shapes)) {
    // Each level is passed as a list of one, so the means are its own figures. The columns for
    // neighbours are left out, as they say nothing about a single level.
    text += Line(std::to_string(level.Level), {&level, 1}) + '\n';
  }
  return text;
}

}  // namespace quillon
