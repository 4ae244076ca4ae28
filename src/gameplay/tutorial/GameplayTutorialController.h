#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ClassState.h"
#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace quillon {

class CombinedPopupManager;
class Game;
class GameplayScene;
class TileGenerator;
class TileItem;
struct TutorialStepData;

/// Shows a new player how to play: it picks the lesson at the start of a level, and knows which tiles may be tapped
/// while one runs.
class GameplayTutorialController {
 public:
  /// From a tile to where the hand taps it.
  static constexpr Vec3 TilePositionOffset{-0.3f, -1.5f, 0};
  static inline ClassState<std::vector<std::string>> HeldTileKeys;  ///< of the tiles that the lesson is about
  static inline ClassState<std::vector<Ref<TileItem>>> HeldTiles;   ///< lifted in front of the dim
  static inline ClassState<bool> TileCollectionIsAllowed;           ///< any tile may be tapped

  /// Begins the first lesson that is due. False if none is.
  static bool ProcessTutorial(Game& game, CombinedPopupManager& popups);
  /// A step was announced.
  static void InitializeTutorial(const std::shared_ptr<TutorialStepData>& stepData, GameplayScene& scene);

  static bool IsTileInTutorial(std::string_view key);
  /// Its place among the keys, −1 while any tile may be tapped. One that isn't there has the place behind the last, or
  /// −1 if it was to be removed.
  static int GetHeldTileIndex(std::string_view key, bool remove);

  /// Lifts the free tiles, and answers where the hand taps the first three. Nothing in this game calls it.
  static std::vector<Vec3> GetStep100TapPositions(const TileGenerator& tiles);
  static void ResetHeldTileSorting();
};

}  // namespace quillon
