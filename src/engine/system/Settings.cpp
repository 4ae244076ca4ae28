/*
 * Keeps every setting as plain text by its key and turns it into a switch or a number only when
 * asked; a later Set or Read replaces the value of the same key.
 */
#include "engine/system/Settings.h"

#include <charconv>

#include "engine/core/json/Json.h"

namespace quillon {

bool Settings::Read(std::string_view json, std::string_view source) {
  JsonValue all;
  if (!ReadJson(json, all, {.Source = source})) return false;
  for (const auto& [key, value] : all.Members()) {
    Set(key, value.Kind() == JsonKind::Text ? std::string(value.Text()) : ToJson(value));
  }
  return true;
}

std::string Settings::Text(std::string_view key, std::string_view otherwise) const {
  auto place = values_.find(key);
  return place == values_.end() ? std::string(otherwise) : place->second;
}

bool Settings::IsOn(std::string_view key, bool otherwise) const {
  std::string value = Text(key);
  if (value.empty()) return otherwise;
  return value == "true" || value == "on" || value == "yes" || value == "1";
}

double Settings::Number(std::string_view key, double otherwise) const {
  std::string value = Text(key);
  double number = otherwise;
  // Leaves the fallback in number if the text doesn't begin with one: "12px" gives 12, while "px"
  // or an empty text gives otherwise.
  std::from_chars(value.data(), value.data() + value.size(), number);
  return number;
}

}  // namespace quillon
