/*
 * Walks the files below src/ and fails when an include leads to a folder that stands higher in a
 * fixed list. A folder's index in Order is its floor, and the first path component decides which
 * folder a file or an include belongs to.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>

#include "engine/system/Folders.h"

namespace quillon {
namespace {

/// The folders of src/, lowest first. docs/game.md says what each is for.
constexpr std::string_view Order[] = {"engine",   "events",     "framework",    "data",     "outside",  "config",
                                      "app",      "services",   "popups",       "rewards",  "home",     "shop",
                                      "features", "seasonpass", "competitions", "gameplay", "devtools", "program"};

// A folder that is not listed gives std::size(Order), here 18, one above the highest floor. Both
// comparisons in the test rely on that to fail.
std::size_t Floor(std::string_view folder) { return std::size_t(std::ranges::find(Order, folder) - Order); }

TEST(FolderOrder, HeadersIncludeOnlyWhatLiesBelowThem) {
  const std::filesystem::path sources = Folders::Assets().parent_path() / "src";
  int includes = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
    const std::filesystem::path file = entry.path().lexically_relative(sources);
    // A file directly in src/ has to go here, or its own name would be taken for a folder below.
    if (!entry.is_regular_file() || !file.has_parent_path()) continue;
    const std::string folder = file.begin()->string();
    ASSERT_LT(Floor(folder), std::size(Order)) << folder << " has no place in the order";
    // The game's subjects may call upwards from their .cpp files; the engine knows nothing of the game at all.
    if (file.extension() != ".h" && folder != "engine") continue;

    constexpr std::string_view start = "#include \"";
    std::ifstream text(entry.path());
    for (std::string line; std::getline(text, line);) {
      if (!line.starts_with(start)) continue;
      includes++;
      // For `#include "engine/core/Log.h"` the first slash is at 16, and 16 - 10 leaves the six
      // letters of "engine". Without a slash the rest of the line is taken, which has no floor and
      // so fails.
      const std::string included = line.substr(start.size(), line.find('/') - start.size());
      EXPECT_LE(Floor(included), Floor(folder)) << file.string() << " looks upwards: " << line;
    }
  }
  // If no line matched, the loop would have compared nothing and passed.
  EXPECT_GT(includes, 0) << "no sources in " << sources;
}

}  // namespace
}  // namespace quillon
