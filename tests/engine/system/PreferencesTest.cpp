/*
 * Checks that preferences survive what can happen to the SQLite file they are kept in. Setters
 * change only memory, Flush asks for a write that EndFrame starts, and WriteNow writes at once and
 * tells whether it succeeded. Typically a test writes with one Preferences, then damages, replaces
 * or locks the file, its -wal log or its .copy, and reads with a new object as the next start
 * would. What is put aside gets the endings .before-wipe, .unreadable and .unsaved, and the log of
 * warnings shows how often the player's file gave trouble.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <fstream>
#include <functional>
#include <future>
#include <map>
#include <random>
#include <set>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/system/Files.h"
#include "engine/system/Preferences.h"
#include "engine/system/Workers.h"
#include "engine/system/storage/ValueStore.h"
#include "support/Seeds.h"
#include "support/SmallDisk.h"
#include "support/TemporaryFolder.h"

namespace quillon {

TEST(Preferences, GivesTheFallbackForAnotherKindOfValue) {
  Preferences preferences;
  preferences.SetInt("level", 12);
  preferences.SetFloat("volume", 0.5f);
  preferences.SetString("name", "12");

  EXPECT_EQ(preferences.GetInt("level"), 12);
  // Kinds aren't converted: the whole number 12 is no float, and the text "12" no number.
  EXPECT_EQ(preferences.GetFloat("level", 3), 3);
  EXPECT_EQ(preferences.GetString("level", "none"), "none");
  EXPECT_EQ(preferences.GetInt("volume", -1), -1);
  EXPECT_EQ(preferences.GetInt("name"), 0);
  EXPECT_EQ(preferences.GetString("absent"), "");

  // A key has one value of one kind, so the text takes the place of the number.
  preferences.SetString("level", "twelve");
  EXPECT_EQ(preferences.GetString("level"), "twelve");
  EXPECT_EQ(preferences.GetInt("level", 7), 7);
}

// Gives each test its own folder and three ways to look at the file as another run would find it:
// where it lies, copied with its log, and copied without it. The copies let a test look while its
// own Preferences stays open.
class StoredPreferences : public testing::Test {
 protected:
  /// What a run that began now would find.
  Preferences Stored() { return Preferences(file_); }
  /// The same, if this run is killed at once.
  Preferences AfterAKill() {
    // File and log belong together, so the whole folder is copied. The last copy goes first, lest
    // one of its files stay beside the new ones.
    const std::filesystem::path killed = folder_ / "killed";
    std::filesystem::remove_all(killed);
    CopyFolder(file_.parent_path(), killed);
    return Preferences(killed / file_.filename());
  }
  /// The same, if the power fails at once. What was never brought to the disk for certain is in the log alone.
  Preferences AfterAPowerFailure() {
    const std::filesystem::path left = folder_ / "left.db";
    std::filesystem::copy_file(file_, left, std::filesystem::copy_options::overwrite_existing);
    return Preferences(left);
  }
  static void CopyFolder(const std::filesystem::path& from, const std::filesystem::path& to) {
    using enum std::filesystem::copy_options;
    std::filesystem::copy(from, to, recursive | overwrite_existing);
  }

  TemporaryFolder folder_;
  // Nobody makes the folder "player" beforehand, so opening has to create it.
  std::filesystem::path file_ = folder_ / "player/preferences.db";
};

TEST_F(StoredPreferences, ReachTheFileWithTheEndOfTheFrameThatFlushed) {
  LogCapture log;
  Preferences preferences(file_);
  // The 15 characters include a quote, a zero byte and a byte that is no valid UTF-8. The length
  // is given because the text would otherwise end at the zero.
  std::string odd("quote ' \0 \xff end", 15);
  preferences.SetString("odd", odd);
  preferences.SetFloat("volume", 2);
  preferences.SetInt("coins", -5);
  preferences.EndFrame();
  EXPECT_FALSE(Stored().HasKey("coins")) << "nobody asked for a flush";

  preferences.Flush();
  preferences.Flush();
  EXPECT_FALSE(Stored().HasKey("coins")) << "the frame has not ended";
  preferences.EndFrame();
  // Two requests in one frame are both counted.
  EXPECT_EQ(preferences.FlushCount(), 2);
  EXPECT_EQ(Stored().GetInt("coins"), -5);
  EXPECT_EQ(Stored().GetFloat("volume"), 2) << "still a number with a fraction";
  EXPECT_EQ(Stored().GetString("odd"), odd);

  preferences.DeleteKey("odd");
  preferences.SetInt("coins", 6);
  // Takes along changes that nobody flushed, the deletion among them.
  EXPECT_TRUE(preferences.WriteNow());
  EXPECT_FALSE(Stored().HasKey("odd"));
  EXPECT_EQ(Stored().GetInt("coins"), 6);

  EXPECT_EQ(std::filesystem::status(file_).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  EXPECT_EQ(log.Warnings(), std::vector<std::string>());
}

TEST_F(StoredPreferences, AWipeTakesWhatWasNeverFlushedToo) {
  Preferences preferences(file_);
  preferences.SetInt("flushed", 1);
  preferences.WriteNow();
  preferences.SetInt("unflushed", 2);
  preferences.DeleteAll();
  // Set after the wipe and before any write, so it must not be swept away with the rest.
  preferences.SetInt("later", 3);
  EXPECT_FALSE(preferences.HasKey("unflushed"));

  preferences.WriteNow();
  EXPECT_FALSE(Stored().HasKey("flushed"));
  EXPECT_FALSE(Stored().HasKey("unflushed"));
  EXPECT_EQ(Stored().GetInt("later"), 3);

  // The wipe left a copy of the file as it was, readable for the same users only and with the old
  // value in it.
  const std::filesystem::path copy = file_.string() + ".before-wipe-1";
  EXPECT_EQ(std::filesystem::status(copy).permissions(), std::filesystem::status(file_).permissions());
  EXPECT_EQ(Preferences(copy).GetInt("flushed"), 1);
}

TEST_F(StoredPreferences, LeaveOnlyTheNewestCopies) {
  Preferences preferences(file_);
  for (int wipe = 0; wipe < 25; ++wipe) {
    preferences.SetInt("wipe", wipe);
    preferences.WriteNow();
    preferences.DeleteAll();
    preferences.WriteNow();
  }
  // The values tell which wipe a copy comes from, so the check doesn't depend on how the copies
  // are numbered.
  std::set<int> kept;
  for (int number = 1; number <= 25; ++number) {
    const std::filesystem::path copy = JoinText(file_.string(), ".before-wipe-", number);
    if (std::filesystem::exists(copy)) kept.insert(Preferences(copy).GetInt("wipe"));
  }
  // Of 25 wipes, numbered from 0, the last nine are left.
  EXPECT_EQ(kept, (std::set<int>{16, 17, 18, 19, 20, 21, 22, 23, 24}));
}

/// While it lives, no file of this program can grow.
class FullDisk {
 public:
  // A write beyond the limit sends SIGXFSZ, which would end the program. Ignored, it lets the
  // write fail with an error instead.
  FullDisk() : handler_(signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before_);
    // Only the soft limit falls to 0. The hard one stays, since without it an ordinary user could
    // not raise the limit again.
    const rlimit none{0, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() {
    // The limit goes up before the signal gets its old handler back, so that no write in between
    // can end the program.
    setrlimit(RLIMIT_FSIZE, &before_);
    signal(SIGXFSZ, handler_);
  }

 private:
  rlimit before_;
  sighandler_t handler_;
};

TEST_F(StoredPreferences, AreReadFromAFullDiskAndWrittenOnceThereIsRoom) {
  {
    Preferences preferences(file_);
    preferences.SetInt("level", 30);
    preferences.WriteNow();
  }
  LogCapture log;
  // The optional lets the limit end in the middle of the test.
  auto disk = std::make_optional<FullDisk>();
  Preferences preferences(file_);
  // Results wait in variables until the limit is gone, because the message of a failed check may
  // have to go into a file too.
  const int level = preferences.GetInt("level");
  preferences.SetInt("level", 31);
  // The second try runs only if the first fails. Both fail here, yet a single warning is expected.
  const bool isWritten = preferences.WriteNow() || preferences.WriteNow();
  disk.reset();

  EXPECT_EQ(level, 30);
  EXPECT_FALSE(isWritten);
  EXPECT_EQ(log.Warnings().size(), 1u);
  EXPECT_TRUE(preferences.WriteNow());
  EXPECT_EQ(Stored().GetInt("level"), 31);
  // A file that can't grow must not be taken for one that can't be read.
  EXPECT_FALSE(std::filesystem::exists(file_.string() + ".unreadable-1"));
}

TEST(PreferencesOnAFullDisk, AreWrittenAllTheSame) {
  const SmallDisk disk(4);
  if (!disk.IsThere()) GTEST_SKIP() << "a full disk: only an administrator can make a small one";
  const std::filesystem::path file = disk.Path() / "preferences.db";
  int saves = 0;
  auto play = [&](Preferences& preferences, int count) {
    // The end is fixed before the first round, because saves itself grows in the loop.
    for (const int end = saves + count; saves < end;) {
      preferences.SetInt("saves", ++saves);
      // Each save replaces some 100,000 bytes with another letter, so 30 of them would need about
      // 3,000,000 if nothing were used again.
      for (int i = 0; i < 10; ++i)
        preferences.SetString("key" + std::to_string(i), std::string(10'000, char('a' + saves % 26)));
      preferences.Flush();
      preferences.EndFrame();
    }
  };
  {
    Preferences preferences(file);
    // Three saves let the files grow to their working size before the room is taken away.
    play(preferences, 3);
    disk.Fill();
    play(preferences, 30);
    EXPECT_TRUE(preferences.WriteNow());
  }
  for (int start = 0; start < 3; ++start) {
    // Filled again before each start, as closing the last one may have given room back.
    disk.Fill();
    Preferences preferences(file);
    EXPECT_EQ(preferences.GetInt("saves"), saves) << start;
    play(preferences, 30);
    EXPECT_TRUE(preferences.WriteNow()) << start;
  }
  // The saves add up to 3 + 30 + 3 * 30 = 123, and 123 % 26 = 19 gives the letter t. The last
  // character shows that the text is whole.
  EXPECT_EQ(Preferences(file).GetString("key9").at(9999), 'a' + saves % 26);
}

TEST(PreferencesOnAFullDisk, ANewPlayerIsSavedOnceThereIsRoom) {
  const SmallDisk disk(4);
  if (!disk.IsThere()) GTEST_SKIP() << "a full disk: only an administrator can make a small one";
  LogCapture log;
  disk.Fill();
  for (const int pages : {0, 1, 2, 6, 12}) {  // each start leaves behind what it got to
    // Even all five rounds together free just 21 pages, or 86,016 bytes, which is less than the
    // text of 100,000. So each write has to fail, after getting a little further than the one
    // before.
    disk.Free(std::uintmax_t(pages) * 4096);
    Preferences preferences(disk.Path() / "preferences.db");
    EXPECT_EQ(preferences.Fault(), "") << pages;
    preferences.SetString("player", std::string(100'000, 'x'));
    EXPECT_FALSE(preferences.WriteNow());
    EXPECT_TRUE(preferences.IsStuck()) << pages;
    if (pages < 12) continue;
    // Only the last round gets enough room, and the same object has to recover without a new
    // start.
    disk.Free(1 << 20);
    EXPECT_TRUE(preferences.WriteNow());
    EXPECT_FALSE(preferences.IsStuck());
  }
  EXPECT_EQ(Preferences(disk.Path() / "preferences.db").GetString("player").size(), 100'000u);
}

TEST_F(StoredPreferences, AFileThatCannotBeOpenedIsNeitherMovedNorWrittenOver) {
  {
    Preferences preferences(file_);
    preferences.SetInt("level", 30);
    preferences.WriteNow();
  }
  LogCapture log;
  // Its log can't be opened, whoever runs the test.
  const std::filesystem::path inTheWay = file_.string() + "-wal";
  std::filesystem::create_directory(inTheWay);
  Preferences preferences(file_);
  // The obstacle is gone right after the start, so a later write could succeed. It must not,
  // because this object never learned what the file holds and would replace level 30 with its own
  // 1.
  std::filesystem::remove(inTheWay);

  EXPECT_EQ(log.Warnings().size(), 1u);
  preferences.DeleteAll();
  preferences.SetInt("level", 1);
  EXPECT_FALSE(preferences.WriteNow()) << "nobody will remember this";
  EXPECT_EQ(Stored().GetInt("level"), 30);
}

TEST_F(StoredPreferences, ComeBackWholeWhenTheirFileIsTakenAwayOrReplaced) {
  const std::filesystem::path backup = folder_ / "backup.db";
  {
    Preferences preferences(file_);
    preferences.SetInt("level", 12);
    preferences.SetString("board", std::string(30'000, 'b'));
    preferences.WriteNow();
  }
  // Copied after the block has closed the store, so that no open log keeps part of the values.
  // This backup has level 12 and none of the later keys.
  std::filesystem::copy_file(file_, backup);

  const std::pair<const char*, std::function<void()>> faults[] = {
      {"removed", [&] { std::filesystem::remove(file_); }},
      {"removed with its log and its folder", [&] { std::filesystem::remove_all(file_.parent_path()); }},
      {"written over by a backup",
       [&] { std::filesystem::copy_file(backup, file_, std::filesystem::copy_options::overwrite_existing); }},
      {"exchanged for a backup",
       [&] {
         // Unlike copying over the file, a rename puts another file at its path, while a handle
         // that is already open stays with the old one. Both kinds of replacement have to be
         // noticed.
         std::filesystem::copy_file(backup, folder_ / "restored");
         std::filesystem::rename(folder_ / "restored", file_);
       }},
      {"cut short by a program that copies", [&] { std::filesystem::resize_file(file_, 5000); }},
      {"written over by something else", [&] { WriteWholeFile(file_, "no store at all"); }}};
  int level = 30;
  for (const auto& [name, happens] : faults) {
    // In a quiet round nothing changes after the fault. WriteNow then has no new value to write,
    // and still has to find that the file is no longer the one it knew.
    for (const bool isQuiet : {false, true}) {
      {
        Preferences preferences(file_);
        preferences.SetInt("level", level);
        preferences.SetInt("stars", level);
        for (int i = 0; i < 50; ++i) preferences.SetString("key" + std::to_string(i), std::string(1000, 'x'));
        preferences.WriteNow();
        happens();
        if (!isQuiet) preferences.SetInt("level", ++level);
        EXPECT_TRUE(preferences.WriteNow()) << name;
      }
      Preferences next = Stored();
      EXPECT_EQ(next.GetInt("level"), level) << name;
      // Written only before the fault, so it shows that old values return along with the changed
      // one. In the first round level is 31 and stars 30; in the quiet one after it both are 31.
      EXPECT_EQ(next.GetInt("stars"), isQuiet ? level : level - 1) << name;
      EXPECT_EQ(next.GetString("key49"), std::string(1000, 'x')) << name;
    }
  }
  // The backup that took the file's place is known by its level 12.
  EXPECT_EQ(Preferences(file_.string() + ".before-wipe-1").GetInt("level"), 12) << "the backup is kept too";
}

TEST_F(StoredPreferences, ComeBackWholeWhenTheirFileIsTakenAwayOrReplacedDuringAWrite) {
  Preferences preferences(file_);
  auto fill = [&](char letter) {
    for (int i = 0; i < 50; ++i) preferences.SetString("key" + std::to_string(i), std::string(1000, letter));
    preferences.WriteNow();
  };
  fill('a');
  const std::string backup = ReadWholeFile(file_).value();
  const std::pair<const char*, std::function<void()>> faults[] = {
      {"removed", [&] { std::filesystem::remove(file_); }},
      {"written over by a backup", [&] { std::ofstream(file_) << backup; }}};
  int coins = 0;
  for (const auto& [name, happens] : faults) {
    fill('b');
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open(file_.c_str(), &other), SQLITE_OK);
    // This takes the lock for writing, so the write below has to wait until the other connection
    // is closed.
    ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);
    // The write has begun by then, and waits for the lock.
    std::thread meddler([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(200));
      happens();
      sqlite3_close(other);
    });
    preferences.SetInt("coins", ++coins);
    const bool isWritten = preferences.WriteNow();
    meddler.join();
    // The first try may fail because the file changed beneath it, but then the second has to
    // succeed.
    EXPECT_TRUE(isWritten || preferences.WriteNow()) << name;
    const Preferences next = AfterAKill();
    EXPECT_EQ(next.GetInt("coins"), coins) << name;
    // These values were stored before the fault and aren't part of the write that was disturbed,
    // so they show whether the file was restored as a whole.
    for (int i = 0; i < 50; ++i) EXPECT_EQ(next.GetString("key" + std::to_string(i)), std::string(1000, 'b')) << name;
  }
}

TEST_F(StoredPreferences, AreNotWrittenAnewForAProgramThatChangesNoValue) {
  const LogCapture log;
  Preferences preferences(file_);
  sqlite3* other = nullptr;
  ASSERT_EQ(sqlite3_open(file_.c_str(), &other), SQLITE_OK);
  int coins = 0;
  for (int round = 0; round < 3; ++round) {
    // The first three move the log into the file, and the last builds the file anew. The bytes on
    // the disk change each time, though no value does, and each deed follows a flush of its own.
    for (const char* deed : {"PRAGMA wal_checkpoint(PASSIVE)", "PRAGMA wal_checkpoint(RESTART)",
                             "PRAGMA wal_checkpoint(TRUNCATE)", "VACUUM"}) {
      preferences.SetInt("coins", ++coins);
      preferences.Flush();
      preferences.EndFrame();
      ASSERT_EQ(sqlite3_exec(other, deed, nullptr, nullptr, nullptr), SQLITE_OK) << deed;
    }
    EXPECT_TRUE(preferences.WriteNow());
  }
  sqlite3_close(other);
  EXPECT_EQ(log.Warnings(), std::vector<std::string>());
  // Such a copy would show that the file was taken for a foreign one and replaced.
  EXPECT_FALSE(std::filesystem::exists(file_.string() + ".before-wipe-1"));
  EXPECT_EQ(AfterAKill().GetInt("coins"), coins);
}

TEST_F(StoredPreferences, OutliveAProgramThatWritesThemAndStaysOpen) {
  const LogCapture log;
  sqlite3* other = nullptr;
  {
    Preferences preferences(file_);
    const auto fill = [&](char letter) {
      for (int i = 0; i < 50; ++i) preferences.SetString("key" + std::to_string(i), std::string(1000, letter));
      return preferences.WriteNow();
    };
    fill('a');
    ASSERT_EQ(sqlite3_open(file_.c_str(), &other), SQLITE_OK);
    // The other program changes every value and stays connected, so that it still has a part in
    // the log when the next write comes. What the game holds in memory has to win over the 'c'.
    ASSERT_EQ(sqlite3_exec(other, "UPDATE preferences SET value = 'c'", nullptr, nullptr, nullptr), SQLITE_OK);
    EXPECT_TRUE(fill('b'));
  }
  sqlite3_close(other);  // which writes what it knows of the log
  const Preferences next = Stored();
  for (int i = 0; i < 50; ++i) EXPECT_EQ(next.GetString("key" + std::to_string(i)), std::string(1000, 'b'));
}

TEST_F(StoredPreferences, FindANewFileIfTheirsIsDamagedWhereNobodyNoticesIt) {
  const LogCapture log;
  Preferences preferences(file_);
  const auto fill = [&](char letter) {
    for (int i = 0; i < 50; ++i) preferences.SetString("key" + std::to_string(i), std::string(3000, letter));
    return preferences.WriteNow();
  };
  fill('a');
  // Taking out 50 values of 3000 characters leaves many pages free, so the list has at least two
  // entries to tamper with.
  for (int i = 0; i < 50; ++i) preferences.DeleteKey("key" + std::to_string(i));
  ASSERT_TRUE(preferences.WriteNow());
  // The list of free pages, whose own page stands at byte 32, names one of them twice.
  std::string bytes = ReadWholeFile(file_).value();
  // The number of the page is stored with its highest byte first, and its two low bytes are enough
  // for so small a file. Pages count from 1: bytes 0 and 7 would mean page 7, which begins at 6 *
  // 4096 = 24576.
  const std::size_t list = (std::size_t(std::uint8_t(bytes.at(34))) * 256 + std::uint8_t(bytes.at(35)) - 1) * 4096;
  // In such a page the entries follow after 8 bytes, each 4 long, so this puts the first one over
  // the second.
  bytes.replace(list + 12, 4, bytes, list + 8, 4);
  std::ofstream(file_) << bytes;

  // New values take their pages from the free list, where one page would now be handed out twice.
  // All the values still have to come back.
  EXPECT_TRUE(fill('b'));
  const Preferences next = AfterAKill();
  for (int i = 0; i < 50; ++i) EXPECT_EQ(next.GetString("key" + std::to_string(i)), std::string(3000, 'b'));
}

/// What somebody does to the file, to its log, or to both.
void Meddle(std::mt19937& random, const std::filesystem::path& file, const std::filesystem::path& backup) {
  // The two bits of which choose the target: 1 is the file, 2 the log and 3 both. The same deed is
  // done to each.
  const int which = 1 + int(random() % 3), deed = int(random() % 5);
  for (const int part : {1, 2}) {
    const std::string suffix = part == 1 ? "" : "-wal";
    const std::filesystem::path target = file.string() + suffix, older = backup / (file.filename().string() + suffix);
    if (!(which & part) || !std::filesystem::exists(target)) continue;
    if (deed == 0) std::filesystem::remove(target);
    if (deed == 1) std::filesystem::resize_file(target, 0);
    if (deed == 2) std::filesystem::resize_file(target, std::filesystem::file_size(target) / 2);
    // The last two deeds need an older copy, so nothing happens before the first backup was made.
    if (!std::filesystem::exists(older)) continue;
    if (deed == 3) std::filesystem::copy_file(older, target, std::filesystem::copy_options::overwrite_existing);
    // Also uses the backup up, since it is moved and not copied.
    if (deed == 4) std::filesystem::rename(older, target);
  }
}

TEST_F(StoredPreferences, AreOnTheDiskWheneverAWriteSaysSo) {
  const LogCapture log;
  // Eight seeds in a usual run and 200 in a long one. A failure names its seed, with which the run
  // can be repeated.
  for (int seed = FirstSeed(), end = seed + (IsLongCheck() ? 200 : 8); seed < end; ++seed) {
    std::mt19937 random(seed);
    const TemporaryFolder backup;
    // The file goes on from one seed to the next, but the map starts empty, so only what this seed
    // has set is compared.
    Preferences preferences(file_);
    std::map<std::string, std::string> all;
    for (int step = 0; step < 20; ++step) {
      for (int count = int(random() % 20); count > 0; --count) {
        const std::string key = "key" + std::to_string(random() % 50);
        // The assignment in the argument notes the value in the map and hands the same one on.
        preferences.SetString(key, all[key] = std::string(random() % 3000, char('a' + random() % 26)));
      }
      const int deed = int(random() % 4);
      if (deed == 0) Meddle(random, file_, backup.Path());
      if (deed == 1) CopyFolder(file_.parent_path(), backup.Path());
      if (deed == 2) preferences.Flush();
      preferences.EndFrame();
      // Only WriteNow promises that the values are stored. After the other deeds the disk may lag
      // behind, so nothing is compared.
      if (deed != 3) continue;
      ASSERT_TRUE(preferences.WriteNow()) << "QUILLON_SEED=" << seed;
      const Preferences next = AfterAKill();
      for (const auto& [key, value] : all) ASSERT_EQ(next.GetString(key), value) << "QUILLON_SEED=" << seed;
    }
  }
}

TEST_F(StoredPreferences, AFileThatABackupMarkedAsReadOnlyIsWritten) {
  const bool isRoot = geteuid() == 0;  // who may write everything
  // Permissions don't stop root, so the test goes on as a user without rights of his own.
  if (isRoot) ASSERT_EQ(seteuid(65534), 0);
  {
    // Made after the change of user, so that he owns it; the fixture's folder may belong to root.
    const TemporaryFolder folder;
    const std::filesystem::path file = folder / "preferences.db";
    Preferences(file).WriteNow();
    // Now even the owner can't open the file for writing, but as its owner he may change that.
    std::filesystem::permissions(file, std::filesystem::perms::owner_read);
    Preferences preferences(file);
    preferences.SetInt("level", 30);
    EXPECT_TRUE(preferences.WriteNow());
    EXPECT_EQ(Preferences(file).GetInt("level"), 30);
  }
  // Back to root before the fixture removes its folder.
  if (isRoot) ASSERT_EQ(seteuid(0), 0);
}

TEST_F(StoredPreferences, AFileThatOnlyAnotherUserMayWriteIsWrittenAnew) {
  if (geteuid() != 0) GTEST_SKIP() << "another user's file: only an administrator can make one";
  using std::filesystem::perms;
  {
    Preferences preferences(file_);
    preferences.SetInt("level", 30);
    preferences.WriteNow();
  }
  // Anybody may add and replace files in these folders, while the file itself can be written by
  // root alone. So the other user can read it and put a new one in its place, but not change it.
  std::filesystem::permissions(folder_.Path(), perms(0777));
  std::filesystem::permissions(file_.parent_path(), perms(0777));
  std::filesystem::permissions(file_, perms(0644));
  ASSERT_EQ(seteuid(65534), 0);
  {
    const LogCapture log;
    Preferences preferences(file_);
    preferences.SetInt("stars", 5);
    EXPECT_TRUE(preferences.WriteNow());
    EXPECT_EQ(log.Warnings().size(), 1u);
  }
  // The other user never set this value, so it was carried over from the old file.
  EXPECT_EQ(Stored().GetInt("level"), 30);
  EXPECT_EQ(Stored().GetInt("stars"), 5);
  ASSERT_EQ(seteuid(0), 0);
}

TEST_F(StoredPreferences, AValueOfAStrangeKindIsStillThere) {
  Preferences(file_).WriteNow();
  sqlite3* other = nullptr;
  ASSERT_EQ(sqlite3_open(file_.c_str(), &other), SQLITE_OK);
  // None of the setters stands for these kinds. The bytes are read as text, and the key without a
  // value at least counts as present.
  EXPECT_EQ(sqlite3_exec(other, "INSERT INTO preferences VALUES ('a', CAST('abc' AS BLOB)), ('b', NULL)", nullptr,
                         nullptr, nullptr),
            SQLITE_OK);
  sqlite3_close(other);
  EXPECT_EQ(Stored().GetString("a"), "abc");
  EXPECT_TRUE(Stored().HasKey("b"));
}

TEST_F(StoredPreferences, AFileThatCannotBeReadIsPutAside) {
  {
    Preferences preferences(file_);
    for (int i = 0; i < 200; ++i) preferences.SetString("key" + std::to_string(i), std::string(500, 'x'));
    preferences.WriteNow();
  }
  std::string sound = ReadWholeFile(file_).value();
  std::string holed = sound;
  // The hole covers the third to the ninth page of 4096 bytes and part of the tenth. The 200
  // values of 500 characters make the file long enough for that.
  std::fill(holed.begin() + 8192, holed.begin() + 40000, '\x5a');
  // In turn: something that never was a store, the first half of one, one with a hole, and an
  // empty file.
  const std::string damaged[] = {"no store at all", sound.substr(0, sound.size() / 2), holed, ""};

  LogCapture log;
  std::size_t count = 0;
  for (const std::string& content : damaged) {
    ASSERT_TRUE(WriteWholeFile(file_, content));
    Preferences preferences(file_);
    EXPECT_EQ(preferences.GetString("key0"), std::string(500, 'x')) << "there is a copy";
    // The damage has wiped out what the last round wrote to the file, so this number can only come
    // from the copy: 0 at first, then 1, 2 and 3.
    EXPECT_EQ(preferences.GetInt("new"), int(count));
    preferences.SetInt("new", int(count) + 1);
    EXPECT_TRUE(preferences.WriteNow());

    std::filesystem::path aside = file_.string() + ".unreadable-" + std::to_string(++count);
    // An empty file holds nothing worth keeping, so no copy of it is demanded.
    if (!content.empty()) EXPECT_TRUE(ReadWholeFile(aside) == content) << "case " << count;
    EXPECT_EQ(log.Warnings().size(), count);
  }
}

TEST_F(StoredPreferences, ABackupIsReadThoughAKilledRunLeftItsLog) {
  const std::filesystem::path backup = folder_ / "backup.db";
  const auto fill = [](Preferences& preferences, int first, std::size_t size) {
    for (int i = first; i < first + 20; ++i) preferences.SetString("key" + std::to_string(i), std::string(size, 'x'));
    return preferences.WriteNow();
  };
  {
    Preferences preferences(file_);
    preferences.SetInt("level", 30);
    ASSERT_TRUE(fill(preferences, 0, 300));
  }
  std::filesystem::copy_file(file_, backup);
  // Stays open to the end of the test, so that its log is still there when the folder is copied,
  // as if the run had been killed at that moment.
  Preferences killed(file_);
  ASSERT_TRUE(fill(killed, 20, 3000));
  // Keys 10 to 19 are overwritten with other sizes and 20 to 29 shrink from 3000 to 1000, so the
  // log holds more than additions.
  ASSERT_TRUE(fill(killed, 10, 1000));
  const std::filesystem::path next = folder_ / "next";
  CopyFolder(file_.parent_path(), next);
  // Only the file is replaced by the backup. The log beside it belongs to a later state and
  // doesn't fit.
  std::filesystem::copy_file(backup, next / file_.filename(), std::filesystem::copy_options::overwrite_existing);

  LogCapture log;
  EXPECT_EQ(Preferences(next / file_.filename()).GetInt("level"), 30);
  EXPECT_EQ(log.Warnings().size(), 1u);
}

TEST_F(StoredPreferences, AreOfOneTimeThoughABackupLiesBesideTheLogOfAKilledRun) {
  const auto fill = [](Preferences& preferences, int end, int generation) {
    for (int i = 0; i < end; ++i)
      preferences.SetString(JoinText("key", 100 + i), std::string(200, char('a' + generation)));
    preferences.Flush();
    preferences.EndFrame();
  };
  {
    Preferences preferences(file_);
    fill(preferences, 100, 0);
    ASSERT_TRUE(preferences.WriteNow());
  }
  // The backup has the letter a everywhere. The file later gets b, and ten keys in the log get c.
  const std::string backup = ReadWholeFile(file_).value();
  Preferences killed(file_);
  fill(killed, 100, 1);
  // Brings the second generation out of the way, so that the log starts over with the third.
  ASSERT_TRUE(killed.WriteNow());
  fill(killed, 10, 2);  // its log has only these, in pages that would fit into the backup
  const std::filesystem::path next = folder_ / "next";
  CopyFolder(file_.parent_path(), next);
  ASSERT_TRUE(WriteWholeFile(next / file_.filename(), backup));

  const LogCapture log;
  const Preferences preferences(next / file_.filename());
  // If the log were applied to the backup, keys 100 to 109 would begin with c. A lost key shows as
  // the n of "none".
  for (int i = 0; i < 100; ++i) EXPECT_EQ(preferences.GetString(JoinText("key", 100 + i), "none")[0], 'a') << i;
  EXPECT_EQ(log.Warnings().size(), 1u);
}

/// Damages one page of a file after the other, and starts after each.
void ForEachDamagedPage(const std::filesystem::path& folder, const std::filesystem::path& name,
                        const std::function<void(const Preferences&, std::size_t page)>& check) {
  constexpr std::size_t pageSize = 4096;
  const std::string sound = ReadWholeFile(folder / name).value();
  for (std::size_t page = 0; page < sound.size() / pageSize; ++page) {
    const TemporaryFolder damaged;
    std::filesystem::copy(folder, damaged.Path(), std::filesystem::copy_options::recursive);
    // Each round starts from the sound bytes in a new folder, so just one page is bad at a time.
    std::string bytes = sound;
    std::fill_n(bytes.begin() + std::ptrdiff_t(page * pageSize), pageSize, '\0');
    ASSERT_TRUE(WriteWholeFile(damaged.Path() / name, bytes));
    // Counts for both starts together: the second may not warn again about what the first has
    // dealt with.
    const LogCapture log;
    check(Preferences(damaged.Path() / name), page);
    check(Preferences(damaged.Path() / name), page);  // the next start finds the same
    EXPECT_LE(log.Warnings().size(), 1u);
  }
}

TEST_F(StoredPreferences, SurviveADamagedPageAndAreNeverMixedWithOlderOnes) {
  constexpr int count = 60;
  const auto key = [](int i) { return JoinText("key", 100 + i); };
  // Every tenth text is longer than a page and spills over into others, while several short ones
  // share a page. So the damage strikes both sorts.
  const auto textOf = [](int i, char letter) { return std::string(i % 10 == 0 ? 9000 : 300, letter); };
  const auto fill = [&](Preferences& preferences, int first, char letter) {
    for (int i = first; i < count; ++i) preferences.SetString(key(i), textOf(i, letter));
  };
  const auto countOf = [&](const Preferences& preferences, char letter) {
    int found = 0;
    // Each match adds 1, and only a text that is right from end to end counts.
    for (int i = 0; i < count; ++i) found += preferences.GetString(key(i)) == textOf(i, letter);
    return found;
  };
  {
    Preferences preferences(file_);
    fill(preferences, 0, 'a');
    ASSERT_TRUE(preferences.WriteNow());
  }
  const std::filesystem::path copy = file_.string() + ".copy", older = folder_ / "older";
  // Kept aside to serve later as a copy that is out of date.
  std::filesystem::copy_file(copy, older);
  // File and copy agree here, so no value may be missing, whichever page is bad.
  ForEachDamagedPage(file_.parent_path(), file_.filename(), [&](const Preferences& preferences, std::size_t page) {
    EXPECT_EQ(countOf(preferences, 'a'), count) << page;
  });

  {
    Preferences preferences(file_);
    fill(preferences, 0, 'b');
    ASSERT_TRUE(preferences.WriteNow());
  }
  // Now the file has the letter b and its copy still a, so filling a gap from the copy would mix
  // two times.
  std::filesystem::copy_file(older, copy, std::filesystem::copy_options::overwrite_existing);
  ForEachDamagedPage(file_.parent_path(), file_.filename(), [&](const Preferences& preferences, std::size_t page) {
    // The values may come from either, but all from the same one: 50 of one letter and 10 of the
    // other would give 50 and fail.
    EXPECT_EQ(std::max(countOf(preferences, 'a'), countOf(preferences, 'b')), count) << page;
  });

  std::filesystem::remove(copy);
  int lost = 0;
  ForEachDamagedPage(file_.parent_path(), file_.filename(), [&](const Preferences& preferences, std::size_t page) {
    const int found = countOf(preferences, 'b');
    // Counts a start as lost if more than 15 of the 60 values are missing. Each page is checked
    // twice, so two pages may add up to 4.
    lost += found < count - 15;
    // If some values are there and others not, the object has to say so. With none or all of them
    // there is no such demand.
    if (found > 0 && found < count) EXPECT_TRUE(preferences.HasGaps()) << page;
  });
  EXPECT_LE(lost, 2 * 2) << "without a copy, only the first page and the root are needed for the rest";
}

TEST_F(StoredPreferences, SurviveADamagedSeal) {
  {
    Preferences preferences(file_);
    preferences.SetInt("level", 30);
    ASSERT_TRUE(preferences.WriteNow());
  }
  sqlite3* base = nullptr;
  ASSERT_EQ(sqlite3_open(file_.c_str(), &base), SQLITE_OK);
  // The values stay sound, and only the sum that is stored about them no longer fits. That alone
  // must not cost the player his level.
  EXPECT_EQ(sqlite3_exec(base, "UPDATE seal SET sum = 'noise'", nullptr, nullptr, nullptr), SQLITE_OK);
  sqlite3_close(base);

  const LogCapture log;
  Preferences preferences(file_);
  EXPECT_EQ(preferences.GetInt("level"), 30);
  EXPECT_TRUE(preferences.WriteNow());
}

TEST_F(StoredPreferences, AreCopiedNowAndThenInARunThatIsNeverPaused) {
  // With an age of zero any copy is too old, so the next flushed write makes a new one. The old
  // setting is kept for the rest of the test.
  const std::chrono::seconds age = std::exchange(ValueStore::LongestCopyAge, std::chrono::seconds(0));
  Preferences preferences(file_);
  preferences.SetInt("level", 30);
  preferences.Flush();
  preferences.EndFrame();
  // Set back before the second write, which then makes no copy: the file goes on to 31 and the
  // copy stays at 30.
  ValueStore::LongestCopyAge = age;
  preferences.SetInt("level", 31);
  preferences.Flush();
  preferences.EndFrame();
  EXPECT_EQ(Preferences(file_.string() + ".copy").GetInt("level"), 30);
}

TEST_F(StoredPreferences, ANewPlayerHasNoCopyOfTheLastOne) {
  {
    Preferences preferences(file_);
    preferences.SetInt("level", 30);
    ASSERT_TRUE(preferences.WriteNow());
  }
  const std::filesystem::path copy = file_.string() + ".copy";
  EXPECT_TRUE(std::filesystem::exists(copy));
  std::filesystem::remove(file_);
  // Opening is enough to remove the copy, before any value is set.
  const Preferences next(file_);
  EXPECT_FALSE(std::filesystem::exists(copy)) << "damage would bring him back";
}

/// While it lives, the disk can't read the first page of a file.
class BadSector {
 public:
  explicit BadSector(const std::filesystem::path& file) {
    struct stat facts;
    EXPECT_EQ(stat(file.c_str(), &facts), 0);
    // The read function below gets only an open file and no name, so the file is recognised by its
    // inode.
    file_ = facts.st_ino;
    // SQLite lets its system calls be exchanged by name. Which of the two it reads with depends on
    // how it was built, so both are replaced.
    for (const char* call : {"pread", "pread64"}) system_->xSetSystemCall(system_, call, sqlite3_syscall_ptr(&Read));
  }
  ~BadSector() {
    // A null pointer brings SQLite's own function back.
    for (const char* call : {"pread", "pread64"}) system_->xSetSystemCall(system_, call, nullptr);
  }

 private:
  static ssize_t Read(int file, void* bytes, std::size_t size, off_t at) {
    struct stat facts;
    // Reads of other files and of later pages go through. What starts within the first 4096 bytes
    // of this file fails with an input error.
    if (at >= 4096 || fstat(file, &facts) != 0 || facts.st_ino != file_) return pread(file, bytes, size, at);
    errno = EIO;
    return -1;
  }

  // Static, because SQLite calls a plain function that knows no object. So only one bad sector can
  // exist at a time.
  static inline ino_t file_ = 0;
  sqlite3_vfs* const system_ = sqlite3_vfs_find(nullptr);
};

TEST_F(StoredPreferences, SurviveAPageThatTheDiskCannotRead) {
  {
    Preferences preferences(file_);
    preferences.SetInt("level", 30);
    ASSERT_TRUE(preferences.WriteNow());
  }
  const LogCapture log;
  const BadSector sector(file_);
  Preferences preferences(file_);
  EXPECT_EQ(preferences.GetInt("level"), 30);
  preferences.SetInt("level", 31);
  // The sector is still bad during this write and the reading after it, so the values have to get
  // away from it.
  EXPECT_TRUE(preferences.WriteNow());
  EXPECT_EQ(Stored().GetInt("level"), 31);
}

TEST_F(StoredPreferences, WaitBesideAFileThatAnotherProgramHolds) {
  const std::filesystem::path refuge = file_.string() + ".unsaved", oldRefuge = folder_ / "old";
  int coins = 1;
  {
    Preferences preferences(file_);
    preferences.SetInt("coins", coins);
    preferences.WriteNow();
  }
  LogCapture log;
  // The first lock keeps other writers out but lets readers in. The second, with its exclusive
  // mode, keeps readers out as well.
  for (const char* lock : {"BEGIN IMMEDIATE", "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE"}) {
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open(file_.c_str(), &other), SQLITE_OK);
    ASSERT_EQ(sqlite3_exec(other, lock, nullptr, nullptr, nullptr), SQLITE_OK);
    {
      Preferences preferences(file_);
      EXPECT_EQ(preferences.GetInt("coins"), coins) << lock;
      for (const char* moment : {"a pause", "the end"}) {
        preferences.SetInt("coins", ++coins);
        // The answer is no because the value isn't in the file itself, although it was saved
        // beside it.
        EXPECT_FALSE(preferences.WriteNow()) << moment;
      }
    }
    EXPECT_EQ(Stored().GetInt("coins"), coins) << "the next run begins while the file is still held";
    sqlite3_close(other);
    // Taken in the first round, when coins has gone from 1 to 3.
    if (!std::filesystem::exists(oldRefuge)) std::filesystem::copy_file(refuge, oldRefuge);

    Preferences preferences(file_);
    EXPECT_EQ(preferences.GetInt("coins"), coins) << lock;
    // With the lock gone, the end of a frame is enough to bring the values into the file and
    // remove the one beside it.
    preferences.EndFrame();
    EXPECT_FALSE(std::filesystem::exists(refuge));
  }
  EXPECT_FALSE(std::filesystem::exists(file_.string() + ".before-wipe-1")) << "nothing was lost that a copy would keep";
  // This one says 3 while the file has already got to 5, so it must not win for being there.
  std::filesystem::copy_file(oldRefuge, refuge);
  EXPECT_EQ(Stored().GetInt("coins"), coins) << "what somebody brings back is older than the file";
}

TEST_F(StoredPreferences, AreWrittenOnceAnotherProgramLetsGoOfTheFile) {
  Preferences preferences(file_);
  // Creates the file, so that the other connection finds something to lock.
  preferences.WriteNow();
  sqlite3* other = nullptr;
  ASSERT_EQ(sqlite3_open(file_.c_str(), &other), SQLITE_OK);
  ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);
  LogCapture log;
  preferences.SetInt("coins", 5);
  EXPECT_FALSE(preferences.WriteNow());
  sqlite3_close(other);
  EXPECT_TRUE(preferences.WriteNow()) << "what could not be written is kept for the next try";
  EXPECT_EQ(Stored().GetInt("coins"), 5);
}

/// Whoever wants to be sure that it has something has to wait until it goes on.
class StuckDisk {
 public:
  StuckDisk() {
    system_ = sqlite3_vfs_find(nullptr);
    // A copy of the system's own access to files, in which only the name and the opening are
    // replaced.
    disk_ = *system_;
    disk_.zName = "stuck";
    disk_.xOpen = [](sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* granted) {
      const int code = system_->xOpen(system_, name, file, flags, granted);
      if (code != SQLITE_OK) return code;
      sync_ = file->pMethods->xSync;
      // SQLite's table of methods is constant, so it is copied once for each kind of file and
      // changed there. Entries of a map don't move, so files that are open can keep pointing to
      // theirs.
      sqlite3_io_methods& ours = methods_.try_emplace(file->pMethods, *file->pMethods).first->second;
      ours.xSync = [](sqlite3_file* synced, int how) {
        // Blocks for as long as the value is true, and lets every sync through while it is false.
        isStuck_.wait(true);
        return sync_(synced, how);
      };
      file->pMethods = &ours;
      return code;
    };
    // The 1 makes it the default, so Preferences uses it without being told.
    sqlite3_vfs_register(&disk_, 1);
  }
  // SQLite holds the address of disk_, which a copied object would not share.
  StuckDisk(const StuckDisk&) = delete;
  ~StuckDisk() { sqlite3_vfs_unregister(&disk_); }

  static void Stick() { isStuck_ = true; }
  static void GoOn() {
    // The value changes before the call that wakes, or a waiting thread would find it true and go
    // back to sleep.
    isStuck_ = false;
    isStuck_.notify_all();
  }

 private:
  sqlite3_vfs disk_;
  // The functions given to SQLite are lambdas without captures, so they reach static members only.
  static inline sqlite3_vfs* system_;
  static inline std::map<const sqlite3_io_methods*, sqlite3_io_methods> methods_;  ///< a log has others than its file
  static inline int (*sync_)(sqlite3_file*, int);
  static inline std::atomic<bool> isStuck_ = false;
};

TEST_F(StoredPreferences, NeitherAFrameNorItsWorkersWaitForASlowDisk) {
  const StuckDisk disk;
  {
    Workers workers(2);
    Preferences preferences(file_, &workers);
    preferences.WriteNow();
    // From here on no sync comes back. If EndFrame waited for one, the loop below would never end.
    disk.Stick();
    for (int frame = 1; frame <= 5; ++frame) {
      preferences.SetInt("coins", frame);
      preferences.Flush();
      preferences.EndFrame();
    }
    std::promise<void> packed;
    // Five flushes wait for the disk, and there are two workers. This job gets its turn only if
    // the writes don't occupy both.
    workers.Run([&] { packed.set_value(); }, [](std::future<void>) {});
    EXPECT_EQ(packed.get_future().wait_for(std::chrono::seconds(20)), std::future_status::ready);
    // Has to come before FinishAll, which would otherwise wait for writes that can't end.
    disk.GoOn();
    workers.FinishAll();
  }
  // The log is left out of this look, so the last value has to be in the file itself.
  EXPECT_EQ(AfterAPowerFailure().GetInt("coins"), 5);
}

/// Writes one generation of values after another, and tells of each that was flushed, until it is killed.
[[noreturn]] void WriteForEver(const std::filesystem::path& file, int report) {
  Preferences preferences(file);
  // Goes on from the generation that the last writer stored, so the numbers rise from round to
  // round.
  for (int generation = preferences.GetInt("key0") + 1;; ++generation) {
    for (int i = 0; i < 10; ++i) preferences.SetInt("key" + std::to_string(i), generation);
    preferences.SetString("text", std::string(20'000, char('a' + generation % 26)));
    preferences.Flush();
    preferences.EndFrame();
    if (generation % 10 == 0 && !preferences.WriteNow()) _exit(1);
    // Reported only after the frame has ended, so the reader may count on each number it gets.
    if (write(report, &generation, sizeof generation) < 0) _exit(1);
  }
}

TEST_F(StoredPreferences, KeepEveryFlushWhenTheProgramIsKilled) {
  std::mt19937 random(std::random_device{}());
  int flushed = 0;
  for (int round = 0; round < 60; ++round) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    pid_t child = fork();
    ASSERT_GE(child, 0);
    // Never returns, so the child doesn't run the rest of the test.
    if (child == 0) WriteForEver(file_, ends[1]);
    // As long as the parent kept this end open too, the reading below would never come to the end
    // of the pipe.
    close(ends[1]);

    // Every other writer dies in the middle of its work; the rest perhaps while they still open the file.
    if (round % 2 == 0) ASSERT_EQ(read(ends[0], &flushed, sizeof flushed), ssize_t(sizeof flushed));
    // Less than 15 milliseconds, so that the end strikes at ever different points of a write.
    usleep(random() % 15'000);
    kill(child, SIGKILL);
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status)) << "the writer failed by itself";
    // Empties the pipe, so that flushed is the last number the writer could still report.
    for (int generation; read(ends[0], &generation, sizeof generation) == sizeof generation;) flushed = generation;
    close(ends[0]);

    Preferences preferences = Stored();
    int stored = preferences.GetInt("key0");
    EXPECT_GE(stored, flushed);
    // The writer may die after storing a generation and before telling of it. With 41 as the last
    // report, 41 and 42 are right.
    EXPECT_LE(stored, flushed + 1) << "at most one write was under way";
    // All ten keys were set in the same frame, so different numbers would mean that half a write
    // was kept.
    for (int i = 1; i < 10; ++i) EXPECT_EQ(preferences.GetInt("key" + std::to_string(i)), stored);
    if (stored > 0) EXPECT_EQ(preferences.GetString("text"), std::string(20'000, char('a' + stored % 26)));
    ASSERT_FALSE(HasFailure()) << "in round " << round;
    // The next writer may die before it reports anything, and then this is what has to be found
    // again.
    flushed = stored;
  }
  EXPECT_GT(flushed, 0);
}

}  // namespace quillon
