#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/draw/text/FontFile.h"
#include "engine/draw/text/GlyphCache.h"

namespace quillon {

class Fonts;

/// A letter of a font file.
struct Glyph {
  FontFile* File = nullptr;
  std::uint32_t Index = 0;

  const GlyphMetrics& Metrics() const { return File->Metrics(Index); }
};

/// A typeface as the game's texts know it: a family name, its own font files, and other fonts that help out, in order,
/// where it lacks a character. The helpers may change while the game runs; texts laid out before keep their letters.
class Font {
 public:
  Font(Fonts& fonts, std::string family, std::vector<FontFile*> files);

  const std::string& Family() const { return family_; }
  const std::vector<Font*>& Fallbacks() const { return fallbacks_; }
  void SetFallbacks(std::vector<Font*> fallbacks);
  /// Takes these characters from the first helper that has them, though it has them itself.
  void SetBorrowed(std::u32string characters);
  bool IsHeavy() const { return isHeavy_; }

  /// The character's letter, or a plain box when no font has one.
  Glyph Find(char32_t character);
  /// The same, but a coloured picture where there is one.
  Glyph FindEmoji(char32_t character);
  /// The file that gives the height of lines.
  FontFile& Main() const { return *files_.front(); }
  GlyphCache& Pictures() const;

 private:
  friend class Fonts;

  Fonts& fonts_;
  std::string family_;
  std::vector<FontFile*> files_;  ///< never empty: the first gives the height of lines
  std::vector<Font*> fallbacks_;
  std::u32string borrowed_;
  bool isHeavy_ = false;
  std::unordered_map<char32_t, Glyph> found_;
};

/// What the list of fonts says of one of them.
struct FontAsset {
  std::string Family;
  std::vector<std::string> Files;      ///< below the machine's font folders, or anywhere in them by the last part
  std::vector<std::string> Fallbacks;  ///< names of other fonts
  bool IsHeavy = false;                ///< Korean letters, which no font has as heavy, are thickened to go with it

  using Members = Fields<Field<&FontAsset::Family>, Field<&FontAsset::Files>, Field<&FontAsset::Fallbacks>,
                         Field<&FontAsset::IsHeavy>>;
};

/// The whole list, `assets/fonts.json`: fonts by name, and the files that every font falls back on at last (symbols,
/// emoji).
struct FontList {
  std::map<std::string, FontAsset> Fonts;
  std::vector<std::string> Symbols;

  using Members = Fields<Field<&FontList::Fonts>, Field<&FontList::Symbols>>;
};

/// All fonts of the game. Font files are looked for by name in the machine's font folders; for each one that is missing
/// there is one message, and the next in order takes its place. For the main thread only, like all that draws text.
class Fonts {
 public:
  explicit Fonts(const FontList& list, std::vector<std::filesystem::path> folders = MachineFolders());
  ~Fonts();
  Fonts(const Fonts&) = delete;

  static std::vector<std::filesystem::path> MachineFolders();

  /// The font of this name; for an unknown name the first of all, after one message.
  Font& Find(std::string_view name);
  /// A font that came after the list, with other content. One that is there already stays as it is.
  Font& Add(const std::string& name, const FontAsset& asset);
  GlyphCache& Pictures() { return pictures_; }

 private:
  friend class Font;
  std::vector<FontFile*> FindFiles(const std::vector<std::string>& names);
  std::string PathOf(const std::string& name);
  void SearchFolders();

  std::vector<std::filesystem::path> folders_;
  bool searched_ = false;
  std::shared_ptr<FT_LibraryRec_> library_;
  std::map<std::string, std::unique_ptr<FontFile>> files_;
  std::unordered_map<std::string, std::string> machineFonts_;  ///< by file name, once a search was needed
  FontFile boxes_;
  std::vector<FontFile*> symbols_;
  std::set<std::string> unknown_;
  std::map<std::string, std::unique_ptr<Font>, std::less<>> fonts_;
  GlyphCache pictures_;
};

}  // namespace quillon
