#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace quillon {

class Files;

/// The texts of one subject in one language, by their keys.
struct StringTable {
  std::string Name;
  std::string Locale;
  std::map<std::string, std::string, std::less<>> Entries;

  /// The text, with the argument in the place of "{0}"; none for an unknown key.
  std::optional<std::string> Text(std::string_view key, std::string_view argument = {}) const;
};

/// All that the game says, in every language: one folder for each under `assets/texts`, and in it one file a table.
/// English has every key; what a translation lacks is seen by comparing the two.
///
///     tables.Select("ko");
///     tables.Current()->Text("key_level_numbered", "12");
class StringTables {
 public:
  using Table = std::shared_ptr<const StringTable>;
  static constexpr std::string_view Main = "Main";

  explicit StringTables(const Files& files, std::string locale = "en") : files_(files), locale_(std::move(locale)) {}

  /// The selected language: "en", "ko", "ja".
  const std::string& Locale() const { return locale_; }
  /// Changes the language and tells everybody who listens, unless it is the old one. Only tests call it.
  void Select(std::string locale);
  /// Calls the listener at each change, for as long as it returns true.
  void WhenSelected(std::function<bool()> listener) { listeners_.push_back(std::move(listener)); }

  /// A table in the selected language, or in a given one. One that is missing or damaged is empty, with a warning.
  Table Current(std::string_view name = Main) { return Get(name, locale_); }
  Table Get(std::string_view name, std::string_view locale);

 private:
  const Files& files_;
  std::string locale_;
  std::map<std::pair<std::string, std::string>, Table> tables_;
  std::vector<std::function<bool()>> listeners_;
};

}  // namespace quillon
