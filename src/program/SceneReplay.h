#pragma once
#include <cstdint>
#include <filesystem>

namespace quillon {

/// For those who want the board alone, without a start: in this run, the combined scene comes with nothing at home.
void LeaveHomeEmpty();

/// Plays a level of a bundle through the real board, without a window and without a player's data, and answers taps
/// from the standard input as the rules alone do. Throws std::runtime_error for a level that can't be played.
void ReplayInScene(const std::filesystem::path& bundle, int level, std::uint64_t seed);

}  // namespace quillon
