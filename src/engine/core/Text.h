#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace quillon {

// Texts are UTF-8 everywhere. What comes from outside may be damaged: a damaged byte then stands for U+FFFD.

inline constexpr char32_t DamagedCharacter = 0xFFFD;

/// The character at `at`, which moves on to the next one.
char32_t NextCharacter(std::string_view text, std::size_t& at);
void AppendCharacter(std::string& text, char32_t character);

std::u32string ToCharacters(std::string_view text);
std::string ToUtf8(std::u32string_view characters);

bool IsValidUtf8(std::string_view text);
/// The same text, with every damaged byte replaced.
std::string ToValidUtf8(std::string_view text);

/// Nothing but blanks and line ends.
inline bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

/// Compares without regard to the case of plain letters (A to Z).
bool EqualIgnoringCase(std::string_view a, std::string_view b);

// Numbers are written in the shortest form that reads back exactly.
void AppendText(std::string& text, std::int64_t number);
void AppendText(std::string& text, std::uint64_t number);
void AppendText(std::string& text, double number);
void AppendText(std::string& text, float number);

template <class Part>
void AppendText(std::string& text, const Part& part) {
  if constexpr (std::is_convertible_v<const Part&, std::string_view>) {
    text += std::string_view(part);
  } else if constexpr (std::same_as<Part, bool>) {
    text += part ? "true" : "false";
  } else if constexpr (std::same_as<Part, char>) {
    text += part;
  } else if constexpr (std::is_enum_v<Part>) {
    AppendText(text, static_cast<std::int64_t>(part));
  } else if constexpr (std::signed_integral<Part>) {
    AppendText(text, static_cast<std::int64_t>(part));
  } else {
    static_assert(std::unsigned_integral<Part>, "only texts, numbers, bool and enums can be joined");
    AppendText(text, static_cast<std::uint64_t>(part));
  }
}

/// One text of several parts: `JoinText("level_", 12, ".json")`.
template <class... Parts>
std::string JoinText(const Parts&... parts) {
  std::string text;
  (AppendText(text, parts), ...);
  return text;
}

}  // namespace quillon
