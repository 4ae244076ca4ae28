/*
 * Remembers where the lists are and reads both at the first call of `Fonts`, which `Style` makes
 * as well. The edition tells texts that what they took from here is out of date.
 */
#include "engine/ui/Typefaces.h"

#include "engine/core/Log.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"

namespace quillon {
namespace {

std::filesystem::path fontsFile, stylesFile;
std::unique_ptr<Fonts> fonts;
TextStyles styles;

template <class T>
T ReadList(const std::filesystem::path& file) {
  T list;
  if (file.empty()) return list;
  if (std::optional<std::string> text = ReadWholeFile(file)) {
    ReadJson(*text, list, {.Rules = JsonRules::Designed, .Source = file.filename().native()});
  } else {
    Log::Error("There is no ", file.filename().string());
  }
  return list;
}

}  // namespace

int Typefaces::edition_ = 0;

void Typefaces::Open(std::filesystem::path fontList, std::filesystem::path styleList) {
  Close();
  fontsFile = std::move(fontList);
  stylesFile = std::move(styleList);
}

void Typefaces::Close() {
  // Texts keep pointers to styles, and the new edition makes them ask again.
  Renew();
  fonts.reset();
  styles.clear();
  fontsFile.clear();
  stylesFile.clear();
}

quillon::Fonts& Typefaces::Fonts() {
  if (!fonts) {
    fonts = std::make_unique<quillon::Fonts>(ReadList<FontList>(fontsFile));
    styles = ReadList<TextStyles>(stylesFile);
  }
  return *fonts;
}

const TextStyle& Typefaces::Style(std::string_view name) {
  // Only this fills `styles`, so it has to come before the search.
  Fonts();
  if (auto found = styles.find(name); found != styles.end()) return found->second;
  if (!stylesFile.empty()) Log::Warning("There is no text style \"", name, "\"");
  // Stores a default style under the unknown name, so the next search finds it and the warning
  // isn't repeated.
  return styles[std::string(name)];
}

void Typefaces::BeginFrame() {
  if (fonts) fonts->Pictures().BeginFrame();
}

}  // namespace quillon
