#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace quillon {

// Those who fill the leaderboards of the built-in backend. They are made up anew from a seed whenever they are needed,
// so nothing of them is kept. Times are in milliseconds since 1970.

/// A made-up player of the leaderboards.
struct SimulatedPlayer {
  std::string Id;
  std::string Name;
  std::string_view CountryCode;
  std::int32_t Level = 0;
  std::int32_t Likes = 0;
  std::int32_t Picture = 0;
};

/// All of them, the best first: by level, then by likes. Each country has more than a list holds.
const std::vector<SimulatedPlayer>& SimulatedWorld();

/// The others of a weekly group, each with the likes that he has earned between the two moments. They play about twice
/// a day: the keenest as much as eight wins a day bring, most far less.
std::vector<SimulatedPlayer> SimulatedRivals(std::string_view groupId, std::int64_t since, std::int64_t until);

}  // namespace quillon
