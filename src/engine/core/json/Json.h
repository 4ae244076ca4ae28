#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Fields.h"
#include "engine/core/json/JsonValue.h"

namespace quillon {

// Texts in, values out, and back: for records, lists, maps, JSON values and all else that `TypeOf` knows.

namespace detail {
bool ReadJson(std::string_view text, const TypeInfo& type, void* value, const JsonOptions& options);
}

/// Reads a whole text into a value. False, with a warning that names the place, if the text is damaged or of another
/// form altogether, and without one if it is null; the value is untouched then.
template <class T>
bool ReadJson(std::string_view text, T& value, const JsonOptions& options = {}) {
  return detail::ReadJson(text, TypeOf<T>(), &value, options);
}

/// The same for a new value: `FromJson<UserEntity>(text)`.
template <class T>
std::optional<T> FromJson(std::string_view text, const JsonOptions& options = {}) {
  std::optional<T> value(std::in_place);
  if (!ReadJson(text, *value, options)) value.reset();
  return value;
}

/// Writes a value behind what the text already holds.
template <class T>
void WriteJson(std::string& text, const T& value, JsonNulls nulls = JsonNulls::Written) {
  JsonWriter writer(text, nulls);
  TypeOf<T>().Write(writer, &value);
}

template <class T>
std::string ToJson(const T& value, JsonNulls nulls = JsonNulls::Written) {
  std::string text;
  WriteJson(text, value, nulls);
  return text;
}

/// Whether all listed members of two records are equal, however deep.
template <class T>
bool AreEqual(const T& a, const T& b) {
  return TypeOf<T>().Equal(&a, &b);
}

}  // namespace quillon
