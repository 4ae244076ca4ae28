/*
 * The commands of the level tool, each a function that returns the exit code of the program and
 * throws when it cannot go on. Some start from a recipe, the folder with shapes and designs, which
 * they build into bundles, judge or complete. The others start from finished bundle files, which
 * they check, pack, measure, solve, replay or paint. Shared helpers read the files and put the
 * file and level into every message. Work on many levels runs in parallel through ForAll, with
 * results collected by index so that the output keeps its order.
 */
#include "Commands.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <stdexcept>

#include "../ForAll.h"
#include "Depth.h"
#include "Design.h"
#include "Hunt.h"
#include "Judge.h"
#include "Picture.h"
#include "Trial.h"
#include "data/levels/Bundles.h"
#include "data/levels/LevelProblems.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "engine/draw/pixels/Png.h"
#include "engine/system/Files.h"
#include "gameplay/rules/Board.h"
#include "gameplay/rules/Replay.h"

namespace quillon {
namespace {

// MakeBundles and CompleteRecipe both use these, so a completed recipe has exactly the levels that
// the bundles need.
constexpr int JourneyLevels = 1600, DayLevels = 200;

constexpr char DesignsHead[] =
    "# One level a line: its number, how many faces it shows (! is hard, !! very hard), and its shapes, the lowest "
    "first.\n"
    "# docs/levels.md tells how a shape is written. \"levels hunt\" finds levels for numbers that are missing.\n";

std::string ReadText(const std::filesystem::path& file) {
  std::optional<std::string> text = ReadWholeFile(file);
  if (!text) throw std::runtime_error(file.string() + ": there is no such file");
  // Moves the text out of the optional instead of copying it.
  return *std::move(text);
}

/// Does something with a text of a file; whatever is wrong with it then names the file.
template <class Read>
auto ReadFrom(const std::filesystem::path& file, Read read) {
  const std::string text = ReadText(file);
  try {
    return read(text);
  } catch (const std::exception& error) {
    throw std::runtime_error(file.string() + ": " + error.what());
  }
}

// Reads all three files at once, so a fault in one of them stops a command before it has written
// anything.
struct Recipe {
  explicit Recipe(const std::filesystem::path& folder)
      : Drawings(ReadFrom(folder / "shapes.txt", [](const std::string& text) { return Shapes(text); })),
        Journey(ReadFrom(folder / "journey.txt", ReadDesigns)),
        Days(ReadFrom(folder / "days.txt", ReadDesigns)) {}

  Shapes Drawings;
  std::vector<Design> Journey, Days;
};

/// The texts of bundles with as many levels each as the game expects.
std::vector<std::string> MakeTexts(const std::vector<Design>& designs, std::size_t count, const Shapes& shapes) {
  // Designs must stand in order, with level 1 first. Of the levels 1, 2, 4 the third place expects
  // 3 and finds 4, so 3 is lacking; of 1, 2, 2 it finds a number that is too low, so one is
  // repeated or misplaced. Designs beyond the count are ignored.
  for (std::size_t i = 0; i < count; i++) {
    const int level = int(i) + 1;
    if (i >= designs.size() || designs[i].Level > level)
      throw std::runtime_error(JoinText("the recipe lacks level ", level));
    if (designs[i].Level < level)
      throw std::runtime_error(JoinText("the recipe has level ", designs[i].Level, " twice, or in the wrong place"));
  }
  const std::size_t size = UsualBundleSize;
  // The count has to be a multiple of the bundle size, as a remainder would get no bundle.
  std::vector<std::string> texts(count / size);
  // Every task fills only its own text, and the designs and shapes are just read.
  ForAll(texts.size(), [&](std::size_t i) {
    LevelCreateBundleData bundle;
    for (std::size_t j = i * size; j < (i + 1) * size; j++)
      bundle.LevelCreateDataList.push_back(std::make_shared<LevelCreateData>(MakeLevel(designs[j], shapes)));
    texts[i] = ToJson(bundle);
  });
  return texts;
}

void Write(const std::filesystem::path& file, std::string_view text) {
  // Others than who built the game may play it.
  std::error_code none;
  // A failure is ignored here because writing the file then fails too and is reported.
  std::filesystem::create_directories(file.parent_path(), none);
  if (!WriteWholeFile(file, text)) throw std::runtime_error(file.string() + " can't be written");
  using std::filesystem::perms;
  // Adds the rights to read and leaves the others as they are.
  std::filesystem::permissions(file, perms::group_read | perms::others_read, std::filesystem::perm_options::add);
}

/// A bundle to play with: one that couldn't be read whole won't do.
LevelCreateBundleData ReadBundleFile(const std::string& file) {
  std::vector<std::string> problems;
  LevelCreateBundleData bundle;
  try {
    // ReadBundle either throws or only notes problems. Both end up in the same list, so the first
    // of them can be reported together with the file.
    bundle = ReadBundle(file, problems);
  } catch (const std::exception& error) {
    problems = {error.what()};
  }
  if (problems.empty() && bundle.LevelCreateDataList.empty()) problems = {"has no level"};
  if (!problems.empty()) throw std::runtime_error(file + ": " + problems.front());
  return bundle;
}

// Levels count from 1, and an empty place in the list is treated like a missing level. The
// reference is valid only as long as the bundle is.
const LevelCreateData& FindLevel(const LevelCreateBundleData& bundle, const std::string& file, int level) {
  const auto& levels = bundle.LevelCreateDataList;
  if (level < 1 || level > std::ssize(levels) || !levels[std::size_t(level) - 1]) {
    throw std::runtime_error(JoinText(file, " has no level ", level, " among its ", levels.size()));
  }
  return *levels[std::size_t(level) - 1];
}

/// Does something with one level of a file; whatever is wrong with it then names the place.
template <class Work>
auto WithLevel(const LevelCreateBundleData& bundle, const std::string& file, int number, Work work) {
  // Stays outside the try block, because its message already names the file and the level.
  const LevelCreateData& level = FindLevel(bundle, file, number);
  try {
    return work(level);
  } catch (const std::exception& error) {
    throw std::runtime_error(JoinText(file, ": level ", number, ": ", error.what()));
  }
}

// Flushing after each line shows results at once, even when the output goes into a pipe.
void PrintLine(const std::string& line) {
  std::puts(line.c_str());
  std::fflush(stdout);
}

}  // namespace

// Both roads are built the same way but stored differently: the journey as plain JSON in files
// counted from 1, the days packed and counted from 0. For the days, the number in the file name is
// also the index inside the wrapper.
int MakeBundles(const std::filesystem::path& recipeFolder, const std::filesystem::path& out) {
  const Recipe recipe(recipeFolder);
  const std::vector<std::string> journey = MakeTexts(recipe.Journey, JourneyLevels, recipe.Drawings);
  for (std::size_t i = 0; i < journey.size(); i++) {
    Write(out / JoinText("LevelBundle", i + 1, ".json"), journey[i]);
  }
  const std::vector<std::string> days = MakeTexts(recipe.Days, DayLevels, recipe.Drawings);
  for (std::size_t i = 0; i < days.size(); i++) {
    Write(out / "VeskCompressedDailyChallengeBundles" / JoinText("ql_daily_challenge_bundle_", i, ".json"),
          PackBundle(days[i], int(i)));
  }
  return 0;
}

// Goes on after every problem, so that one run lists them all, and returns 1 if there was any. An
// exception ends only the file it came from.
int CheckBundles(std::span<const std::string> files) {
  int count = 0;
  for (const std::string& file : files) {
    auto report = [&](std::string_view place, std::string_view text) {
      PrintLine(JoinText(file, ": ", place, place.empty() ? "" : ": ", text));
      count++;
    };
    try {
      std::vector<std::string> problems;
      const LevelCreateBundleData bundle = ReadBundle(file, problems);
      for (const std::string& problem : problems) report("", problem);
      if (bundle.LevelCreateDataList.empty()) report("", "has no level");
      for (std::size_t i = 0; i < bundle.LevelCreateDataList.size(); i++) {
        const std::string place = JoinText("level ", i + 1);
        const auto& level = bundle.LevelCreateDataList[i];
        if (!level) {
          report(place, "is missing");
          continue;
        }
        for (const LevelProblem& problem : FindLevelProblems(*level)) {
          report(JoinText(place, problem.Place.empty() ? "" : ", ", problem.Place), problem.Text);
        }
      }
    } catch (const std::exception& error) {
      report("", error.what());
    }
  }
  return count > 0;
}

int PackForServer(const std::string& file, int level) {
  // Those of the days are numbered like others, but belong elsewhere.
  if (const std::string name = std::filesystem::path(file).stem(); name.starts_with("ql_daily_challenge_bundle_"))
    throw std::runtime_error(JoinText(file, " is packed already: send it as it is, for ", name));
  LevelCreateBundleData bundle = ReadBundleFile(file);
  auto& levels = bundle.LevelCreateDataList;
  if (level != 0) {
    // Called only for its exception, before the other levels are removed.
    FindLevel(bundle, file, level);
    for (std::size_t i = 0; i < levels.size(); i++) {
      if (int(i) + 1 != level) levels[i] = nullptr;  // the game plays its own
    }
  }
  int number = 0;
  for (const auto& one : levels) {
    if (!one || !one->LevelData) continue;
    // The bundle number comes from the level's own number, not from its place in the file, and the
    // last level present decides it.
    number = GetLevelBundleIndexes(one->LevelData->Level, UsualBundleSize).Bundle;
    // Problems are only warnings here; a level is refused when it can't be played. They go to
    // stderr because stdout carries nothing but the packed value, ready to be piped on.
    for (const LevelProblem& problem : FindLevelProblems(*one))
      std::fprintf(stderr, "level %d: %s%s%s\n", one->LevelData->Level, problem.Place.c_str(),
                   problem.Place.empty() ? "" : ": ", problem.Text.c_str());
    if (!IsPlayable(*one)) throw std::runtime_error(JoinText("level ", one->LevelData->Level, " can't be played"));
  }
  PrintLine(PackBundle(ToJson(bundle), number));
  std::fprintf(stderr, "This is a value for ql_level_bundle_%d.\n", number);
  return 0;
}

// Collects the depths of all files into one summary. Levels before FirstDeepLevel are left out of
// it.
int PrintDepth(std::span<const std::string> files) {
  std::vector<Depth> depths;
  for (const std::string& file : files) {
    const LevelCreateBundleData bundle = ReadBundleFile(file);
    for (const auto& level : bundle.LevelCreateDataList) {
      if (level->LevelData->Level < FirstDeepLevel) continue;
      const Trial trial(*level);
      depths.push_back(MeasureDepth(trial.Layout()));
      // All levels get the same number of deals and the same seed, so their figures can be
      // compared.
      depths.back().PercentEnding = trial.PercentEnding(/*deals=*/40, /*seed=*/1);
    }
  }
  std::fputs(SumUp(depths).c_str(), stdout);
  return 0;
}

// Level 0 stands for all levels of the file. Level 7 makes `first` 6 and `count` 1, so the one
// task works on number 7 again.
int SolveBundle(const std::string& file, int level, int deals, std::uint64_t seed) {
  const LevelCreateBundleData bundle = ReadBundleFile(file);
  if (level != 0) FindLevel(bundle, file, level);
  const std::size_t first = level ? std::size_t(level) - 1 : 0;
  const std::size_t count = level ? 1 : bundle.LevelCreateDataList.size();
  // The lines are stored first and printed after the parallel work, as the levels finish in any
  // order.
  std::vector<std::string> lines(count);
  ForAll(count, [&](std::size_t i) {
    lines[i] = WithLevel(bundle, file, int(first + i) + 1, [&](const LevelCreateData& one) {
      const Trial trial(one);
      auto won = [&](PlayStyle style) { return trial.PercentWonBy(style, deals, seed); };
      return JoinText("careless ", won(PlayStyle::Careless), "%, careful ", won(PlayStyle::Careful), "%, thinking ",
                      won(PlayStyle::Thinking), "%, searching ", won(PlayStyle::Searching), "%, idle ",
                      trial.Ask(deals, seed).Idle, '%');
    });
  });
  for (std::size_t i = 0; i < count; i++) PrintLine(JoinText("level ", first + i + 1, ": ", lines[i]));
  return 0;
}

// Plays the level on a real Board while Replay chooses the taps. The seed selects the deal.
int ReplayLevel(const std::string& file, int number, std::uint64_t seed) {
  const LevelCreateBundleData bundle = ReadBundleFile(file);
  Deal deal = WithLevel(bundle, file, number, [&](const LevelCreateData& one) { return Trial(one).DealFrom(seed); });
  // The deal alone is not enough: Replay also needs the phases of the level, of which the last is
  // used.
  const LevelCreateData& level = FindLevel(bundle, file, number);
  Board board(deal.Layout, deal.ItemIds);
  Replay(level.LevelData->PhaseList.back(), deal.ItemIds, [&](int tile) {
    // A negative tile never reaches the board and counts as not accepted. The rest of the answer
    // is filled in either way and describes the board after the tap.
    TapAnswer answer{.IsAccepted = tile >= 0 && board.Take(tile)};
    // The tray holds tiles, which are translated into the items they show.
    for (std::uint16_t held : board.Tray()) answer.Tray.push_back(board.ItemId(held));
    answer.TilesLeft = board.TilesLeft();
    answer.Result = board.Result();
    return answer;
  });
  return 0;
}

int ReplayInScene(const std::string& file, int number, std::uint64_t seed) {
  const LevelCreateBundleData bundle = ReadBundleFile(file);
  // The trial is thrown away. It is built so that a level that can't be set up fails here with its
  // file and number, before this process is replaced.
  WithLevel(bundle, file, number, [](const LevelCreateData& one) { return Trial(one); });
  // The game is looked for in the folder of this program, wherever it was called from.
  const std::string game = std::filesystem::read_symlink("/proc/self/exe").replace_filename("quillon");
  // On success execl does not return, since the game takes over the process. The throw below is
  // reached only when it couldn't be started.
  execl(game.c_str(), game.c_str(), "--replay", file.c_str(), "--level", std::to_string(number).c_str(), "--seed",
        std::to_string(seed).c_str(), nullptr);
  throw std::runtime_error(game + ": the game can't be started");
}

int PictureLevel(const std::string& file, int level, const std::filesystem::path& picture, std::uint64_t seed) {
  // The bundle is a temporary that lives until the end of this statement, long enough for the
  // painting, which returns a bitmap of its own.
  const Bitmap painted =
      WithLevel(ReadBundleFile(file), file, level, [&](const LevelCreateData& one) { return PaintLevel(one, seed); });
  WritePng(picture, painted.View());
  return 0;
}

// With a list of levels only those of the journey are judged, in the order given. An empty list
// judges both roads as a whole.
int JudgeRecipe(const std::filesystem::path& folder, const std::vector<int>& levels, int deals) {
  const Recipe recipe(folder);
  if (!levels.empty()) {
    std::vector<Design> some;
    for (const int level : levels) {
      // Searched by number and not by place, since a recipe may still have gaps.
      const auto design = std::ranges::find(recipe.Journey, level, &Design::Level);
      if (design == recipe.Journey.end()) throw std::runtime_error(JoinText("the recipe has no level ", level));
      some.push_back(*design);
    }
    PrintLine(JudgeLevels(some, deals, recipe.Drawings));
    return 0;
  }
  PrintLine(JudgeRoads(recipe.Journey, recipe.Days, deals, recipe.Drawings));
  return 0;
}

int CompleteRecipe(const std::filesystem::path& folder) {
  const Recipe recipe(folder);
  auto complete = [&](const char* name, const std::vector<Design>& known, const std::vector<Design>& others, int count,
                      Road road) {
    // The others are designs of the second road, handed over so that both can be considered
    // together.
    std::vector<Design> designs = CompleteRoad(known, others, count, road, recipe.Drawings);
    // The file is written anew from the head and the designs, so nothing else that stood in it is
    // kept.
    std::string text = DesignsHead;
    for (const Design& design : designs) text += WriteDesign(design) + '\n';
    Write(folder / name, text);
    return designs;
  };
  // The journey comes first and is written before the days begin. The days are then completed
  // against the finished journey, including the levels just added, and not against the one that
  // was read.
  const std::vector<Design> journey =
      complete("journey.txt", recipe.Journey, recipe.Days, JourneyLevels, Road::Journey);
  complete("days.txt", recipe.Days, journey, DayLevels, Road::Days);
  return 0;
}

}  // namespace quillon
