/*
 * Trims a typed nickname and judges it in a fixed order: length, then characters, then the word
 * filter, so the first fault found is the one returned. Judging doesn't trim, so blanks around a
 * name count towards its length and then fail as unsupported characters.
 */
#include "popups/profile/NicknameRule.h"

#include "engine/core/Text.h"
#include "popups/profile/Obrelis.h"

namespace quillon {

static bool HasOnlyNicknameCharacters(std::string_view name) {
  // False at the start and after a mark: ".ab" fails at once, "a..b" at its second dot, and "ab-"
  // at the final return.
  bool mayBeMark = false;
  for (const unsigned char character : name) {
    const bool isMark = character == '.' || character == '_' || character == '-';
    if (isMark ? !mayBeMark : character >= 128 || !std::isalnum(character)) return false;
    mayBeMark = !isMark;
  }
  return mayBeMark;
}

std::string TrimNickname(std::string_view typed) {
  const std::size_t first = typed.find_first_not_of(" \t");
  return first == typed.npos ? "" : std::string(typed.substr(first, typed.find_last_not_of(" \t") - first + 1));
}

NicknameFault JudgeNickname(std::string_view name, std::int32_t longest, const Obrelis& filter) {
  const auto length = std::ssize(ToCharacters(name));
  if (length < ShortestNickname) return NicknameFault::TooShort;
  if (length > longest) return NicknameFault::TooLong;
  if (!HasOnlyNicknameCharacters(name)) return NicknameFault::UnsupportedCharacters;
  return filter.IsProfanity(name) ? NicknameFault::Profane : NicknameFault::None;
}

}  // namespace quillon
