/*
 * Walks through the shipped layouts, texts, skeletons and particles, and through the source code
 * that names them, to find references that lead nowhere. Each test loads assets through the
 * fixture's run, whose log is captured. A test can therefore fail in two ways: by its own
 * expectations, or in TearDown because reading an asset logged something. That is why some tests
 * do little more than find each asset once.
 */
#include <gtest/gtest.h>

#include <regex>

#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/draw/animation/ParticleEmitter.h"
#include "engine/draw/animation/SkeletonData.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Layouts.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "engine/system/StringTables.h"
#include "engine/ui/Text.h"
#include "engine/ui/Typefaces.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/widgets/HsvButtonEffectController.h"
#include "program/GameComponents.h"
#include "support/ShippedAssets.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

/// The game's own assets. Whatever is wrong with one is logged when it is read, with its file and place.
class AssetsTest : public testing::Test {
 protected:
  // The game's component types are registered before a test reads a layout, since layouts name
  // them.
  AssetsTest() : run_(WithShippedAssets()) { RegisterGameComponents(); }
  void TearDown() override {
    // Comparing with an empty list, rather than counting, prints the logged lines when a test
    // fails.
    EXPECT_EQ(log_.Errors(), Lines());
    EXPECT_EQ(log_.Warnings(), Lines());
  }

  // Declared before the run, so it is made first and destroyed last, and hears what the run logs
  // from beginning to end.
  LogCapture log_;
  quillon::Run run_;
};

TEST_F(AssetsTest, EveryButtonShowsThatItIsPressed) {
  // Whole screens that take a tap, and the secret ways to the developers' tools.
  const Lines noButtons = {"Dim", "Background", "Backdrop", "Card", "Touch", "Anywhere", "Title", "FpsView"};
  for (const std::string& name : Layouts::Names()) {
    std::vector<MorvelButton*> buttons;
    Layouts::Find(name)->GetAllInChildren(buttons);
    for (const MorvelButton* button : buttons) {
      // The exemption goes by the name of the button's object in whatever layout it stands, so a
      // new button called "Card" would go unchecked.
      if (std::ranges::count(noButtons, button->Owner().Name())) continue;
      // Either sign is enough: a tint of the button itself, or the effect component on the same
      // object.
      const bool shows = button->ColorTint || button->Owner().Get<HsvButtonEffectControllerWithDrag>();
      EXPECT_TRUE(shows) << button->Owner().Path() << " in " << name;
    }
  }
}

TEST_F(AssetsTest, EveryLayoutIsSoundAndItsTextsAreKnown) {
  StringTables::Table english = run_.StringTables().Get(StringTables::Main, "en");
  std::string layout;
  // The translator holds `layout` by reference, so a missing key is reported with the layout that
  // the loop below has reached. It returns the key itself, which gives the text something to lay
  // out even after a failure.
  Text::SetTranslator([&](std::string_view key) {
    EXPECT_TRUE(english->Text(key)) << key << " in " << layout;
    return std::string(key);
  });
  // Without this an empty list of layouts would pass, as the loop would check nothing.
  ASSERT_FALSE(Layouts::Names().empty());
  for (const std::string& name : Layouts::Names()) {
    layout = name;
    Object* root = Layouts::Find(name);
    ASSERT_TRUE(root) << name;
    std::vector<Text*> texts;
    root->GetAllInChildren(texts);
    for (Text* text : texts) text->Letters();  // asks for the text, its style and its font
  }
}

TEST_F(AssetsTest, NoClassForgetsTheFieldsOfItsBase) { EXPECT_EQ(ComponentType::ForgottenBases(), Lines()); }

TEST_F(AssetsTest, EveryPopupThatIsOpenedHasItsLayout) {
  // The class name needs two characters or more, which passes over a template parameter such as T.
  // The second group matches only when the layout is written out as a string.
  // Show<SomePopup>("some") gives SomePopup and "some"; Show<SomePopup>({ gives the class alone.
  const std::regex opener(R"re(\b(?:Show|ShowLayout|Template)<(\w\w+)>\(\s*(?:"(\w+)"|[{)]|opening))re");
  int found = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(Folders::Assets().parent_path() / "src")) {
    const std::string code = file.is_regular_file() ? ReadWholeFile(file.path()).value_or("") : "";
    // Files that don't mention PopupManager are passed over, whatever else in them looks like an
    // opener.
    if (code.find("PopupManager") == code.npos) continue;
    for (std::sregex_iterator match(code.begin(), code.end(), opener), end; match != end; ++match) {
      // Where no layout is written out, the class name serves as the layout's name.
      const std::string name = (*match)[1], layout = (*match)[(*match)[2].matched ? 2 : 1];
      ++found;
      const BasePopup* popup = Layouts::Find<BasePopup>(layout);
      ASSERT_TRUE(popup) << "no popup in a layout " << layout << ", which " << file.path() << " opens";
      // The exact type is compared only if the layout is called like the class. Under another name
      // it is enough that the layout holds a popup.
      if (name == layout) EXPECT_EQ(popup->Type().Name, name);
    }
  }
  // If the pattern stopped matching the code's style, the loops would check nothing; this makes
  // that a failure.
  EXPECT_GT(found, 0);
}

/// A popup whose layout names no feature passes as the daily gift's, and never opens by itself.
TEST_F(AssetsTest, EveryPopupOfAFeatureNamesIt) {
  for (const std::string& name : Layouts::Names()) {
    const auto* popup = Layouts::Find<BaseFeaturePopup>(name);
    if (!popup || name == "ChestAnimPopup") continue;  // which is told whose chest it opens
    EXPECT_NE(popup->FeatureID, FeatureID::DailyGift) << name << ".json names no FeatureID";
  }
}

TEST_F(AssetsTest, SkeletonsAndEffectsAreSound) {
  // Finding an asset by its file's name reads it, so a fault inside it also reaches the log that
  // TearDown checks.
  for (const auto& [name, file] : JsonFilesIn(Folders::Assets() / "skeletons")) {
    EXPECT_TRUE(Assets::Find<SkeletonData>(name)) << name;
  }
  for (const auto& [name, file] : JsonFilesIn(Folders::Assets() / "particles")) {
    EXPECT_TRUE(Assets::Find<ParticleEmitter>(name)) << name;
  }
}

TEST_F(AssetsTest, EveryLanguageHasTheSameTexts) {
  for (const auto& language : std::filesystem::directory_iterator(Folders::Assets() / "texts")) {
    // The English files set the list of tables. English is also compared with itself, which
    // catches an English text that is empty.
    for (const auto& file : std::filesystem::directory_iterator(Folders::Assets() / "texts/en")) {
      const std::string locale = language.path().filename(), name = file.path().stem();
      const StringTables::Table english = run_.StringTables().Get(name, "en"),
                                table = run_.StringTables().Get(name, locale);
      for (const auto& [key, text] : english->Entries) {
        // A missing text and an empty one both become "", so one check covers both.
        const std::string translation = table->Text(key, "{0}").value_or("");
        EXPECT_NE(translation, "") << key << " in " << locale << "/" << name;
        for (const char* mark : {"{0}", "[0]", "<link="}) {
          // Compares whether a mark occurs, not where or how often. If English has {0} and the
          // translation doesn't, the sides are false and true, and the test fails; a mark that
          // only the translation has fails likewise.
          EXPECT_EQ(translation.find(mark) == text.npos, text.find(mark) == text.npos)
              << mark << " of " << key << " in " << locale << "/" << name;
        }
      }
      // The loop has shown that the English keys are there, so a larger table must hold extra
      // ones: 10 in English against 11 here means one too many.
      EXPECT_EQ(table->Entries.size(), english->Entries.size())
          << locale << "/" << name << " has texts that nobody asks for";
    }
  }
}

/// Code and designers' data name texts by keys like "key_play". A key that ends in "_" is the beginning of others.
TEST_F(AssetsTest, EveryTextThatIsAskedForExists) {
  const StringTables::Table texts = run_.StringTables().Get(StringTables::Main, "en");
  const StringTables::Table ofSeasons = run_.StringTables().Get("SeasonPassGenericStrings", "en");
  const StringTables::Table ofTileSets = run_.StringTables().Get("CosmeticSettingsStrings", "en");
  const StringTables::Table ofFireworks = run_.StringTables().Get("FireworkRainStrings", "en");
  // The quotes are part of the pattern, so a literal counts only if it is a key from end to end,
  // in small letters, digits and underscores.
  const std::regex key("\"(key_[a-z0-9_]+)\"");
  for (const std::filesystem::path& folder :
       {Folders::Assets().parent_path() / "src", Folders::Assets() / "tuning", Folders::Assets() / "remote"}) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (!file.is_regular_file()) continue;
      const std::string content = ReadWholeFile(file.path()).value_or("");
      for (std::sregex_iterator match(content.begin(), content.end(), key), end; match != end; ++match) {
        const std::string name = (*match)[1];
        auto beginsSo = [&](const auto& entry) { return entry.first.starts_with(name); };
        // A beginning such as "key_day_" passes if some entry of the main table starts with it. A
        // whole key may be in one of the four tables.
        EXPECT_TRUE(name.ends_with('_') ? std::ranges::any_of(texts->Entries, beginsSo)
                                        : texts->Text(name) || ofSeasons->Text(name) || ofTileSets->Text(name) ||
                                              ofFireworks->Text(name))
            << name << " in " << file.path();
      }
    }
  }
}

}  // namespace
}  // namespace quillon
