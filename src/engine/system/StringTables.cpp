#include "engine/system/StringTables.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/system/Files.h"

namespace quillon {

std::optional<std::string> StringTable::Text(std::string_view key, std::string_view argument) const {
  constexpr std::string_view place = "{0}";
  auto entry = Entries.find(key);
  if (entry == Entries.end()) return {};
  std::string text = entry->second;
  for (std::size_t at = 0; (at = text.find(place, at)) != text.npos; at += argument.size()) {
    text.replace(at, place.size(), argument);
  }
  return text;
}

void StringTables::Select(std::string locale) {
  if (locale == locale_) return;
  locale_ = std::move(locale);
  // Out of the list while they run: a listener may bring another one.
  std::vector<std::function<bool()>> listeners = std::exchange(listeners_, {});
  std::erase_if(listeners, [](const std::function<bool()>& listener) { return !listener(); });
  listeners_.insert(listeners_.begin(), std::make_move_iterator(listeners.begin()),
                    std::make_move_iterator(listeners.end()));
}

StringTables::Table StringTables::Get(std::string_view name, std::string_view locale) {
  Table& known = tables_[{std::string(locale), std::string(name)}];
  if (known) return known;

  auto table = std::make_shared<StringTable>(StringTable{std::string(name), std::string(locale), {}});
  std::string file = JoinText("texts/", locale, "/", name);
  if (std::optional<std::string> text = files_.ReadResource(file)) {
    ReadJson(*text, table->Entries, {.Source = file});
  } else {
    Log::Warning("There are no texts \"", name, "\" in the language \"", locale, "\"");
  }
  return known = table;
}

}  // namespace quillon
