#pragma once
#include <cstdint>
#include <functional>

#include "Players.h"
#include "data/levels/LevelCreateData.h"
#include "gameplay/rules/Faces.h"

namespace quillon {

/// Of so many deals, how many each player won.
struct Shares {
  int Deals = 0;
  int Careless = 0, Careful = 0, Searching = 0;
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

  bool WinsCarelessly(std::uint64_t seed) const;
  bool WinsCarefully(std::uint64_t seed) const;
  bool WinsBySearching(std::uint64_t seed) const;
  /// How much of a level is ending for the careful player, over the deals that he wins.
  int PercentEnding(int deals, std::uint64_t seed) const;
  /// All three players, on the deals from `seed` up.
  Shares Run(int deals, std::uint64_t seed) const;

 private:
  LevelCreateData level_;
  std::shared_ptr<const BoardLayout> layout_;
  std::vector<std::int32_t> ownIds_;
  std::vector<ChosenFace> ownFaces_;
};

/// Does the work for 0 up to, but not including, `count` on all processors. What one of them throws is thrown again.
void ForAll(std::size_t count, const std::function<void(std::size_t)>& work);

}  // namespace quillon
