// The longest frame while a level begins, beside the time that a frame may take.
#include <algorithm>

#include "GameInWindow.h"
#include "Measure.h"
#include "data/Game.h"
#include "engine/tween/Tweens.h"
#include "gameplay/board/TileGenerator.h"

namespace quillon {

static bool IsATileMoving() {
  const TileList tiles = Game::Instance()->TileGenerator->GetTileItemsOfCurrentPhase();
  return std::ranges::any_of(tiles, [](const Ref<TileItem>& tile) { return Tweens::IsTweening(&tile->Owner()); });
}

Measure MeasureLevelStart() {
  return {1,
          [] {
            GameInWindow game;
            game.LeaveHome();
            double longest = 0;
            while (!IsATileMoving()) longest = std::max(longest, TimeOf([&] { game.ShowFrame(); }));
            return longest;
          },
          [] { return 1 / 60.; }};
}

}  // namespace quillon
