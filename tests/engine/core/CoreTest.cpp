/*
 * Checks enum names, UTF-8 and text joining, the log, the device clock and random numbers. The
 * tests don't build on each other, but a LogCapture, the replaced log sink and the TZ variable act
 * on the whole process, so each is put back before its test ends.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <set>
#include <thread>

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"

namespace quillon {

enum class Direction { None = -1, Up = 1, Right = 2, Down = 4, Over = 20 };
enum Sounds : std::int16_t { ButtonPress = 1, Logo = 257, Last = 999 };
// Last is 999, so Sounds gives a range of its own that reaches that far.
template <>
inline constexpr EnumRange EnumRangeOf<Sounds> = {0, 1000};

TEST(EnumNames, ComeFromTheCompiler) {
  EXPECT_EQ(EnumName(Direction::None), "None");
  EXPECT_EQ(EnumName(Direction::Over), "Over");
  EXPECT_EQ(EnumName(static_cast<Direction>(3)), "");
  EXPECT_EQ(EnumValue<Direction>("Down"), Direction::Down);
  EXPECT_EQ(EnumValue<Direction>("down"), std::nullopt);
  EXPECT_EQ(EnumValues<Direction>(),
            (std::vector{Direction::None, Direction::Up, Direction::Right, Direction::Down, Direction::Over}));
  EXPECT_EQ(EnumValues<Sounds>(), (std::vector{ButtonPress, Logo, Last}));
}

TEST(Text, ReadsUtf8AndReplacesDamagedBytes) {
  // A broken sequence gets one mark for each part that can't be joined: C3 alone gives one, while
  // 80 can't follow E0 and so gets a mark of its own.
  const std::pair<std::string, std::u32string> cases[] = {
      {"aé가😀", U"aé가😀"},
      {"\xC3", U"\uFFFD"},
      {"\xC0\x80", U"\uFFFD\uFFFD"},                      // a zero in disguise
      {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},            // half a pair
      {"\xF4\x90\x80\x80", U"\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last character
      {"\xE0\x80é", U"\uFFFD\uFFFDé"},
  };
  for (const auto& [text, characters] : cases) {
    EXPECT_EQ(ToCharacters(text), characters) << text;
    EXPECT_EQ(IsValidUtf8(text), ToUtf8(characters) == text) << text;
  }
  EXPECT_TRUE(IsValidUtf8("\uFFFD"));
  EXPECT_EQ(ToValidUtf8("a\xFF"), "a\uFFFD");
  EXPECT_TRUE(EqualIgnoringCase("LevelUp", "levelUP"));
  EXPECT_FALSE(EqualIgnoringCase("Level", "Levels"));
}

// A std::uint8_t is written as the number 9 and not as a character, and 0.1f comes out as short as
// 0.1.
TEST(Text, JoinsPartsOfAllKinds) {
  EXPECT_EQ(JoinText("a", 'b', std::string("c"), -5, 7u, true, 0.1, 0.1f, 1e100, std::uint8_t(9)),
            "abc-57true0.10.11e+1009");
}

TEST(Log, HandsLinesToTheInnermostCapture) {
  LogCapture outer;
  Log::Info("start");
  {
    LogCapture inner;
    Log::Error("no picture ", 12, " in ", std::string("atlas"));
    Log::Warning("careful");
    EXPECT_EQ(inner.Errors(), std::vector<std::string>{"no picture 12 in atlas"});
    EXPECT_EQ(inner.Warnings(), std::vector<std::string>{"careful"});
  }
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; i++) {
    threads.emplace_back([] {
      for (int line = 0; line < 100; line++) Log::Warning("line ", line);
    });
  }
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(outer.Lines(LogLevel::Info), std::vector<std::string>{"start"});
  // Four threads write 100 lines each, so a capture also takes lines from threads other than its
  // own.
  EXPECT_EQ(outer.Warnings().size(), 400u);
  EXPECT_TRUE(outer.Errors().empty());
}

TEST(Log, TextsFromOutsideCannotSteerATerminalOrForgeALine) {
  // The form decides what happens to 9B: as a proper character it is escaped, as a stray byte it
  // becomes the replacement mark.
  const struct {
    std::string_view Text, Logged;
  } cases[] = {
      {"busy\r\nand\rdown", "busy\nand\\u000ddown"},
      {"\x1b]0;title\a\x1b[2J\x7f", "\\u001b]0;title\\u0007\\u001b[2J\\u007f"},
      {"\u009b2J\u2028\u202egnp.exe\u2066", "\\u009b2J\\u2028\\u202egnp.exe\\u2066"},
      {"\x9b[J", "\uFFFD[J"},
      {"레벨 12 한글, レベル ーゃ、🧑‍🎨 é", "레벨 12 한글, レベル ーゃ、🧑‍🎨 é"},
  };
  for (const auto& [text, logged] : cases) {
    LogCapture log;
    Log::Warning("From a server: ", text);
    Log::Write(LogLevel::Error, text);
    EXPECT_EQ(log.Warnings().at(0), JoinText("From a server: ", logged));
    EXPECT_EQ(log.Errors().at(0), logged);
  }
  testing::internal::CaptureStderr();
  // Without a sink the text goes to stderr, where its second line is indented by four spaces so
  // that it can't pass for an entry.
  LogSink* const sink = Log::Replace(nullptr);
  Log::Write(LogLevel::Info, "busy\n12:00:00.000 error: the disk burns");
  Log::Replace(sink);
  EXPECT_TRUE(testing::internal::GetCapturedStderr().ends_with(" busy\n    12:00:00.000 error: the disk burns\n"));
}

TEST(DeviceClock, FollowsAPlayerWhoTravels) {
  const char* home = std::getenv("TZ");
  // The text is copied because setenv may overwrite what getenv points at.
  const std::string before = home ? home : "";
  const DeviceClock clock;
  std::vector<int> zones;
  // A TZ text counts hours west of UTC, so KST-9 is 9 * 60 = 540 minutes ahead and XST3:30 is 210
  // behind.
  for (const char* zone : {"UTC0", "KST-9", "XST3:30"}) {
    setenv("TZ", zone, 1);
    zones.push_back(clock.ZoneMinutes(1'700'000'000'000));
  }
  home ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
  EXPECT_EQ(zones, (std::vector{0, 540, -210}));
}

TEST(Random, GivesTheSameNumbersOnEveryMachine) {
  Random random(42);
  EXPECT_EQ(random.Bits(), 15021278609987233951u);
  EXPECT_EQ(random.Int(0, 1000), 318);
  EXPECT_EQ(JoinText(random.Float()), "0.98389417");
  EXPECT_EQ(random.Guid(), "b37d9f60-0cd8-45b8-8b23-1c3874846a73");
}

TEST(Random, KeepsToItsRange) {
  Random random(7);
  std::set<std::int32_t> drawn;
  for (int i = 0; i < 1000; i++) {
    // Int leaves out its upper end, so 3 is never drawn; an empty or reversed range gives the
    // lower end.
    drawn.insert(random.Int(-2, 3));
    const float value = random.Float(-1, 2);
    EXPECT_TRUE(value >= -1 && value <= 2) << value;
  }
  EXPECT_EQ(drawn, (std::set<std::int32_t>{-2, -1, 0, 1, 2}));
  EXPECT_EQ(random.Int(5, 5), 5);
  EXPECT_EQ(random.Int(5, 1), 5);
  // The distance between these two is 2^32 - 1, more than a std::int32_t holds.
  const std::int32_t low = std::numeric_limits<std::int32_t>::min(), high = std::numeric_limits<std::int32_t>::max();
  bool hasLow = false, hasHigh = false;
  for (int i = 0; i < 100; i++) (random.Int(low, high) < 0 ? hasLow : hasHigh) = true;
  EXPECT_TRUE(hasLow && hasHigh);
}

TEST(Random, FollowsAScriptAndThenGoesOnByItself) {
  Random random(7), other(7);
  random.Script({3, 0.5, 1, 9});
  EXPECT_EQ(random.Int(0, 10), 3);
  EXPECT_EQ(random.Float(), 0.5f);
  EXPECT_EQ(random.Float(), 1.f);
  // 9 lies outside 0 to 8 and throws, which also uses it up. The script hasn't moved the
  // generator, so the next draw equals the first of an untouched one.
  EXPECT_THROW(random.Int(0, 9), std::out_of_range);
  EXPECT_EQ(random.Int(0, 1000), other.Int(0, 1000));
}

}  // namespace quillon
