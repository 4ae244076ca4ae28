/*
 * Decodes and encodes UTF-8 one character at a time; conversion and validation are loops over
 * these two steps. Damage costs exactly one byte and yields U+FFFD, so a loop gets past any input
 * and tries again at the next byte. Comparing and writing numbers work on plain bytes and share
 * nothing with the decoding.
 */
#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>

namespace quillon {

char32_t NextCharacter(std::string_view text, std::size_t& at) {
  auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
  const unsigned first = byte(at++);
  if (first < 0x80) return first;

  const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4) return DamagedCharacter;
  // Keeps the payload bits of the first byte: E2 82 AC has `more` 2, so the mask is 0x0F, and 2, 2
  // and 0x2C join to U+20AC.
  char32_t character = first & (0x3Fu >> more);
  for (int i = 0; i < more; i++) {
    // Past the end `byte` gives 0, which is no continuation byte, so a sequence cut short fails
    // here; `at` still stands right behind the first byte.
    if ((byte(at + i) & 0xC0) != 0x80) return DamagedCharacter;
    character = character << 6 | (byte(at + i) & 0x3F);
  }
  constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
  const bool isHalfPair = character >= 0xD800 && character < 0xE000;
  // E0 80 80 would decode to 0, below the 0x800 that three bytes must reach.
  if (character < smallest[more] || character > 0x10FFFF || isHalfPair) return DamagedCharacter;
  at += more;
  return character;
}

void AppendCharacter(std::string& text, char32_t character) {
  auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  auto addRest = [&](int bits) { add(0x80 | (character >> bits & 0x3F)); };
  if (character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) character = DamagedCharacter;
  if (character < 0x80) {
    add(character);
  } else if (character < 0x800) {
    add(0xC0 | character >> 6);
    addRest(0);
  } else if (character < 0x10000) {
    add(0xE0 | character >> 12);
    addRest(6);
    addRest(0);
  } else {
    add(0xF0 | character >> 18);
    addRest(12);
    addRest(6);
    addRest(0);
  }
}

std::u32string ToCharacters(std::string_view text) {
  std::u32string characters;
  characters.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) characters += NextCharacter(text, at);
  return characters;
}

std::string ToUtf8(std::u32string_view characters) {
  std::string text;
  text.reserve(characters.size());
  for (char32_t character : characters) AppendCharacter(text, character);
  return text;
}

bool IsValidUtf8(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    // U+FFFD may also stand in the text itself, as three good bytes.
    if (NextCharacter(text, at) == DamagedCharacter && at == start + 1) return false;
  }
  return true;
}

std::string ToValidUtf8(std::string_view text) { return ToUtf8(ToCharacters(text)); }

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; };
  return std::ranges::equal(a, b, {}, lower, lower);
}

template <class Number>
static void AppendNumber(std::string& text, Number number) {
  // The longest integer takes 20 characters and the longest double 24, so `to_chars` cannot run
  // out of room.
  char digits[32];
  text.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
}

void AppendText(std::string& text, std::int64_t number) { AppendNumber(text, number); }
void AppendText(std::string& text, std::uint64_t number) { AppendNumber(text, number); }
void AppendText(std::string& text, double number) { AppendNumber(text, number); }
// Not widened to double: 0.1f would then come out as 0.10000000149011612 instead of 0.1.
void AppendText(std::string& text, float number) { AppendNumber(text, number); }

}  // namespace quillon
