#pragma once
#include <cstdint>

#include "Players.h"
#include "data/levels/LevelCreateData.h"
#include "gameplay/rules/Faces.h"

namespace quillon {

/// What a level asks of somebody who would rather not think, over many deals.
struct Questions {
  int Idle = 0;       ///< percent of the deals in which he has to stop only when half of the tiles are gone, or never
  int FirstStop = 0;  ///< percent of the tiles that are gone by then
  int LastStop = 0;   ///< the same
  int Coasting = 0;   ///< percent of the deals in which no stop comes any more once half of the tiles are gone
  int Tight = 0;      ///< percent of the deals in which the tray holds five tiles or more after that
  float Stops = 0;    ///< in a game
  float LongestRow = 0;  ///< the most taps in a row without one
  float MostInTray = 0;
};

/// The faces that the game has. Opens its pictures.
const TileData& FaceCatalogue();

/// A level that is dealt again and again. Of several phases the last one is played, as the game does.
class Trial {
 public:
  /// Throws std::runtime_error if nobody could play the level.
  explicit Trial(const LevelCreateData& level);

  const BoardLayout& Layout() const { return *layout_; }
  /// The faces as this seed deals them.
  Deal DealFrom(std::uint64_t seed) const;

  bool IsWonBy(PlayStyle style, std::uint64_t seed) const;
  /// Of so many deals, from `seed` up. Throws std::runtime_error if the tiles don't come out in threes.
  int PercentWonBy(PlayStyle style, int deals, std::uint64_t seed) const;
  /// Of the careful player's taps, the percentage that decides nothing any more; over the deals that he wins.
  int PercentEnding(int deals, std::uint64_t seed) const;
  /// As in `Questions`, but much sooner.
  int PercentIdle(int deals, std::uint64_t seed) const;
  Questions Ask(int deals, std::uint64_t seed) const;

 private:
  LevelCreateData level_;
  std::shared_ptr<const BoardLayout> layout_;
  std::vector<std::int32_t> ownIds_;
  std::vector<ChosenFace> ownFaces_;
};

}  // namespace quillon
