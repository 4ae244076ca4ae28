/*
 * Checks that the tips come in rounds: each of the ten is told once per round, and none twice in
 * succession, even where two rounds meet. The processor is tried without texts first and
 * initialized again once a localizer has them.
 */
#include <set>

#include "app/Localizer.h"
#include "engine/system/StringTables.h"
#include "framework/scenes/MakeoverRandomTextProcessor.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class MakeoverRandomTextProcessorTest : public GameTest {};

TEST_F(MakeoverRandomTextProcessorTest, TellsEveryTipOnceARoundAndNoneTwiceInARow) {
  MakeoverRandomTextProcessor tips;
  tips.Init();
  EXPECT_EQ(tips.GetNextText(), "") << "there are none";

  std::string texts;
  for (int i = 1; i <= 10; ++i) {
    // Only entries after the first get a comma in front, which keeps the joined text valid JSON.
    texts += (i > 1 ? ", " : "") + ("\"key_loadingmakeovertext_" + std::to_string(i)) + "\": \"tip " +
             std::to_string(i) + "\"";
  }
  std::filesystem::create_directories(Folder / "texts/ko");
  WriteWholeFile(Folder / "texts/ko/Main.json", "{" + texts + "}");
  Game.StringTables().Select("ko");
  Object::Make("Localizer").Add<Localizer>().Initialize();
  tips.Init();
  std::string last;
  for (int round = 0; round < 50; ++round) {
    std::set<std::string> told;
    for (int i = 0; i < 10; ++i) {
      std::string tip = tips.GetNextText();
      // The last tip is kept beyond the inner loop, so the first tip of a round is compared with
      // the tenth of the round before.
      EXPECT_NE(tip, last);
      told.insert(last = tip);
    }
    EXPECT_EQ(told.size(), 10u);
  }
}

}  // namespace
}  // namespace quillon
