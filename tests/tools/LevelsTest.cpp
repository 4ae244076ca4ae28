/*
 * Exercises the `levels` program from outside: most tests start it as a child process and compare
 * its printed text and exit status with what is expected. `Run` is the one way in, and
 * `ReplayInScene` builds on it to compare the game's board with the plain rules. Some tests read
 * the level bundles or the recipe directly, and two write small or damaged bundles into the
 * temporary folder for the program to read. The bounds on figures and percentages describe the
 * levels as a whole, so a change to how levels are made can break them without any code failing.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <fstream>
#include <iterator>
#include <map>
#include <sstream>

#include "data/levels/LevelCreateBundleData.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

/// Runs the program for level designers, which lies beside the tests.
class LevelsTest : public testing::Test {
 protected:
  struct Answer {
    int Status;
    std::string Text;
  };

  // The input goes through a file because `popen` offers only one direction. The unnamed
  // `ofstream` closes at the end of its statement, so the text is written before the program
  // starts. Errors are mixed into the answer, and the words reach a shell unquoted, so patterns
  // like `*` are expanded there.
  Answer Run(const std::string& words, const std::string& input = {}) {
    // The link leads to the running test itself, so the program is found whatever the working
    // directory is.
    const auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("levels");
    const std::filesystem::path typed = folder_.Path() / "input";
    std::ofstream(typed) << input;
    FILE* output = popen((program.string() + ' ' + words + " 2>&1 <" + typed.string()).c_str(), "r");
    std::string text;
    // An `int` keeps `EOF` apart from a byte of 255.
    for (int c; (c = std::fgetc(output)) != EOF;) text += char(c);
    const int status = pclose(output);
    // -1 can't be an exit code, so a run that didn't exit normally never passes for one that did.
    return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, text};
  }

  /// What the game's own board answers, without what the game writes to its log.
  std::string ReplayInScene(const std::string& level, const std::string& taps) {
    std::istringstream lines(Run("replay --scene " + level, taps).Text);
    std::string answers;
    for (std::string line; std::getline(lines, line);) {
      if (line.starts_with('{')) answers += line + '\n';
    }
    // Each kept line gets its line break back, so the result can be compared with the text of a
    // plain replay character for character.
    return answers;
  }

  static std::string Bundle(int number) {
    return (Folders::Built() / "levels" / ("LevelBundle" + std::to_string(number) + ".json")).string();
  }

  TemporaryFolder folder_;
};

TEST_F(LevelsTest, AllLevelsOfTheGameAreSoundAndNumbered) {
  std::string files;
  for (int i = 1; i <= 32; i++) {
    files += Bundle(i) + ' ';
    const auto bundle = FromJson<LevelCreateBundleData>(ReadWholeFile(Bundle(i)).value());
    // This has to stop the test, since the loop below indexes 50 entries.
    ASSERT_EQ(bundle->LevelCreateDataList.size(), 50u);
    // Numbers run on across bundles: the first level of bundle 2 is (2 - 1) * 50 + 0 + 1 = 51, and
    // the last of bundle 32 is 1600.
    for (int j = 0; j < 50; j++)
      EXPECT_EQ(bundle->LevelCreateDataList[std::size_t(j)]->LevelData->Level, (i - 1) * 50 + j + 1);
  }
  const auto days = Folders::Built() / "levels" / "VeskCompressedDailyChallengeBundles";
  for (int i = 0; i < 4; i++)
    files += (days / ("ql_daily_challenge_bundle_" + std::to_string(i) + ".json")).string() + ' ';
  const Answer answer = Run("check " + files);
  // A check that finds nothing wrong prints nothing at all.
  EXPECT_EQ(answer.Text, "");
  EXPECT_EQ(answer.Status, 0);
}

TEST_F(LevelsTest, LevelsAreDeepAndHaveLargeTiles) {
  const auto folder = Folders::Built() / "levels";
  // The journey and the daily challenges are measured apart, so that one can't make up for the
  // other.
  for (const auto& files : {folder / "LevelBundle*", folder / "VeskCompressedDailyChallengeBundles" / "*"}) {
    const std::string text = Run("check --depth " + files.string()).Text;
    SCOPED_TRACE(text);
    // Reads the whole number after "name: " and ignores what follows it. A name that isn't in the
    // text makes `substr` throw, which fails the test.
    auto figure = [&](const std::string& name) {
      return std::stoi(text.substr(text.find(name + ": ")).substr(name.size() + 2));
    };
    EXPECT_GT(figure("levels"), 150);
    // No two levels may look the same.
    EXPECT_EQ(figure("different looks"), figure("levels"));
    EXPECT_GE(figure("percent at most 8 tiles wide"), 80);
    EXPECT_GE(figure("percent with a fifth in the shade"), 90);
    EXPECT_GE(figure("median of layers"), 4);
    EXPECT_LE(figure("median percent free"), 30);
    EXPECT_LE(figure("median percent ending"), 18);
    EXPECT_GE(figure("percent that end within a quarter"), 90);
    EXPECT_GE(figure("fewest free"), 7);
  }
}

TEST_F(LevelsTest, LevelsAskSomethingAndThinkingPays) {
  const std::string table = Run("judge --deals 10").Text;
  SCOPED_TRACE(table);
  std::istringstream lines(table);
  // Splits the next line at white space. At the end of the text the line stays empty and so does
  // the row, which ends the loop below.
  auto readRow = [&] {
    std::string line;
    std::getline(lines, line);
    std::istringstream words(line);
    return std::vector<std::string>(std::istream_iterator<std::string>(words), {});
  };
  const std::vector<std::string> columns = readRow();
  std::map<std::string, std::map<std::string, int>> levels;
  for (std::vector<std::string> row = readRow(); !row.empty(); row = readRow()) {
    // Column 0 holds the name of the stretch, so numbers start at 1 and share their index with the
    // heading. A row longer than the headings throws in `at`.
    for (std::size_t i = 1; i < row.size(); i++) levels[row[0]][columns.at(i)] = std::stoi(row[i]);
  }

  for (const char* stretch : {"6-14", "15-19", "20-30"}) EXPECT_LE(levels[stretch]["idle"], 20) << stretch;
  // This bound holds for every row of the table, whichever stretch it describes.
  for (const auto& [stretch, is] : levels) EXPECT_LE(is.at("longest"), 28) << stretch;
  for (const char* stretch : {"31-60", "61-400", "401-1600", "days"}) {
    EXPECT_LE(levels[stretch]["idle"], 30) << stretch;
    EXPECT_LE(levels[stretch]["coasting"], 25) << stretch;
    EXPECT_GE(levels[stretch]["pictures"], 40) << stretch;
    EXPECT_LE(levels[stretch]["without"], 4) << stretch;
    EXPECT_EQ(levels[stretch]["doubles"], 0) << stretch;
  }
  EXPECT_LE(levels["after-hard"]["tiles"], 60);
  for (const char* kind : {"hard", "very-hard"}) {
    EXPECT_LE(levels[kind]["coasting"], 15) << kind;
    EXPECT_GE(levels[kind]["tight"], 35) << kind;
  }
  EXPECT_LE(levels["hard"]["careful"], 55);
  EXPECT_GE(levels["hard"]["thinking"], 95);
  EXPECT_LE(levels["very-hard"]["careful"], 40);
  EXPECT_GE(levels["very-hard"]["thinking"], 85);
}

TEST_F(LevelsTest, EachHundredthShowsItsNumber) {
  std::ifstream recipe(Folders::Assets() / "levels" / "journey.txt");
  int count = 0;
  for (std::string line; std::getline(recipe, line);) {
    const std::string number = line.substr(0, line.find(' '));
    if (!number.ends_with("00")) continue;
    std::string digits;
    // "digit-" has six characters, so `at + 6` is the digit itself. The `at++` of the loop keeps
    // the next search from finding the same place again. For level 1200 the line must name the
    // digits 1, 2, 0 and 0 in this order.
    for (std::size_t at = 0; (at = line.find("digit-", at)) != line.npos; at++) digits += line[at + 6];
    EXPECT_EQ(digits, number);
    count++;
  }
  // The hundreds from 100 to 1600. Without this, a recipe that can't be opened would pass.
  EXPECT_EQ(count, 16);
}

// The tutorial takes two tiles for the player, who must find the third one free, however the faces were dealt.
TEST_F(LevelsTest, NothingIsCoveredInTheFirstLevel) {
  const auto bundle = FromJson<LevelCreateBundleData>(ReadWholeFile(Bundle(1)).value());
  EXPECT_EQ(bundle->LevelCreateDataList[0]->GetPhaseData(1)->Layers.size(), 1u);
}

TEST_F(LevelsTest, TheFirstLevelsCantBeLostAndAllCanBeWon) {
  // The fixed seed deals the same tiles on every run, so the percentages don't waver.
  std::istringstream lines(Run("solve --deals 20 --seed 5000 " + Bundle(1)).Text);
  int level = 0;
  for (std::string line; std::getline(lines, line);) {
    level++;
    int number = 0, careless = 0, careful = 0, thinking = 0, searching = 0;
    // All five numbers must be read, or the comparisons below would judge zeros.
    ASSERT_EQ(std::sscanf(line.c_str(), "level %d: careless %d%%, careful %d%%, thinking %d%%, searching %d%%", &number,
                          &careless, &careful, &thinking, &searching),
              5)
        << line;
    EXPECT_EQ(number, level);
    // In the first five levels even careless play wins every deal.
    if (level <= 5) EXPECT_EQ(careless, 100) << line;
    EXPECT_GE(searching, 95) << line;
  }
  // Also catches a program that printed too few lines or none.
  EXPECT_EQ(level, 50);
}

TEST_F(LevelsTest, CheckTellsWhatIsWrongAndWhere) {
  const std::string file = (folder_.Path() / "bad.json").string();
  auto bundle = FromJson<LevelCreateBundleData>(ReadWholeFile(Bundle(1)).value());
  // The code counts from 0 and the message from 1: entry 2, layer 1 and tile 3 here are level 3,
  // layer 2 and tile 4 there.
  LayerData& layer = bundle->LevelCreateDataList[2]->GetPhaseData(1)->Layers[1];
  layer.TileItems[3]->GridData = layer.TileItems[0]->GridData;
  ASSERT_TRUE(WriteWholeFile(file, ToJson(*bundle)));
  Answer answer = Run("check " + file);
  EXPECT_EQ(answer.Text, file + ": level 3, phase 1, layer 2, tile 4: overlaps tile 1\n");
  EXPECT_EQ(answer.Status, 1);

  // Whatever is wrong with the text, the complaint must begin with the file's name, and `solve`
  // must refuse the file as `check` does.
  for (const char* text : {"", "{", "rubbish", "AAAA", R"({"BundleString":"!"})", R"({"bl":[]})", R"({"bl":7})"}) {
    ASSERT_TRUE(WriteWholeFile(file, text));
    answer = Run("check " + file);
    EXPECT_TRUE(answer.Text.starts_with(file + ": ")) << text << ": " << answer.Text;
    EXPECT_EQ(answer.Status, 1) << text;
    EXPECT_EQ(Run("solve " + file).Status, 1) << text;
  }
  // A level without layers is still valid JSON, so it gets as far as `solve`, which has to name
  // the level and point to `check`.
  bundle->LevelCreateDataList[2]->GetPhaseData(1)->Layers.clear();
  ASSERT_TRUE(WriteWholeFile(file, ToJson(*bundle)));
  EXPECT_EQ(Run("solve --deals 1 " + file).Text,
            "levels: " + file + ": level 3: it can't be played; check tells why\n");
  EXPECT_EQ(Run("solve " + Bundle(1) + " --level 51").Status, 1);
  // A senseless option answers 2, while a level that isn't there answers 1.
  EXPECT_EQ(Run("solve " + Bundle(1) + " --deals 0").Status, 2);
  EXPECT_EQ(Run("judge 17 5000").Text, "levels: the recipe has no level 5000\n");
}

TEST_F(LevelsTest, ReplayAnswersEachTap) {
  const std::string file = (folder_.Path() / "small.json").string();
  auto level = std::make_shared<LevelCreateData>(LevelCreateData::Instantiate(1, 1, std::vector<std::int32_t>{2}));
  level->TotalItemCounts = {1};
  // Two tiles side by side in layer 1, and one in layer 2 that lies between them and covers both.
  for (auto [x, layer] : {std::pair(0, 1), {2, 1}, {1, 2}}) {
    auto tile = std::make_shared<TileItemData>();
    tile->GridData.X = x;
    tile->Layer = layer;
    tile->Phase = 1;
    level->AddTileItem(tile);
  }
  LevelCreateBundleData bundle;
  bundle.LevelCreateDataList = {level};
  ASSERT_TRUE(WriteWholeFile(file, ToJson(bundle)));
  // The middle number of a tap is the layer, counted from 0. So 0_0_0 is refused while 0_1_0 lies
  // on it and accepted afterwards. The third tile of the same kind empties the tray and wins.
  const std::string taps = "0_0_0\n0_1_0\nnonsense\n0_0_0\n0_0_1\n";
  const std::string answers = R"({"ids":{"0_0_0":1,"0_0_1":1,"0_1_0":1}}
{"tap":"0_0_0","accepted":false,"tray":[],"left":3,"result":"None"}
{"tap":"0_1_0","accepted":true,"tray":[1],"left":2,"result":"None"}
{"tap":"nonsense","accepted":false,"tray":[1],"left":2,"result":"None"}
{"tap":"0_0_0","accepted":true,"tray":[1,1],"left":1,"result":"None"}
{"tap":"0_0_1","accepted":true,"tray":[],"left":0,"result":"Win"}
)";
  EXPECT_EQ(Run("replay " + file + " 1 --seed 3", taps).Text, answers);
  EXPECT_EQ(ReplayInScene(file + " 1 --seed 3", taps), answers);
}

TEST_F(LevelsTest, TheSceneAnswersAsTheRulesDo) {
  for (int seed : {1, 2, 3}) {
    // Taps on everything, again and again.
    const std::string level = Bundle(2) + " 30 --seed " + std::to_string(seed);
    // Without taps the replay prints just the ids of the tiles, from which the taps are made.
    const std::string dealt = Run("replay " + level).Text;
    std::string taps;
    for (int round = 0; round < 8; round++) {
      // Each key starts with a quote and "0_". The tap is what stands between that quote and the
      // next one.
      for (std::size_t key = dealt.find("\"0_"); key != dealt.npos; key = dealt.find("\"0_", key + 1)) {
        taps += dealt.substr(key + 1, dealt.find('"', key + 1) - key - 1) + '\n';
      }
    }
    const std::string answers = Run("replay " + level, taps).Text;
    // Makes sure that the comparison covers a lost game, with a tray that overflows, and the taps
    // that come after it.
    EXPECT_NE(answers.find("CapacityExceed"), answers.npos);
    EXPECT_EQ(ReplayInScene(level, taps), answers);
  }
}

}  // namespace
}  // namespace quillon
