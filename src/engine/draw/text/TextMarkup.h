#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace quillon {

struct TextCharacter;
struct TextFormat;

/// Takes a text apart into its characters, with what the tags around them say, and the ids of its links.
std::vector<TextCharacter> ReadCharacters(std::string_view text, const TextFormat& format,
                                          std::vector<std::string>& links);

}  // namespace quillon
