#pragma once
#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/Component.h"

namespace quillon {

class Font;
class Text;

/// Makes the game's fonts able to write the player's language. They know Latin letters themselves; behind them stands
/// Roboto, which knows most others. Korean and Japanese have a font of their own, which comes when it is first needed
/// and stands in front of the other helpers.
class FontManager : public Component {
 public:
  /// Told whether anything has changed.
  using Callback = std::function<void(bool)>;

  std::vector<std::string> MainFonts;  ///< those that the game's texts are written in
  std::string Roboto;
  using Members = Fields<Field<&FontManager::MainFonts>, Field<&FontManager::Roboto>>;

  /// For a language like "ko"; calls back when its letters are there, or could not be had.
  void LoadLanguageFont(Callback callback, const std::string& locale);
  /// Gives a text's own font the letters of the language, once they are there.
  Task<> LoadFontForDummyTextObject(Ref<Text> text);

 private:
  /// The font of one language.
  struct LanguageFont {
    std::string_view Locale;
    std::string ContentKey;
    std::string_view Family;
    Font* Loaded = nullptr;  ///< kept for the rest of the run
    int Loads = 0;           ///< that are still running
  };

  LanguageFont* Find(std::string_view locale);
  Task<> Load(LanguageFont* language, Callback callback);
  void HandleLoadedFont(Font* font, const Callback& callback, std::string_view locale);
  void LoadRoboto();
  void UnloadUnusedFonts(std::string_view locale);

  std::string currentLanguage_;
  int changes_ = 0;  ///< of the language
  std::array<LanguageFont, 2> languageFonts_{{{"ko", "Jua", "Jua"}, {"ja", "Mochiy", "Mochiy Pop One"}}};
};

}  // namespace quillon
