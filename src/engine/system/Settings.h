#pragma once
#include <map>
#include <string>
#include <string_view>

namespace quillon {

/// What can be decided without building the game anew: addresses, keys, switches for developers. The shipped values
/// stand in assets/settings.json; `--set KEY=VALUE` puts others in their place.
class Settings {
 public:
  /// Adds the values of a JSON object of texts, numbers and switches. False, with a warning, for anything else.
  bool Read(std::string_view json, std::string_view source);
  void Set(std::string key, std::string value) { values_[std::move(key)] = std::move(value); }

  bool Has(std::string_view key) const { return values_.contains(key); }
  std::string Text(std::string_view key, std::string_view otherwise = {}) const;
  /// "true", "on", "yes" and "1" are on.
  bool IsOn(std::string_view key, bool otherwise = false) const;
  double Number(std::string_view key, double otherwise = 0) const;

 private:
  std::map<std::string, std::string, std::less<>> values_;
};

}  // namespace quillon
