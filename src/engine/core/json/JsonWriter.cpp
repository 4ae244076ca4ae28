/*
 * Appends values straight to the caller's text, which is also the only state: `Separate` tells
 * from the last character whether a comma is due, so it must run once before each value or name.
 * Brackets aren't counted, so the caller has to balance them and to give a name before each value
 * of an object.
 */
#include "engine/core/json/JsonWriter.h"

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
  // Looks only behind `start`, since earlier text may hold a '.' or an 'e' of its own. "1e+20" has
  // its 'e' and stays as it is.
  if (text.find_first_of(".e", start) == text.npos) text += ".0";
}

void JsonWriter::Real(double value) {
  // Comes before `Separate`, because `Null` calls that itself and a second call would add a second
  // comma.
  if (!std::isfinite(value)) return Null();
  Separate();
  AppendReal(text_, value);
}

void JsonWriter::Real(float value) {
  if (!std::isfinite(value)) return Null();
  Separate();
  AppendReal(text_, value);
}

static void AppendEscaped(std::string& text, char32_t character) {
  switch (character) {
    case '"':
      text += "\\\"";
      break;
    case '\\':
      text += "\\\\";
      break;
    case '\n':
      text += "\\n";
      break;
    case '\r':
      text += "\\r";
      break;
    case '\t':
      text += "\\t";
      break;
    default:
      if (character < 0x20) {
        text += character < 0x10 ? "\\u000" : "\\u001";
        text += "0123456789abcdef"[character & 0xF];
      } else {
        AppendCharacter(text, character);
      }
  }
}

void JsonWriter::Text(std::string_view value) {
  Separate();
  text_ += '"';
  // Bytes of characters beyond ASCII fail this test whether `char` is signed or not: they are
  // either below 0x20 or above 0x7F.
  auto isPlain = [](char c) { return c >= 0x20 && c < 0x7F && c != '"' && c != '\\'; };
  if (std::ranges::all_of(value, isPlain)) {
    text_ += value;
  } else {
    // Character by character, since damaged ones would make the whole text unreadable.
    for (std::size_t at = 0; at < value.size();) AppendEscaped(text_, NextCharacter(value, at));
  }
  text_ += '"';
}

}  // namespace quillon
