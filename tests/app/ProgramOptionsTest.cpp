/*
 * Checks that a command line becomes the options it names, and that a wrong one is refused with an
 * exception whose text is a single line. ReadOptions gets the arguments without a program name in
 * front, and the one argument that belongs to no option becomes the link.
 */
#include <gtest/gtest.h>

#include "program/ProgramOptions.h"

namespace quillon {
namespace {

TEST(ProgramOptions, TakesWhatTheHelpNames) {
  const char* arguments[] = {
      "--headless", "--frames",   "30",  "--size",  "1080x2400",          "--seed",
      "7",          "--platform", "ios", "--set",   "address=http://a=b", "--shot",
      "a.png",      "--level",    "12",  "--until", "playable",           "quillon://play?env=dev"};
  ProgramOptions options = ReadOptions(arguments);
  EXPECT_TRUE(options.Headless);
  EXPECT_EQ(options.Frames, 30);
  EXPECT_EQ(options.Size, Vec2(1080, 2400));
  EXPECT_EQ(options.Seed, 7u);
  EXPECT_EQ(options.Platform, Platform::Ios);
  // Only the first equals sign parts key and value, so the second one stays in the address.
  EXPECT_EQ(options.Settings.at(0), std::pair(std::string("address"), std::string("http://a=b")));
  EXPECT_EQ(options.Level, 12);
  EXPECT_TRUE(options.UntilPlayable);
  EXPECT_EQ(options.Link, "quillon://play?env=dev");
}

TEST(ProgramOptions, SaysInOneLineWhatIsWrong) {
  // The messages are compared word for word, so a change of wording has to be made here too. The
  // case 3x shows that a number must fill the whole value instead of being read as 3.
  struct {
    std::vector<const char*> Arguments;
    const char* Message;
  } cases[] = {
      {{"--frmes"}, "unknown option --frmes; --help lists them all"},
      {{"--frames"}, "--frames needs a value behind it"},
      {{"--frames", "0"}, "--frames takes a whole number from 1, not \"0\""},
      {{"--frames", "3x"}, "--frames takes a whole number from 1, not \"3x\""},
      {{"--size", "720"}, "--size takes a size like 720x1280, not \"720\""},
      {{"--size", "99999x1"}, "--size is at most 16384x16384"},
      {{"--platform", "toaster"}, "--platform is android, ios, editor or other, not \"toaster\""},
      {{"--until", "bored"}, "--until takes \"playable\", not \"bored\""},
      {{"--set", "key"}, "--set takes KEY=VALUE"},
      {{"--data", ""}, "--data needs the name of a folder"},
  };
  for (auto& c : cases) {
    try {
      ReadOptions(c.Arguments);
      // Reached only if nothing was thrown; without it an accepted mistake would pass unnoticed.
      ADD_FAILURE() << c.Message;
    } catch (const WrongOption& wrong) {
      EXPECT_STREQ(wrong.what(), c.Message);
    }
  }
}

}  // namespace
}  // namespace quillon
