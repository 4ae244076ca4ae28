/*
 * Loads texts from JSON at their first use and keeps each table by language and name. Get gathers
 * a table from its single file and its folder, AddTexts merges them, and the result is shared and
 * no longer changed. Select switches the language that Current reads and then tells the listeners,
 * who can fetch their tables anew.
 */
#include "engine/system/StringTables.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Boundary.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/json/JsonNode.h"
#include "engine/system/Files.h"

namespace quillon {
namespace {

/// A table is one file, or a folder with a file for each subject.
std::vector<std::string> FilesOfTable(const Files& files, const std::string& table) {
  std::vector<std::string> names{table};
  if (!IsInnerName(table) || files.AssetFolder().empty()) return names;
  for (const auto& [subject, path] : JsonFilesIn(files.AssetFolder() / table)) names.push_back(table + "/" + subject);
  return names;
}

void AddTexts(StringTable& table, std::string_view text, std::string_view file) {
  const JsonDocument document(text);
  if (!document.Error().empty()) return Log::Warning(file, ": ", document.Error());
  for (auto [key, value] : document.Root().Members()) {
    // A value of another kind is skipped; of a key given twice, the text read first stays.
    if (value.Kind() != JsonKind::Text) {
      Log::Warning(file, ": \"", key, "\" is no text");
    } else if (!table.Entries.emplace(key, value.Text()).second) {
      Log::Error(file, ": \"", key, "\" is given twice in the table \"", table.Name, "\"");
    }
  }
}

}  // namespace

std::optional<std::string> StringTable::Text(std::string_view key, std::string_view argument) const {
  constexpr std::string_view place = "{0}";
  auto entry = Entries.find(key);
  if (entry == Entries.end()) return {};
  std::string text = entry->second;
  // Goes on behind the inserted text, so that an argument which itself holds "{0}" isn't replaced
  // again. In "Level {0}" with "12", the place is found at 6 and the search goes on at 8.
  for (std::size_t at = 0; (at = text.find(place, at)) != text.npos; at += argument.size()) {
    text.replace(at, place.size(), argument);
  }
  return text;
}

void StringTables::Select(std::string locale) {
  if (locale == locale_) return;
  // Set before the listeners run, so that Current already gives them the new language.
  locale_ = std::move(locale);
  // Out of the list while they run: a listener may bring another one.
  std::vector<std::function<bool()>> listeners = std::exchange(listeners_, {});
  std::erase_if(listeners, [](const std::function<bool()>& listener) {
    bool listensOn = true;
    Boundary([] { return std::string("a change of language"); }, [&] { listensOn = listener(); });
    return !listensOn;
  });
  // Those who listen on stand before any that joined meanwhile; the newcomers aren't called for
  // this change.
  listeners_.insert(listeners_.begin(), std::make_move_iterator(listeners.begin()),
                    std::make_move_iterator(listeners.end()));
}

StringTables::Table StringTables::Get(std::string_view name, std::string_view locale) {
  Table& known = tables_[{std::string(locale), std::string(name)}];
  if (known) return known;

  auto table = std::make_shared<StringTable>(StringTable{std::string(name), std::string(locale), {}});
  bool isFound = false;
  for (const std::string& file : FilesOfTable(files_, JoinText("texts/", locale, "/", name))) {
    const std::optional<std::string> text = files_.ReadResource(file);
    if (text) AddTexts(*table, *text, file);
    isFound |= text.has_value();
  }
  if (!isFound) Log::Warning("There are no texts \"", name, "\" in the language \"", locale, "\"");
  // A missing table is kept too, as an empty one, so its files are looked for and the warning is
  // given only once.
  return known = table;
}

}  // namespace quillon
