#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

namespace quillon {

// What happens in the tray, told by the numbers of the faces in it from left to right. 0 is a joker.

inline constexpr std::int32_t Joker = 0;

/// Where a collected tile goes: behind the last one with its face, or at the end.
std::size_t FindTrayPlace(std::span<const std::int32_t> tray, std::int32_t collected);

/// Three tiles of the tray that clear.
struct Triple {
  std::array<std::size_t, 3> Places;
  /// With a joker, a tile of the board has to go too so that the rest still comes out even: one with this face, or any
  /// one if it is a joker.
  std::optional<std::int32_t> Spare;
};

/// The triple that the tile just collected makes; its face lies in the tray already.
std::optional<Triple> FindTriple(std::span<const std::int32_t> tray, std::int32_t collected);

}  // namespace quillon
