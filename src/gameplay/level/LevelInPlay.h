#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <string>

#include "events/kinds/BoosterTypes.h"

namespace quillon {

/// The level in play in figures: how the player came into it, how far he is, and what he used. What others are told of
/// it is made from them.
struct LevelInPlay {
  // How he came into it.
  bool IsDailyChallenge = false;
  bool IsRestored = false;  ///< the board lies as it was left
  bool IsDebug = false;     ///< it comes from the level editor
  std::string EnteredFrom;  ///< the screen or the feature before it
  std::int32_t TileCount = 0;

  // How far he is.
  float MatchCount = 0;  ///< triples in the phase
  float MatchProgress = 0;
  std::int32_t CollectedTileCount = 0;
  std::int32_t CollectedTileCountAfterLastMatch = 0;
  bool IsFirstMoveDone = false;  ///< by the player himself, and since he has come in
  /// From 0 to 1.
  float ProgressPercentage() const { return MatchCount == 0 ? 0 : MatchProgress / MatchCount; }
  /// A phase begins with so many tiles on the board. A restored one is measured against the whole level, which may have
  /// got a smaller design since.
  void InitializeLevelProgress(std::int32_t tilesLeft) {
    const std::int32_t taken = IsRestored ? std::max(0, TileCount - tilesLeft) : 0;
    MatchCount = float(tilesLeft + taken) / 3;
    MatchProgress = float(taken / 3);
  }

  // What he used.
  std::map<GameplayBoosterType, std::int32_t> BoosterUseCounts;
  std::int32_t PlayOnCount = 0;
};

}  // namespace quillon
