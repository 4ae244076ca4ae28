#pragma once
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "data/levels/LevelData.h"
#include "events/kinds/ResultType.h"

namespace quillon {

/// What a tap did, and how the level stands then.
struct TapAnswer {
  bool IsAccepted = false;
  std::vector<std::int32_t> Tray;  ///< the faces in it, from left to right
  int TilesLeft = 0;
  ResultType Result = ResultType::None;
};

/// Plays a phase with taps that come as lines, and answers each with a line; the first one tells the faces.
///
/// Taps name tiles by the places of phase, layer and tile in their lists, from 0, like "0_2_15". `tap` is called with
/// the tile's number in the phase, or -1 for one that isn't there. The rules alone can answer, and so can the scene.
void Replay(const PhaseData& phase, std::span<const std::int32_t> itemIds, const std::function<TapAnswer(int)>& tap);

}  // namespace quillon
