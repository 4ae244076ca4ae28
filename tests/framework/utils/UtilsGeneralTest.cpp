/*
 * Checks version comparison, name splitting, Base64 and MD5 as plain functions, then the helpers
 * that need a running game. Those run on UtilsTest, where Game.Step moves time on by hand: delayed
 * calls and the Android restart come due only as the test steps. Bell is the component whose
 * methods are called later, and its counter tells how often that happened.
 */
#include "engine/scene/Object.h"
#include "framework/encoding/UtilsEncoding.h"
#include "framework/utils/UtilsGeneral.h"
#include "framework/utils/UtilsInput.h"
#include "framework/utils/UtilsTest.h"

namespace quillon {

TEST(UtilsGeneral, ComparesVersionsPartByPart) {
  // Parts compare as numbers, so 10 beats 9, and a missing part ranks below a zero one, so 1.2
  // comes before 1.2.0. A blank first version gives -1 without the second being parsed, which is
  // why "no version" doesn't throw.
  const std::tuple<const char*, const char*, int> cases[] = {
      {"1.10.0", "1.9.9", 1}, {"1.3.7", "1.3.7", 0},   {"1.2", "1.2.0", -1}, {"1.2.0.1", "1.2.0", 1},
      {"0.9", "1.0", -1},     {" ", "no version", -1}, {"", "1.0", -1},
  };
  for (const auto& [a, b, order] : cases) {
    EXPECT_EQ(UtilsGeneral::CompareAppVersions(a, b), order) << a << " and " << b;
  }
  EXPECT_EQ(UtilsGeneral::CompareVersions("1.0", ""), 1);
  EXPECT_EQ(UtilsGeneral::CompareVersions("", ""), -1);
  // A version needs two to four parts, each made of digits alone and small enough for its number;
  // even -0 is refused for its sign.
  for (const char* text : {"1", "1.", "1.2.3.4.5", "1.2.3.4.", "1.-2", "1.-0", "1.x", "1..2", ".1", "1.99999999999"}) {
    EXPECT_THROW(UtilsGeneral::CompareAppVersions(text, "1.0"), FormatError) << text;
    EXPECT_THROW(UtilsGeneral::CompareAppVersions("1.0", text), FormatError) << text;
  }
}

TEST(UtilsGeneral, SplitsNamesAtCapitals) {
  using Words = std::vector<std::string>;
  EXPECT_EQ(UtilsGeneral::SplitCamelCase("SendMail"), (Words{"Send", "Mail"}));
  // Each capital starts a word of its own, so a run of capitals falls apart into single letters.
  EXPECT_EQ(UtilsGeneral::SplitCamelCase("aBC"), (Words{"a", "B", "C"}));
  EXPECT_EQ(UtilsGeneral::SplitCamelCase("X"), Words{"X"});
}

TEST(UtilsEncoding, WritesAndReadsBase64) {
  // The last row is there for + and /, the two signs in which the standard alphabet differs from
  // the URL one; the decoder refuses - and _ below.
  const std::pair<std::string, std::string> cases[] = {
      {"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}, {"é", "w6k="}, {"~~~???", "fn5+Pz8/"},
  };
  for (const auto& [plain, encoded] : cases) {
    EXPECT_EQ(UtilsEncoding::Base64Encode(plain), encoded);
    EXPECT_EQ(UtilsEncoding::Base64Decode(encoded), plain);
  }
  // Line breaks are skipped wherever they stand, but padding must be complete and come only at the
  // end.
  EXPECT_EQ(UtilsEncoding::Base64Decode("YW\r\nJj\n"), "abc");
  for (const char* text : {"YQ=", "YQ", "Y", "====", "Y===", "YQ==YQ==", "Y=Q=", "YQ-_", "{\"a\":1}"}) {
    EXPECT_THROW(UtilsEncoding::Base64Decode(text), FormatError) << text;
  }
}

TEST(UtilsEncoding, DigestsOnlyPlainLetters) {
  EXPECT_EQ(UtilsEncoding::CreateMD5(""), "D41D8CD98F00B204E9800998ECF8427E");
  EXPECT_EQ(UtilsEncoding::CreateMD5("abc"), "900150983CD24FB0D6963F7D28E17F72");
  // A letter outside ASCII is digested as a single question mark, so texts that differ only in
  // such letters share a digest.
  EXPECT_EQ(UtilsEncoding::CreateMD5("caf\u00e9"), UtilsEncoding::CreateMD5("caf?"));
}

namespace {

class Bell : public Component {
 public:
  int Rings = 0;
  void Ring() { Rings++; }
  void Break() { throw std::runtime_error("the bell is broken"); }
};

}  // namespace

TEST_F(UtilsTest, CallsComponentsLater) {
  Bell& bell = Object::Make("bell").Add<Bell>();
  // Steps in quarters of a second, which a double holds exactly, and sets the counter back to 0,
  // so each call reports only its own rings.
  auto ringsAfter = [&](double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.25) Game.Step(0.25);
    return std::exchange(bell.Rings, 0);
  };
  EXPECT_EQ(UtilsGeneral::GetMethodName<&Bell::Ring>(), "Ring");

  UtilsGeneral::Invoke<&Bell::Ring>(bell, 1);
  EXPECT_EQ(ringsAfter(0.75), 0);
  EXPECT_TRUE(UtilsGeneral::IsInvoking<&Bell::Ring>(bell));
  EXPECT_EQ(ringsAfter(3), 1);
  EXPECT_FALSE(UtilsGeneral::IsInvoking<&Bell::Ring>(bell));

  UtilsGeneral::InvokeRepeating<&Bell::Ring>(bell, 0.25f, 0.5f);
  UtilsGeneral::CancelInvoke<&Bell::Break>(bell);
  // Rings at 0.25, 0.75, 1.25 and 1.75 s make four. Cancelling Break before didn't touch the
  // waiting Ring.
  EXPECT_EQ(ringsAfter(2), 4);
  UtilsGeneral::CancelInvoke<&Bell::Ring>(bell);
  EXPECT_FALSE(UtilsGeneral::IsInvoking<&Bell::Ring>(bell));
  EXPECT_EQ(ringsAfter(2), 0);

  const LogCapture log;
  UtilsGeneral::Invoke<&Bell::Break>(bell, 0.25f);
  UtilsGeneral::Invoke<&Bell::Ring>(bell, 1);
  ringsAfter(0.25);
  EXPECT_EQ(log.Errors().size(), 1u);
  // Destroying the owner must drop the Ring that is still waiting. The Keeper holds on to the
  // Bell, because ringsAfter reads its counter once more after that.
  const Keeper<Bell> memory(&bell);
  bell.Owner().Destroy();
  EXPECT_EQ(ringsAfter(2), 0);
}

TEST_F(UtilsTest, OnlyWhatIsOnReactsToThePlayer) {
  Object::Make("shell").Add<MorvelBase>();
  Object& parent = Object::Make("popup");
  const Bell& bell = Object::Make("bell", &parent).Add<Bell>();
  EXPECT_FALSE(UtilsInput::IsInputActive(bell)) << "the game has only begun";
  EventBus<CoreEvents::InputStateChange>::Raise({});
  EXPECT_TRUE(UtilsInput::IsInputActive(bell));
  parent.SetActive(false);
  EXPECT_FALSE(UtilsInput::IsInputActive(bell));
}

TEST_F(UtilsTest, OnlyAndroidStartsTheGameAnew) {
  // Android comes last, so a restart it has asked for can't upset the checks of the other
  // platforms.
  for (const auto& [platform, name] : {std::pair(Platform::Editor, "editor"),
                                       {Platform::Other, "other"},
                                       {Platform::Ios, "ios"},
                                       {Platform::Android, "android"}}) {
    Game.Platform().Platform = platform;
    EXPECT_EQ(UtilsGeneral::GetPlatformName(), name);
    UtilsGeneral::RestartAndroid();
    // The restart is due about a second after the call: not yet at 0.9 s, but by 1.1 s.
    Game.Step(0.9);
    EXPECT_FALSE(Game.WantsToRestart()) << name;
    Game.Step(0.2);
    EXPECT_EQ(Game.WantsToRestart(), platform == Platform::Android) << name;
  }
}

}  // namespace quillon
