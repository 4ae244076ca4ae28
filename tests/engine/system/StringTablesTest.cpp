/*
 * Checks how texts are found by key and language, using small JSON files that the fixture writes
 * into a temporary folder before each test. The tables read through a file service, which in turn
 * needs the folder and a worker, so the fixture declares them in that order. Failures are judged
 * by the number of errors and warnings that the log capture has gathered.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/system/Files.h"
#include "engine/system/StringTables.h"
#include "engine/system/Workers.h"
#include "support/TemporaryFolder.h"

namespace quillon {

class StringTablesTest : public testing::Test {
 protected:
  StringTablesTest() {
    WriteWholeFile(folder_ / "texts/en/Main.json", R"({"key_play": "Play", "key_level": "Level {0} of {0}"})");
    WriteWholeFile(folder_ / "texts/ko/Main.json", R"({"key_play": "플레이"})");
    WriteWholeFile(folder_ / "texts/ko/Season.json", R"({"key_play": )");
  }

  LogCapture log_;
  TemporaryFolder folder_;
  Workers workers_{1};
  Files files_{folder_.Path(), folder_.Path(), workers_};
  StringTables tables_{files_};
};

TEST_F(StringTablesTest, PutsTheArgumentInItsPlace) {
  StringTables::Table table = tables_.Current();
  EXPECT_EQ(table->Text("key_play", "12"), "Play");
  EXPECT_EQ(table->Text("key_level", "12"), "Level 12 of 12");
  // The argument is not searched for places again, so a {0} inside it stays as it is.
  EXPECT_EQ(table->Text("key_level", "{0}"), "Level {0} of {0}");
  EXPECT_EQ(table->Text("key_level"), "Level  of ");
  EXPECT_FALSE(table->Text("key_absent"));
}

TEST_F(StringTablesTest, TellsListenersOfAnotherLanguageUntilTheyHaveEnough) {
  std::string heard;
  tables_.WhenSelected([]() -> bool { throw std::runtime_error("no font has these letters"); });
  tables_.WhenSelected([&] {
    heard += "first " + tables_.Locale() + "; ";
    if (tables_.Locale() == "ko") tables_.WhenSelected([&] { return heard += "second; ", true; });
    return tables_.Locale() == "ko";
  });
  // Nobody is told here, as English is in use already. At ko the second listener adds a third,
  // which isn't called in the same round; at ja the second returns false and is dropped. The
  // failing one throws at ko, ja and en, hence three errors.
  tables_.Select("en");
  tables_.Select("ko");
  EXPECT_EQ(tables_.Current()->Text("key_play"), "플레이");
  tables_.Select("ja");
  tables_.Select("en");
  EXPECT_EQ(heard, "first ko; first ja; second; second; ");
  EXPECT_EQ(log_.Errors().size(), 3u) << "a failure costs nobody else the news";
}

TEST_F(StringTablesTest, MergesTheSubjectsOfATableAndReportsAKeyGivenTwice) {
  WriteWholeFile(folder_ / "texts/ja/Main/home.json", R"({"key_play": "home", "key_star": "star"})");
  // One key repeats inside this file and another repeats one of home.json, which makes two errors.
  // The text that was given first is kept.
  WriteWholeFile(folder_ / "texts/ja/Main/shop.json", R"({"key_buy": "buy", "key_play": "shop", "key_buy": "again"})");
  const StringTables::Table table = tables_.Get("Main", "ja");
  EXPECT_EQ(table->Text("key_star"), "star");
  EXPECT_EQ(table->Text("key_buy"), "buy");
  EXPECT_EQ(table->Text("key_play"), "home");
  EXPECT_EQ(log_.Errors().size(), 2u);
  EXPECT_TRUE(log_.Warnings().empty());
}

TEST_F(StringTablesTest, ATableThatIsMissingOrDamagedIsEmptyWithOneWarning) {
  tables_.Select("ko");
  std::size_t warnings = 0;
  for (std::string_view name : {"Absent", "Season", "../../secret"}) {
    EXPECT_TRUE(tables_.Current(name)->Entries.empty()) << name;
    std::size_t after = log_.Warnings().size();
    EXPECT_GT(after, warnings) << name;
    warnings = after;
    tables_.Current(name);
    EXPECT_EQ(log_.Warnings().size(), warnings) << "asked again for " << name;
  }
}

}  // namespace quillon
