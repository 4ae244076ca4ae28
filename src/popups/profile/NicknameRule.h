#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace quillon {

class Obrelis;

/// What speaks against a nickname, in the order in which it is looked for.
enum class NicknameFault : std::uint8_t { None, TooShort, TooLong, UnsupportedCharacters, Profane };

inline constexpr std::int32_t ShortestNickname = 3;  ///< characters

/// Without the blanks around it.
std::string TrimNickname(std::string_view typed);
/// A nickname consists of the letters A to Z and digits, with single ".", "_" or "-" between them.
NicknameFault JudgeNickname(std::string_view name, std::int32_t longest, const Obrelis& filter);

}  // namespace quillon
