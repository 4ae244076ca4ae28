/*
 * Checks how a localizer loads its string tables and fonts, and how a change of language brings
 * texts, fallback fonts and one change event together. The fixture writes fonts, a pack catalogue
 * and a table per locale into a temporary folder, opens the typefaces and then adds a localizer
 * that is not yet initialized. The tests select a locale through the string tables, let frames
 * pass and read the static lookups. The last test stands apart: it starts a player's game in
 * Japanese and asks which font file serves each letter.
 */
#include "app/Localizer.h"
#include "engine/core/Log.h"
#include "engine/draw/text/Font.h"
#include "engine/system/StringTables.h"
#include "engine/ui/Text.h"
#include "engine/ui/Typefaces.h"
#include "events/LocalizationEvents.h"
#include "playtest/Player.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

/// Texts in four languages, and a main font with a helper that nobody needs.
class LocalizerTest : public GameTest {
 protected:
  // Heading starts with Odd as its fallback, and no test expects Odd afterwards, so the localizer
  // has to replace that list rather than add to it. Jua and Mochiy are named in the pack catalogue
  // only, not in fonts.json.
  LocalizerTest() {
    WriteWholeFile(Folder / "fonts.json", R"({"Fonts": {
      "Heading": {"Family": "Dosis", "Fallbacks": ["Odd"]}, "Odd": {"Family": "Odd"}, "Roboto": {"Family": "Roboto"}}})");
    WriteWholeFile(Folder / "textstyles.json", R"({"body": {"Font": "Heading"}})");
    Typefaces::Open(Folder / "fonts.json", Folder / "textstyles.json");
    WriteWholeFile(Folder / "packs/catalog.json", R"({
      "Jua": {"Pack": "fonts", "File": "Jua.json", "IsShipped": true},
      "Mochiy": {"Pack": "fonts", "File": "Mochiy.json", "IsShipped": true}})");
    WriteWholeFile(Folder / "packs/fonts/Jua.json", R"({"Family": "Jua"})");
    WriteWholeFile(Folder / "packs/fonts/Mochiy.json", R"({"Family": "Mochiy Pop One"})");
    // Each text carries its locale, so a lookup reveals which table answered: for ko the pattern
    // is "ko level {0}", and the argument 12 gives "ko level 12".
    for (const char* locale : {"en", "ko", "ja"}) {
      WriteWholeFile(Folder / "texts" / locale / "Main.json",
                     JoinText(R"({"key_level": ")", locale, R"( level {0}"})"));
    }
    Texts = &Object::Make("Localizer").Add<Localizer>();
    Texts->FontManager = Texts->Owner().Add<FontManager>();
    Texts->FontManager->MainFonts = {"Heading"};
    Texts->FontManager->Roboto = "Roboto";
  }

  // Joins the families in the order of the fallbacks, so one comparison covers both which fonts
  // help and which of them is asked first.
  std::string Helpers() {
    std::string families;
    for (const Font* helper : Typefaces::Fonts().Find("Heading").Fallbacks()) families += helper->Family() + ", ";
    return families;
  }
  void Select(const char* locale) { Game.StringTables().Select(locale); }

  LogCapture Log;
  Localizer* Texts;
  Heard<LocalizationEvents::LocaleLanguageChanged> Changes;
};

TEST_F(LocalizerTest, AnswersFromTheFirstLoadOnAndStaysQuietAboutWhatIsMissing) {
  EXPECT_EQ(Localizer::GetLocalizedString("key_level"), "");
  bool wasTold = false;
  // The callback comes at a moment when texts can be looked up already but Initialized is still
  // false; the flag is set by the time the frame is over.
  Texts->Initialize([&](bool isThere) {
    wasTold = isThere;
    EXPECT_FALSE(*Localizer::Initialized);
    EXPECT_EQ(Localizer::GetLocalizedString("key_level", "12"), "en level 12");
  });
  Frame();
  EXPECT_TRUE(wasTold && *Localizer::Initialized);
  EXPECT_EQ(Localizer::GetLocalizedString("key_nothing"), "");
  EXPECT_EQ(Localizer::GetLocalizedStringFromTable("Main", "key_level", "3"), "en level 3");
  EXPECT_EQ(Localizer::GetLocalizedStringSkipTester("Main", "key_nothing"), "");
  EXPECT_EQ(Helpers(), "Roboto, ");
}

TEST_F(LocalizerTest, ChangesTheLanguageTogetherWithItsLetters) {
  Texts->Initialize();
  // The second ja follows en, so a font that was loaded before has to come back to the front, and
  // the list must not grow with each change.
  for (const auto& [locale, helpers] : {std::pair("ja", "Mochiy Pop One, Roboto, "),
                                        {"ko", "Jua, Roboto, "},
                                        {"en", "Roboto, "},
                                        {"ja", "Mochiy Pop One, Roboto, "}}) {
    // Emptied before each choice, so the one event counted below belongs to this locale.
    Changes.Events.clear();
    Select(locale);
    Play(0.1);
    EXPECT_EQ(Localizer::GetLocalizedString("key_level", "1"), JoinText(locale, " level 1"));
    EXPECT_EQ(Helpers(), helpers) << locale;
    EXPECT_EQ(Changes.Events.size(), 1u) << locale;
    EXPECT_EQ(Texts->GetCurrentLocale(), "en") << "the one at the start";
  }
}

TEST_F(LocalizerTest, KeepsTheLanguageThatWasChosenLast) {
  Texts->Initialize();
  Select("ko");  // has to wait for its letters
  // No frame has passed since ko was chosen. When its font arrives later, it must not override en,
  // and only one change may be announced.
  Select("en");
  Play(0.1);
  EXPECT_EQ(Localizer::GetLocalizedString("key_level", "1"), "en level 1");
  EXPECT_EQ(Helpers(), "Roboto, ");
  EXPECT_EQ(Changes.Events.size(), 1u);
}

TEST_F(LocalizerTest, WaitsNoLongerThanAMissingFontIsLoaded) {
  // The catalogue still lists Jua, but its file is gone. The task must end all the same, and the
  // Korean texts must be there without their font.
  std::filesystem::remove(Folder / "packs/fonts/Jua.json");
  Select("ko");
  Texts->Initialize();
  Task<> font = Texts->LoadFontForDummyTextObject(Object::Make("Text").Add<Text>());
  EXPECT_TRUE(font.IsRunning());
  Play(0.1);
  EXPECT_TRUE(font.IsDone());
  EXPECT_EQ(Localizer::GetLocalizedString("key_level", "1"), "ko level 1");
}

TEST(Letters, ANameWithDigitsIsSetInOneFontAmongJapaneseWordsToo) {
  Player player({.Level = 12, .Language = "ja"});
  player.Idle();
  for (const char* name : {"Heading", "Body"}) {
    Font& font = Typefaces::Fonts().Find(name);
    // Every character has to come from the file that serves the digit 4, or one name would be
    // drawn in two typefaces.
    for (const char32_t letter : std::u32string_view(U"Player_46.35-z")) {
      EXPECT_EQ(font.Find(letter).File, font.Find(U'4').File) << name << " " << char(letter);
    }
  }
}

}  // namespace
}  // namespace quillon
