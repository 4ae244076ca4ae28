#pragma once
#include <string>
#include <string_view>

namespace quillon {

class Player;

/// Carries out one line, like "tap Close", and answers with one line of JSON: whether it could be done, and how the
/// game stands then.
std::string Obey(Player& player, std::string_view line);

}  // namespace quillon
