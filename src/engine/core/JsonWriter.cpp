/*
 * Appends numbers and texts to `text_` as JSON. Values call `Separate` before they add their own
 * letters, while a real number that isn't finite is handed to `Null`. A text is repaired if its
 * UTF-8 is damaged, then copied in runs of plain letters with one escape between two runs.
 */
#include "engine/core/JsonWriter.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Text.h"

namespace quillon {

void JsonWriter::Integer(std::int64_t value) {
  Separate();
  AppendText(text_, value);
}

void JsonWriter::Unsigned(std::uint64_t value) {
  Separate();
  AppendText(text_, value);
}

template <class Number>
static void AppendReal(std::string& text, Number value) {
  const std::size_t start = text.size();
  AppendText(text, value);
  // Digits with neither dot nor exponent get ".0", so "3" becomes "3.0". Searching from `start`
  // keeps dots of earlier values out of it.
  if (text.find_first_of(".e", start) == text.npos) text += ".0";
}

void JsonWriter::Real(double value) {
  if (!std::isfinite(value)) return Null();
  Separate();
  AppendReal(text_, value);
}

void JsonWriter::Real(float value) {
  if (!std::isfinite(value)) return Null();
  Separate();
  AppendReal(text_, value);
}

void JsonWriter::Text(std::string_view value) {
  Separate();
  text_ += '"';
  // Without the cast, bytes of UTF-8 letters would be negative where char is signed, and count as
  // control characters.
  auto isPlain = [](char c) { return static_cast<unsigned char>(c) >= 0x20 && c != '"' && c != '\\'; };
  // Damaged letters would make the whole text unreadable.
  std::string repaired;
  if (std::ranges::any_of(value, [](char c) { return c & 0x80; }) && !IsValidUtf8(value)) {
    value = repaired = ToValidUtf8(value);
  }
  while (true) {
    const std::size_t plain = std::ranges::find_if_not(value, isPlain) - value.begin();
    text_ += value.substr(0, plain);
    if (plain == value.size()) break;
    const char special = value[plain];
    value.remove_prefix(plain + 1);
    switch (special) {
      case '"':
        text_ += "\\\"";
        break;
      case '\\':
        text_ += "\\\\";
        break;
      case '\n':
        text_ += "\\n";
        break;
      case '\r':
        text_ += "\\r";
        break;
      case '\t':
        text_ += "\\t";
        break;
      case '\b':
        text_ += "\\b";
        break;
      case '\f':
        text_ += "\\f";
        break;
      default:
        text_ += "\\u00";
        text_ += special < 0x10 ? '0' : '1';
        text_ += "0123456789abcdef"[special & 0xF];
    }
  }
  text_ += '"';
}

}  // namespace quillon
