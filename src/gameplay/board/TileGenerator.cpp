/*
 * Fills a board with tiles from an object pool and keeps account of them. Initialize waits until
 * the pool is ready, then lays out phase by phase through SpawnPhase and SpawnTileObject. Two
 * lists are kept: tiles_ holds shelves by phase and layer for what lies on the board, spawned_
 * what is out of the pool, be it on the board, in the tray or on its way out. Code that takes a
 * tile away has to keep both in step, and must find the shelf while the tile still has its data.
 */
#include "gameplay/board/TileGenerator.h"

#include "data/Game.h"
#include "data/records/GameplayStateEntity.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/LevelCreatorTile.h"
#include "gameplay/level/SavedBoard.h"
#include "gameplay/rules/BoardLayout.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {

// Has the template built in this file for TileGenerator, so that other files can link to it.
template const ComponentType& ComponentType::Of<TileGenerator>();

static constexpr std::string_view PoolTag = "TileItem";

// Phase 1, layer 2 and index 5 give "1_2_5". The index counts through the whole phase, not through
// the layer.
std::string TileGenerator::KeyOf(const TileItemData& data, std::int32_t index) {
  return JoinText(data.Phase, "_", data.Layer, "_", index);
}

// The pool.

Task<> TileGenerator::InitObjectPool() {
  if (isPoolReady_) {
    LogManager::LogWarning("SplashOpen: Object pool already init.");
    co_return;
  }
  *Game::PoolAndLevelInitialized = false;
  SaveManager& saves = *PlayedGame().SaveManager;
  if (!MorvelBase::IsMeta() || !saves.LoadedData.LevelCreateData) {
    LogManager::Log("SplashOpen: InitObjectPool waiting for level create data: ",
                    saves.LoadedData.LevelCreateData ? "True" : "False",
                    " and for IsMeta: ", MorvelBase::IsMeta() ? "True" : "False");
  }
  // Both are needed: the level data gives the size of the pool below.
  co_await Until([&saves] { return MorvelBase::IsMeta() && saves.LoadedData.LevelCreateData; });
  LogManager::Log("SplashOpen: Create poolable types.");
  LogManager::Log("SplashOpen: Object pooler await initialize.");
  // The pool for tiles starts with as many as the level data counts, the one for the creator's
  // tiles without a size of its own. Both may grow.
  co_await ObjectPooler->Initialize({{.TypeName = std::string(PoolTag),
                                      .Template = &DefaultTileTemplate->Owner(),
                                      .SortingTag = std::string(PoolTag),
                                      .InitSize = saves.LoadedData.LevelCreateData->GetTotalTileDataCount(),
                                      .AutoExpand = true},
                                     {.TypeName = "LevelCreatorTile",
                                      .Template = &LevelCreatorTile->Owner(),
                                      .SortingTag = "LevelCreatorTile",
                                      .AutoExpand = true}});
  LogManager::Log("SplashOpen: Object pooler initialized.");
  *Game::PoolAndLevelInitialized = isPoolReady_ = true;
}

Task<> TileGenerator::CheckToResizeTilePool() {
  // Before the first setup there is nothing to resize: InitObjectPool takes the count itself.
  // While a resize runs the flag is down, so a second call ends here and Initialize waits.
  if (!isPoolReady_) co_return;
  SaveManager& saves = *PlayedGame().SaveManager;
  co_await Until([&saves] { return MorvelBase::IsMeta() && saves.LoadedData.LevelCreateData; });
  *Game::PoolAndLevelInitialized = isPoolReady_ = false;
  co_await ObjectPooler->CheckToResizePool(std::string(PoolTag),
                                           saves.LoadedData.LevelCreateData->GetTotalTileDataCount());
  *Game::PoolAndLevelInitialized = isPoolReady_ = true;
}

// Laying out.

void TileGenerator::SendTileSizeEvent(float tileScale) {
  *TileScale = tileScale;
  EventBus<GameplayEvents::TileSizeSet>::Raise({.Size = GetTileSizeInWorldSpace()});
}

Task<> TileGenerator::Initialize(Layout layout) {
  co_await Until([this] { return isPoolReady_; });
  layout_ = std::move(layout);
  // spawned_ is left alone, so that ResetTiles can still return tiles of an earlier layout to the
  // pool.
  tiles_.clear();
  for (const PhaseData& phase : layout_.Level->LevelData->PhaseList) SpawnPhase(phase);
}

void TileGenerator::SpawnPhase(const PhaseData& phase) {
  Records all;
  for (const LayerData& layer : phase.Layers) {
    // Makes the shelf even for a layer without tiles, so that AddTileToList finds it later.
    tiles_[{phase.Index, layer.Id}];
    // The layers are strung together because BoardLayout's places are used below as indexes into
    // this one list.
    all.insert(all.end(), layer.TileItems.begin(), layer.TileItems.end());
  }
  // Worked out before the tiles are spawned, as each gets it handed over.
  Ratio = CalculateTileAreaRatio(all);

  // In the order in which the rules list them too: those with equal chances are picked in it.
  BoardLayout places(phase);
  std::int32_t index = 0;
  for (std::uint16_t place : places.Order()) {
    // Counts from 1, so the index equals Count() at the last tile, which is the one marked as
    // Last.
    ++index;
    SpawnTileObject(all[place],
                    {.Index = index, .Last = index == places.Count(), .InitialMask = places.CoverCounts()[place] > 0});
  }
  // The numbers go on after the board's: with 40 tiles laid out, the first one in the tray gets
  // 41.
  if (phase.Index == 1 && !MorvelBase::IsScene(SceneName::LevelCreatorScene)) RestoreTray(index + 1);
}

void TileGenerator::RestoreTray(std::int32_t index) {
  GameplayScene* scene = GameplayScene::Instance();
  if (!scene) return;
  const GameplayStateEntity::StateEntity& saved = SavedBoard(layout_.IsDailyChallenge);
  // A saved tray is used just for the level it was left from.
  if (!saved.HeldTileList || !IsLeftFrom(saved, *layout_.Level)) return;
  const std::vector<Vec3>& slots = scene->TileCollectionArea->GetCollectionPositions();
  for (const GameplayStateEntity::TileItemState& held : *saved.HeldTileList) {
    TileItem* tile = held.TileItemData ? SpawnTileObject(held.TileItemData, {.Index = index++}) : nullptr;
    if (!tile) continue;
    // SpawnTileObject has put it on a shelf, but a tile in the tray doesn't lie on the board. It
    // stays in spawned_.
    RemoveTileFromList(*tile);
    TileList& tray = scene->GetHeldTilesReference();
    // The size before the tile is added is its slot, so the first goes to slots[0]. With no slot
    // left it stays where it was spawned.
    if (tray.size() < slots.size()) tile->Place().SetPosition(slots[tray.size()]);
    tray.push_back(*tile);
    tile->SetCollected();
  }
}

TileItem* TileGenerator::SpawnTileObject(std::shared_ptr<TileItemData> data, Spawning how) {
  // Where the cell lies on the board.
  float step = layout_.Size.x / (2 * float(layout_.Columns));
  bool isCreatorMode = MorvelBase::IsScene(SceneName::LevelCreatorScene);
  float factor = isCreatorMode ? 1 : 2 * step / 0.98416608f;
  // A reference into the shared record, so the position worked out here is stored with the tile's
  // data.
  GridData& cell = data->GridData;
  // Neighbouring cells are half a column apart. With a width of 8 and 8 columns the step is 0.5: X
  // 0 lies at -3.5, X 1 at -3 and X 14 at 3.5. Y runs downwards, so row 0 is at the top.
  cell.TransformPosition = {step - layout_.Size.x / 2 + float(cell.X) * step,
                            factor * layout_.Size.y / 2 - step + 0.5f - float(cell.Y) * step};

  TileItem& original = isCreatorMode ? *LevelCreatorTile : *DefaultTileTemplate;
  Object* object = ObjectPooler->Generate(original.Owner(), cell.TransformPosition);
  // RestoreTray skips a tile that couldn't be had, and SpawnPhase goes on with the next.
  if (!object) return nullptr;
  object->SetParent(&TileHolder());
  TileItem& tile = *object->Get<TileItem>();
  tile.SetSortingOrder(layout_.GridCount, data->Layer, cell);
  tile.Initialize({.Data = data,
                   .Key = KeyOf(*data, how.Index),
                   .Index = how.Index,
                   .Scale = *TileScale,
                   .IsCreatorMode = isCreatorMode,
                   .Last = how.Last,
                   .MaskedFromStart = how.InitialMask,
                   .Ratio = Ratio});
  spawned_.push_back(tile);
  tiles_[{data->Phase, data->Layer}].push_back(tile);
  // Raised last, when the tile is set up and on both lists, so that listeners can look it up.
  EventBus<CommonEvents::TileGenerated>::Raise({.TileItem = &tile});
  return &tile;
}

float TileGenerator::CalculateTileAreaRatio(const Records& tiles) {
  // In cells. The smallest board is as large as one of 13 by 18.
  std::int32_t maxX = 0, maxY = 0, minX = 22, minY = 22;
  // An empty list leaves the greatest below the smallest; the lower limits of 13 and 18 catch that
  // and give 18 / 29.
  for (const std::shared_ptr<TileItemData>& tile : tiles) {
    maxX = std::max(maxX, tile->GridData.X);
    minX = std::min(minX, tile->GridData.X);
    maxY = std::max(maxY, tile->GridData.Y);
    minY = std::min(minY, tile->GridData.Y);
  }
  // The tighter direction decides. Tiles over 16 columns and 20 rows give 16 / 23 = 0.696 and 20 /
  // 29 = 0.690, so 0.696. It doesn't fall below 18 / 29, about 0.62.
  return std::max(float(std::max(maxX - minX + 1, 13)) / 23, float(std::max(maxY - minY + 1, 18)) / 29);
}

float TileGenerator::CalculateTileAreaRatio(const TileList& tiles) {
  Records records;
  for (const Ref<TileItem>& tile : tiles) records.push_back(tile->TileItemData);
  return CalculateTileAreaRatio(records);
}

// What lies on the board.

TileList TileGenerator::GetTileItemsOfPhase(std::int32_t phase) const {
  TileList all;
  // The shelves are sorted by phase and then layer, so those of one phase follow each other and
  // the tiles come out from the lowest layer up.
  for (auto shelf = tiles_.lower_bound({phase, 0}); shelf != tiles_.end() && shelf->first.first == phase; ++shelf) {
    all.insert(all.end(), shelf->second.begin(), shelf->second.end());
  }
  return all;
}

TileList TileGenerator::GetTileItemsOfCurrentPhase() const {
  return layout_.Level ? GetTileItemsOfPhase(layout_.Level->CurrentPhase) : TileList();
}

// Points into tiles_ itself: changes reach the shelf, and the pointer is void once the shelves are
// cleared. Null if there is no level or no such layer.
TileList* TileGenerator::GetTileItemsOfLayer(std::int32_t layer) {
  auto shelf = layout_.Level ? tiles_.find({layout_.Level->CurrentPhase, layer}) : tiles_.end();
  return shelf == tiles_.end() ? nullptr : &shelf->second;
}

std::int32_t TileGenerator::GetLayerCount() const {
  return layout_.Level ? layout_.Level->GetTotalLayerCount(layout_.Level->CurrentPhase) : 0;
}

TileList* TileGenerator::ShelfOf(const TileItem& tile) {
  if (!tile.TileItemData) return nullptr;
  auto shelf = tiles_.find({tile.TileItemData->Phase, tile.TileItemData->Layer});
  return shelf == tiles_.end() ? nullptr : &shelf->second;
}

void TileGenerator::AddTileToList(TileItem& tile) {
  TileList* shelf = ShelfOf(tile);
  // A tile with ItemId 0 is left out. The shelf isn't searched for the tile first, so a caller
  // must not add one that is still there.
  if (shelf && tile.ItemId() != 0) shelf->push_back(tile);
}

void TileGenerator::RemoveTileFromList(TileItem& tile) {
  if (TileList* shelf = ShelfOf(tile)) std::erase(*shelf, Ref(tile));
}

TileList TileGenerator::GetSortedTilesOfPhase(std::int32_t id) const {
  TileList found;
  for (const Ref<TileItem>& tile : GetTileItemsOfCurrentPhase()) {
    // id is an ItemId, and 0 takes every kind. The phase is the current one, whatever id says.
    if (id != 0 && tile->ItemId() != id) continue;
    // Behind its equals, since the rules pick in the order of the list too.
    auto isBefore = [](const Ref<TileItem>& a, const Ref<TileItem>& b) { return *a < *b; };
    // upper_bound puts a tile after those that compare equal, which keeps them in shelf order.
    found.insert(std::ranges::upper_bound(found, tile, isBefore), tile);
  }
  if (found.empty()) LogManager::LogWarning("Could not find tile of matching criteria.");
  return found;
}

// Taking away.

void TileGenerator::RemoveTileObject(TileItem& tile, Leave leave) {
  if (!tile.TileItemData) return;
  // Copied, because the event below needs the cell after the tile has been reset.
  GridData cell = tile.TileItemData->GridData;
  // Before the reset, since ShelfOf reads phase and layer from the tile's data.
  RemoveTileFromList(tile);
  if (leave == Leave::Game) {
    std::erase(spawned_, Ref(tile));
    ReturnToPool(tile);
  } else {
    // The tile isn't handed back to the pool and stays in spawned_, so a later ResetTiles still
    // gets hold of it.
    tile.ResetTile(false);
  }
  EventBus<CommonEvents::TileRemoved>::Raise({.GridData = std::make_shared<GridData>(cell)});
}

void TileGenerator::ReturnToPool(TileItem& tile) {
  tile.ResetTile();
  ObjectPooler->DisableObject(tile.Owner());
}

void TileGenerator::RemoveAllTileObjectsOfGrid(TileItem& tile) {
  TileList* shelf = ShelfOf(tile);
  // ShelfOf also gives null for a tile without data, so the data can be read below.
  if (!shelf) return;
  GridData cell = tile.TileItemData->GridData;
  // Goes through a copy, as RemoveTileObject erases from the shelf itself. The tile passed in goes
  // too if it is on the shelf, hence the copy of its cell.
  for (const Ref<TileItem>& other : TileList(*shelf)) {
    if (other->TileItemData->GridData.IsSameGrid(cell)) RemoveTileObject(*other);
  }
}

void TileGenerator::ResetTiles(bool phaseChange) {
  // Also those that are neither on the board nor in the tray: three alike may be on their way out.
  for (const Ref<TileItem>& tile : std::exchange(spawned_, {})) {
    if (!tile) continue;
    // Expects CurrentPhase to be raised already: on the change to phase 2 the tiles of phase 1 go,
    // and those of 2 and 3 stay.
    bool stays = phaseChange && tile->TileItemData->Phase != layout_.Level->CurrentPhase - 1;
    if (stays) {
      // spawned_ was emptied by the exchange, so it can be filled again while the old list is gone
      // through.
      spawned_.push_back(tile);
    } else {
      RemoveTileFromList(*tile);
      ReturnToPool(*tile);
    }
  }
  // On a phase change the shelves are kept, because the tiles of later phases lie on them.
  if (!phaseChange) tiles_.clear();
}

void TileGenerator::DisableTiles() {
  // Goes by the shelves, so tiles in the tray aren't switched off here.
  for (auto& [shelf, tiles] : tiles_) {
    for (const Ref<TileItem>& tile : tiles) tile->Owner().SetActive(false);
  }
}

void TileGenerator::ToggleTileVisibility(std::int32_t currentPhase, std::int32_t currentLayer, bool showUpLayer) {
  // Layer 0 means no choice of layer: the whole phase is shown.
  bool isByLayer = MorvelBase::IsScene(SceneName::LevelCreatorScene) && currentLayer != 0;
  for (auto& [shelf, tiles] : tiles_) {
    auto [phase, layer] = shelf;
    // With layer 2 chosen, layers 1 and 2 are seen and 3 is hidden. With showUpLayer 3 is seen
    // too, and AdjustOpacity is told that it lies above.
    bool isVisible = phase == currentPhase && (!isByLayer || showUpLayer || layer <= currentLayer);
    for (const Ref<TileItem>& tile : tiles) {
      tile->Owner().SetActive(isVisible);
      // Null for a tile that isn't the creator's, which then keeps its look.
      auto* editorTile = dynamic_cast<quillon::LevelCreatorTile*>(tile.Get());
      if (isByLayer && editorTile) editorTile->AdjustOpacity(layer > currentLayer);
    }
  }
}

}  // namespace quillon
