/*
 * Keeps the list of helper fonts behind each main font in step with the chosen language. A request
 * puts Roboto at the back, counts the change of language and, if that language has a font of its
 * own that isn't there yet, waits for it to load. Then the font goes to the front, the caller is
 * told, and helpers of other languages are taken out. `changes_` lets a load that ends late notice
 * that it is no longer wanted.
 */
#include "app/FontManager.h"

#include <algorithm>

#include "engine/Run.h"
#include "engine/draw/text/Font.h"
#include "engine/system/web/ContentPacks.h"
#include "engine/ui/Text.h"
#include "engine/ui/Typefaces.h"
#include "framework/core/LogManager.h"

namespace quillon {

enum class Side { Front, Back };

/// Fonts that help already stay where they are.
static void AddHelper(Font& font, Font& helper, Side side) {
  std::vector<Font*> helpers = font.Fallbacks();
  if (std::ranges::find(helpers, &helper) != helpers.end()) return;
  // With {Roboto} there, adding Jua in front gives {Jua, Roboto}.
  helpers.insert(side == Side::Front ? helpers.begin() : helpers.end(), &helper);
  font.SetFallbacks(std::move(helpers));
  Typefaces::Renew();
}

FontManager::LanguageFont* FontManager::Find(std::string_view locale) {
  auto found = std::ranges::find(languageFonts_, locale, &LanguageFont::Locale);
  return found == languageFonts_.end() ? nullptr : found;
}

// Answers false at once for an empty locale or the one already chosen, even while the font of that
// one is still loading.
void FontManager::LoadLanguageFont(Callback callback, const std::string& locale) {
  LoadRoboto();
  if (locale.empty() || locale == currentLanguage_) return callback(false);
  currentLanguage_ = locale;
  ++changes_;
  LanguageFont* language = Find(locale);
  // A language without an entry, such as "en", goes on with null: nothing is put in front, but
  // borrowed letters and helpers of the former language still have to go.
  if (language && !language->Loaded) {
    Load(language, std::move(callback));
  } else {
    HandleLoadedFont(language ? language->Loaded : nullptr, callback, locale);
  }
}

Task<> FontManager::Load(LanguageFont* language, Callback callback) {
  const int change = changes_;
  // A count, not a flag: choosing ko, ja and ko again can have two loads of the Korean font
  // running. LoadFontForDummyTextObject stops waiting when it is zero, so a failed load doesn't
  // hold it up forever.
  ++language->Loads;
  ContentPacks& packs = Run::Current().ContentPacks();
  packs.Initialize();  // texts are the first thing that the game needs
  const Content<FontAsset> content = packs.Load<FontAsset>(language->ContentKey);
  co_await Until([content] { return content.IsDone(); });
  --language->Loads;
  // Kept even if the language has changed meanwhile, so that choosing this one again needs no
  // load. After a failure it stays null.
  if (const auto asset = content.Result()) language->Loaded = &Typefaces::Fonts().Add(language->ContentKey, *asset);
  // If ko was change 1 and ja is change 2, the Korean font arrives with 1 against 2 and leaves the
  // main fonts alone.
  if (change == changes_) {
    HandleLoadedFont(language->Loaded, callback, language->Locale);
  } else {
    callback(true);  // the player has chosen another language since
  }
}

/// Among Japanese words, Latin digits look thin and dots lie on the line; names mix them with letters. Among Korean
/// ones, the corners of Latin brackets look square.
static std::u32string BorrowedFor(std::string_view locale) {
  if (locale == "ja") return U"0123456789…ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz._-";
  return locale == "ko" ? U"()" : U"";
}

void FontManager::HandleLoadedFont(Font* font, const Callback& callback, std::string_view locale) {
  for (const std::string& name : MainFonts) {
    Font& main = Typefaces::Fonts().Find(name);
    if (font) AddHelper(main, *font, Side::Front);
    main.SetBorrowed(BorrowedFor(locale));
  }
  // AddHelper renews only when it has added something; the borrowed letters can change without
  // that.
  Typefaces::Renew();
  callback(true);
  UnloadUnusedFonts(locale);
}

void FontManager::LoadRoboto() {
  Fonts& fonts = Typefaces::Fonts();
  for (const std::string& name : MainFonts) AddHelper(fonts.Find(name), fonts.Find(Roboto), Side::Back);
}

void FontManager::UnloadUnusedFonts(std::string_view locale) {
  const LanguageFont* language = Find(locale);
  for (const std::string& name : MainFonts) {
    Font& font = Typefaces::Fonts().Find(name);
    std::vector<Font*> helpers = font.Fallbacks();
    // Going from ko to ja, {Mochiy Pop One, Jua, Roboto} loses only Jua. The font itself stays in
    // `Loaded`.
    std::erase_if(helpers, [&](const Font* helper) {
      if (helper->Family() == "Roboto" || (language && helper->Family() == language->Family)) return false;
      LogManager::Log("Localizer removed font ", helper->Family());
      return true;
    });
    // `helpers` is a copy, so an equal size means that nothing was removed and the font can be
    // left as it is.
    if (helpers.size() == font.Fallbacks().size()) continue;
    font.SetFallbacks(std::move(helpers));
    Typefaces::Renew();
  }
}

Task<> FontManager::LoadFontForDummyTextObject(Ref<Text> text) {
  // The text is read only before the wait, so it doesn't matter if it goes away during it.
  Font& font = Typefaces::Fonts().Find(Typefaces::Style(text->Style).Font);
  if (const LanguageFont* language = Find(currentLanguage_)) {
    co_await Until([language] { return language->Loaded || language->Loads == 0; });
    if (language->Loaded) AddHelper(font, *language->Loaded, Side::Front);
  }
  LogManager::Log("LoadFallbackFont completed");
}

}  // namespace quillon
