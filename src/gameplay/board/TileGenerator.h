#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "data/levels/LevelCreateData.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "framework/scenes/ObjectPooler.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

class LevelCreatorTile;

/// Makes the tiles of a level, knows which ones lie on the board, and takes them back. There is one for the whole run:
/// its pool is filled while the player is at home.
///
///     co_await generator.Initialize({.Columns = 12, .Size = {7.8f, 9}, .Level = level, .GridCount = 667});
///     for (const Ref<TileItem>& tile : generator.GetTileItemsOfCurrentPhase()) …
class TileGenerator : public Component {
 public:
  Ref<TileItem> DefaultTileTemplate;
  Ref<quillon::LevelCreatorTile> LevelCreatorTile;
  Ref<quillon::ObjectPooler> ObjectPooler;
  Ref<Object> TileCollectParticle;
  using Members = Fields<Field<&TileGenerator::DefaultTileTemplate>, Field<&TileGenerator::LevelCreatorTile>,
                         Field<&TileGenerator::ObjectPooler>, Field<&TileGenerator::TileCollectParticle>>;

  /// How large a tile of the board is, in units of the world.
  static inline ClassState<float> TileScale{1};
  float Ratio = 1;  ///< how much of the largest board the phase takes that was laid out last

  // The pool. A level that is laid out meanwhile waits for it.
  Task<> InitObjectPool();
  Task<> CheckToResizeTilePool();
  /// The parent of all tiles. Whoever fits the board to the camera moves it.
  Object& TileHolder() const { return ObjectPooler->Owner(); }

  // Laying out.
  void SendTileSizeEvent(float tileScale);
  float GetTileSizeInWorldSpace() const { return *TileScale; }
  struct Layout {
    std::int32_t Columns = 0;  ///< in tiles
    Vec2 Size;                 ///< of the board, in units of the world
    std::shared_ptr<LevelCreateData> Level;
    std::int32_t GridCount = 0;  ///< how many cells there are
    bool IsDailyChallenge = false;
  };
  /// All phases. The tray of a saved board is filled again.
  Task<> Initialize(Layout layout);
  struct Spawning {
    std::int32_t Index = 1;
    bool Last = false;
    bool InitialMask = false;
  };
  TileItem* SpawnTileObject(std::shared_ptr<TileItemData> data, Spawning how);
  /// How much of the largest board these take, but never less than a fair part.
  static float CalculateTileAreaRatio(const TileList& tiles);
  static float CalculateTileAreaRatio(const std::vector<std::shared_ptr<TileItemData>>& tiles);

  /// The name of a tile in saved boards: "<phase>_<layer>_<index>".
  static std::string KeyOf(const TileItemData& data, std::int32_t index);

  // What lies on the board. Phases and layers count from 1.
  TileList GetTileItemsOfPhase(std::int32_t phase) const;
  TileList GetTileItemsOfCurrentPhase() const;
  /// None if there is no such layer.
  TileList* GetTileItemsOfLayer(std::int32_t layer);
  std::int32_t GetLayerCount() const;
  void AddTileToList(TileItem& tile);
  void RemoveTileFromList(TileItem& tile);
  /// Those with a face, or all for 0, in the order in which they are picked: free ones first.
  TileList GetSortedTilesOfPhase(std::int32_t id) const;

  // Taking away.
  enum class Leave { Board, Game };
  /// From the board only, as into the tray; or for good, back into the pool.
  void RemoveTileObject(TileItem& tile, Leave leave = Leave::Game);
  void RemoveAllTileObjectsOfGrid(TileItem& tile);  ///< for the level editor
  /// All tiles, or those of the phase that is over, wherever they are.
  void ResetTiles(bool phaseChange);
  void DisableTiles();

  /// In the level editor: shows one phase, and of it one layer and those below.
  void ToggleTileVisibility(std::int32_t currentPhase, std::int32_t currentLayer, bool showUpLayer = false);

 private:
  using Shelf = std::pair<std::int32_t, std::int32_t>;  ///< phase and layer
  using Records = std::vector<std::shared_ptr<TileItemData>>;

  void SpawnPhase(const PhaseData& phase);
  void RestoreTray(std::int32_t index);
  void ReturnToPool(TileItem& tile);
  TileList* ShelfOf(const TileItem& tile);

  std::map<Shelf, TileList> tiles_;
  TileList spawned_;  ///< all that are out of the pool
  Layout layout_;
  bool isPoolReady_ = false;
};

extern template const ComponentType& ComponentType::Of<TileGenerator>();

}  // namespace quillon
