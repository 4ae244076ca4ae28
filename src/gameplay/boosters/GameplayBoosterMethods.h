#pragma once
#include <optional>
#include <vector>

#include "engine/core/Ref.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class GameplayScene;
class TileGenerator;
class TileItem;

/// What boosters do to the board. They do nothing yet.
class GameplayBoosterMethods : public MorvelSubscriber {
 public:
  struct RetrievedHintTileData {
    std::vector<Ref<TileItem>> Matches;  ///< the tiles that are missing
    Ref<TileItem> SelectedTile;          ///< the one that they join, in the tray or on the board
  };

  void Initialize(Ref<GameplayScene> /*scene*/, Ref<TileGenerator> /*generator*/) {}
  void Reset() {}

  /// Of these tiles of the board, which may complete a triple; the easiest to reach come first.
  std::optional<RetrievedHintTileData> GetHintTiles(const std::vector<Ref<TileItem>>& /*availableTiles*/) { return {}; }

  // Each begins in the next frame, and ends with `SetBoosterAnimationSorting`.
  void UndoAnimate() {}
  void HintAnimate(const RetrievedHintTileData& /*hint*/) {}
  void ShuffleAnimate() {}
  void SetAnimationSize(float /*ratio*/) {}

  /// Gives the last five tiles of the tray back to the board, which is then shuffled.
  void PlayOn() {}
};

}  // namespace quillon
