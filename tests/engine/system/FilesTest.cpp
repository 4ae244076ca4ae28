/*
 * Checks how Files maps names to a data folder and a resource folder, and what it refuses. Names
 * that would leave their folder give nothing and one warning for each call, large files are
 * refused by a limit, and queued writes run on the workers while their callbacks wait for
 * FinishAll.
 */
#include <gtest/gtest.h>
#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <map>

#include "engine/core/Log.h"
#include "engine/system/Files.h"
#include "engine/system/Workers.h"
#include "support/TemporaryFolder.h"

namespace quillon {

class FilesTest : public testing::Test {
 protected:
  LogCapture log_;
  TemporaryFolder folder_;
  Workers workers_{4};
  Files files_{folder_ / "data", folder_ / "assets", workers_};
};

TEST_F(FilesTest, NamesStayInTheirFolder) {
  WriteWholeFile(folder_ / "secret.json", "secret");
  // These climb out, are absolute, name a folder, or have an empty part. The last holds a zero
  // byte, at which a C function would stop and see only "secret".
  const std::string_view outside[] = {"../secret.json",
                                      "/etc/hostname",
                                      "a/../../secret.json",
                                      "..",
                                      ".",
                                      "",
                                      "a//b",
                                      "a/",
                                      std::string_view("secret\0.json", 12)};
  for (std::string_view name : outside) {
    EXPECT_FALSE(IsInnerName(name)) << name;
    EXPECT_FALSE(files_.Read(name)) << name;
    EXPECT_FALSE(files_.Write(name, "overwritten")) << name;
  }
  EXPECT_FALSE(files_.ReadResource("../secret"));
  // Nine names, each read and written, and one resource make 2 * 9 + 1 = 19 warnings.
  EXPECT_EQ(log_.Warnings().size(), 2 * std::size(outside) + 1);
  EXPECT_EQ(ReadWholeFile(folder_ / "secret.json"), "secret");

  // Two dots inside a longer part are harmless; only a part that is nothing but ".." climbs.
  EXPECT_TRUE(files_.Write("packs/level_3..json", "{}"));
  EXPECT_EQ(files_.Read("packs/level_3..json"), "{}");
}

TEST_F(FilesTest, ResourcesAreAskedForWithoutTheirEnding) {
  WriteWholeFile(folder_ / "assets/remote/season.json", "{}");
  EXPECT_EQ(files_.ReadResource("remote/season"), "{}");
  EXPECT_FALSE(files_.ReadResource("season"));
}

TEST_F(FilesTest, ThePlayersFolderDependsOnNoVariable) {
  std::map<const char*, std::string> before;
  for (const char* name : {"XDG_DATA_HOME", "HOME"}) {
    if (const char* value = std::getenv(name)) before[name] = value;
    unsetenv(name);
  }
  // With both variables gone, the home folder has to come from the system's list of users.
  EXPECT_EQ(Files::DefaultDataFolder(), std::filesystem::path(getpwuid(getuid())->pw_dir) / ".local/share/quillon");
  for (const auto& [name, value] : before) setenv(name, value.c_str(), 1);
}

TEST_F(FilesTest, AFileThatIsTooLargeOrNoFileGivesNone) {
  WriteWholeFile(folder_ / "data/large", "12345");
  // The limit itself is still allowed: 5 bytes pass with 5 and fail with 4.
  EXPECT_EQ(ReadWholeFile(folder_ / "data/large", 5), "12345");
  EXPECT_FALSE(ReadWholeFile(folder_ / "data/large", 4));
  EXPECT_FALSE(ReadWholeFile(folder_ / "data"));
}

TEST_F(FilesTest, QueuedWritesKeepTheirOrder) {
  int written = 0;
  for (int i = 0; i < 50; ++i) {
    files_.WriteSoon("save", std::to_string(i), [&, i](bool isWritten) {
      EXPECT_TRUE(isWritten);
      // The count before this call must equal the number of the write, so a callback out of turn
      // fails at once.
      EXPECT_EQ(written++, i);
    });
  }
  EXPECT_EQ(written, 0) << "never inside the call";
  workers_.FinishAll();

  EXPECT_EQ(written, 50);
  EXPECT_EQ(files_.Read("save"), "49");
  int leftOver = 0;
  // The one entry that may remain is "save" itself.
  for ([[maybe_unused]] auto& entry : std::filesystem::directory_iterator(folder_ / "data")) ++leftOver;
  EXPECT_EQ(leftOver, 1) << "temporary files are gone";
}

}  // namespace quillon
