/*
 * Finds font files on the machine for a list of fonts and chooses a glyph for a character. Fonts
 * owns the Font and FontFile objects, which point to each other with plain pointers, so none may
 * be used after it is gone. Its constructor finds files first, then makes the fonts, then links
 * their helpers, because a link needs a finished font. Looking up a character goes through a
 * font's own files, its helpers' files and the symbol files, and the answer is kept.
 */
#include "engine/draw/text/Font.h"

#include <freetype/freetype.h>

#include <cstdlib>
#include <utility>

#include "engine/core/Log.h"

namespace quillon {

namespace fs = std::filesystem;

Font::Font(Fonts& fonts, std::string family, std::vector<FontFile*> files)
    : fonts_(fonts), family_(std::move(family)), files_(std::move(files)) {}

void Font::SetFallbacks(std::vector<Font*> fallbacks) {
  fallbacks_ = std::move(fallbacks);
  // Kept answers may come from a former helper, or hide a letter that a new one has, so they are
  // searched for afresh.
  found_.clear();
}

void Font::SetBorrowed(std::u32string characters) {
  borrowed_ = std::move(characters);
  found_.clear();
}

GlyphCache& Font::Pictures() const { return fonts_.pictures_; }

Glyph Font::Find(char32_t character) {
  // A new entry is only a placeholder until the search below fills it. Nothing else is inserted
  // meanwhile, so the iterator stays valid.
  auto [found, isNew] = found_.try_emplace(character);
  if (!isNew) return found->second;

  auto search = [&](const std::vector<FontFile*>& files) {
    for (FontFile* file : files) {
      std::uint32_t index = file->Find(character);
      if (index) return found->second = {file, index}, true;
    }
    return false;
  };
  if (borrowed_.find(character) != borrowed_.npos) {
    for (const Font* helper : fallbacks_) {
      if (search(helper->files_)) return found->second;
    }
  }
  if (search(files_)) return found->second;
  // Only the helpers' own files are searched, not their helpers in turn, so two fonts may name
  // each other without an endless search.
  for (const Font* helper : fallbacks_) {
    if (search(helper->files_)) return found->second;
  }
  // The nameless file behind boxes_ never gets a face, so its glyph 0 has the measures and the
  // picture of a box.
  if (!search(fonts_.symbols_)) found->second = {&fonts_.boxes_, 0};
  return found->second;
}

Glyph Font::FindEmoji(char32_t character) {
  for (FontFile* file : fonts_.symbols_) {
    // Find must come before HasColors: it opens the file, and only then is it known whether the
    // file has colours.
    std::uint32_t index = file->Find(character);
    if (index && file->HasColors()) return {file, index};
  }
  return Find(character);
}

std::vector<fs::path> Fonts::MachineFolders() {
  std::vector<fs::path> folders = {"/usr/share/fonts", "/usr/local/share/fonts"};
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  // An empty variable counts as unset; otherwise it would lead to a "fonts" folder below the
  // working folder.
  if (data && *data) folders.push_back(fs::path(data) / "fonts");
  if (home && *home) {
    folders.push_back(fs::path(home) / ".local/share/fonts");
    folders.push_back(fs::path(home) / ".fonts");
  }
  return folders;
}

Fonts::Fonts(const FontList& list, std::vector<fs::path> folders) : folders_(std::move(folders)), boxes_(nullptr, "") {
  FT_Library library = nullptr;
  // If this fails the pointer stays empty, and the files made with it open no face and show boxes.
  if (!FT_Init_FreeType(&library)) library_ = {library, FT_Done_FreeType};
  symbols_ = FindFiles(list.Symbols);

  std::map<std::string, std::vector<FontFile*>> files;
  std::vector<FontFile*> standIn = {&boxes_};  // for fonts without any file of their own
  for (const auto& [name, asset] : list.Fonts) {
    files[name] = FindFiles(asset.Files);
    // The first font in name order that has files lends them to those without. If A has none but B
    // and C do, A gets B's files.
    if (standIn.front() == &boxes_ && !files[name].empty()) standIn = files[name];
  }
  for (const auto& [name, asset] : list.Fonts) {
    const std::string& family = asset.Family.empty() ? name : asset.Family;
    fonts_[name] = std::make_unique<Font>(*this, family, files[name].empty() ? standIn : files[name]);
    fonts_[name]->isHeavy_ = asset.IsHeavy;
  }
  // Find answers unknown names with the first font, so there has to be at least one.
  if (fonts_.empty()) fonts_[""] = std::make_unique<Font>(*this, "", standIn);

  for (const auto& [name, asset] : list.Fonts) {
    std::vector<Font*> fallbacks;
    for (const std::string& fallback : asset.Fallbacks) fallbacks.push_back(&Find(fallback));
    fonts_[name]->SetFallbacks(std::move(fallbacks));
  }
}

Fonts::~Fonts() = default;

Font& Fonts::Find(std::string_view name) {
  auto found = fonts_.find(name);
  if (found != fonts_.end()) return *found->second;
  // The insertion succeeds only the first time a name is asked for, which limits it to one
  // message.
  if (unknown_.insert(std::string(name)).second) {
    Log::Warning("There is no font \"", name, "\"; \"", fonts_.begin()->first, "\" takes its place");
  }
  return *fonts_.begin()->second;
}

Font& Fonts::Add(const std::string& name, const FontAsset& asset) {
  std::unique_ptr<Font>& font = fonts_[name];
  if (!font) {
    std::vector<FontFile*> files = FindFiles(asset.Files);
    if (files.empty()) files = {&boxes_};
    font = std::make_unique<Font>(*this, asset.Family.empty() ? name : asset.Family, std::move(files));
  }
  return *font;
}

std::vector<FontFile*> Fonts::FindFiles(const std::vector<std::string>& names) {
  std::vector<FontFile*> files;
  for (const std::string& name : names) {
    // A missing file keeps its empty entry, so it is neither searched for nor reported again. A
    // found one is shared by the fonts that name it.
    auto [found, isNew] = files_.try_emplace(name);
    if (isNew) {
      std::string path = PathOf(name);
      if (!path.empty()) {
        found->second = std::make_unique<FontFile>(library_, path);
      } else {
        Log::Warning("The font ", name, " is not installed; the next in its list takes its place");
      }
    }
    if (found->second) files.push_back(found->second.get());
  }
  return files;
}

/// Where the file stands: at its usual place, or else anywhere in the folders. Empty when there is none.
std::string Fonts::PathOf(const std::string& name) {
  std::error_code ignored;
  for (const fs::path& folder : folders_) {
    if (fs::path path = folder / name; fs::is_regular_file(path, ignored)) return path;
  }
  SearchFolders();
  auto found = machineFonts_.find(fs::path(name).filename());
  return found != machineFonts_.end() ? found->second : "";
}

void Fonts::SearchFolders() {
  if (std::exchange(searched_, true)) return;
  std::error_code error;
  for (const fs::path& folder : folders_) {
    // The constructor sets the error anew, so a folder that is missing or fails ends its own walk
    // but not those of the folders after it.
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error), end;
    for (; !error && entry != end; entry.increment(error)) {
      // The first path for a file name stays, so earlier folders win over later ones.
      machineFonts_.try_emplace(entry->path().filename(), entry->path());
    }
  }
}

}  // namespace quillon
