#pragma once
#include <cstdint>

namespace quillon {

// Saved records and remote values know all of these by number.

/// Boosters for use in a level. As the game ships, `Revert` is never unlocked.
enum class GameplayBoosterType : std::int32_t { Undo, Revert, Hint, Shuffle, PlusOne };

/// Boosters that are chosen before a level. Nobody gets one, and nothing opens the popup in which one would choose.
enum class PreBoosterType : std::int32_t { Vacuum, Joker };

/// Boosters that work for a time, however often. The first two stand for the boosters before a level of the same
/// numbers. Only `UnlimitedPlusOne` is given in this game.
enum class TimedBoosterType : std::int32_t {
  UnlimitedVacuum,
  UnlimitedJoker,
  UnlimitedPlusOne,
  UnlimitedLife,
  FeverX2
};

}  // namespace quillon
