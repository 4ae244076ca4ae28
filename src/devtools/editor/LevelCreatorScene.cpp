/*
 * Runs the level editor: clicks, keys and events become changes to the open level's records and to
 * the tile objects that show them, and both have to be changed together. The selection, the groups
 * and tiles_ refer to those objects, so they are emptied before the objects are replaced. Reopen,
 * ShowLoaded and GoTo all end in LayOut, which builds the tiles anew from records. OnStep hands
 * the state to the history and to OpenDraft while no touch is down, which is what undoing and
 * reopening live on.
 */
#include "devtools/editor/LevelCreatorScene.h"

#include <ranges>

#include "app/content/ContentDownloader.h"
#include "config/RemoteValues.h"
#include "config/models/shop/VeskShopConfig.h"
#include "data/Game.h"
#include "data/levels/LevelProblems.h"
#include "data/persistence/DesignedLevels.h"
#include "devtools/debug/DebugEntry.h"
#include "devtools/debug/DebugPanel.h"
#include "devtools/editor/DesignersInput.h"
#include "devtools/editor/LevelCreatorSpriteManager.h"
#include "devtools/editor/StatusLine.h"
#include "devtools/editor/views/LevelCreatorBottomView.h"
#include "devtools/editor/views/LevelCreatorGameView.h"
#include "engine/system/Input.h"
#include "engine/ui/controls/InputField.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsDate.h"
#include "framework/widgets/MorvelClickableManager.h"
#include "gameplay/board/LevelCreatorTile.h"
#include "gameplay/board/TileGenerator.h"
#include "services/MediationSDKController.h"

namespace quillon {

void LevelCreatorScene::OnStarted() {
  GameSceneController::OnStarted();
  // A click on a tile also reaches the grid point under it. The handler for clicked tiles counts
  // on that.
  MorvelBase::Instance()->Owner().Get<MorvelClickableManager>()->AllowPassThrough = true;
  gameView_ = dynamic_cast<LevelCreatorGameView*>(GameView.Get());
  if (!gameView_) return LogManager::LogWarning("GameView is of the wrong type.");

  // The editor may have been opened in the middle of a level or a tutorial.
  EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true, .Tutorial = true});
  CloseLevel();
  CollectTileSets();
  TileGenerator->Place().SetPosition({});
  if (MediationSDKController* ads = MediationSDKController::Instance()) ads->HideBanner();
  Reopen();
}

// The level.

bool LevelCreatorScene::HasOpenLevel() {
  // During a test the editor's level counts as open, although another scene is running.
  return IsTesting() || (MorvelBase::IsScene(SceneName::LevelCreatorScene) && Level());
}

// Phases count from 1, so entry 0 belongs to phase 1.
static std::vector<std::int32_t> LayersOfPhases(const LevelCreateData& level) {
  std::vector<std::int32_t> layers;
  for (std::int32_t phase = 1; phase <= level.GetTotalPhaseCount(); phase++)
    layers.push_back(level.GetTotalLayerCount(phase));
  return layers;
}

Task<> LevelCreatorScene::ReturnFromTest() {
  // The flag is asked after the wait, since it may have changed by then.
  co_await Until([] { return MorvelBase::IsInputActive(); });
  if (IsTesting()) MorvelBase::Instance()->LoadScene(SceneName::LevelCreatorScene);
}

/// What was open when the designer left, to be tested or for any other reason.
Task<> LevelCreatorScene::Reopen() {
  *isTesting_ = false;
  co_await NextFrame().Under(LifeToken());  // the desk's camera tells how large tiles are
  std::optional<Draft> draft = OpenDraft::Find();
  if (!draft) co_return;
  // The layers and the number are read here because the draft is moved away below.
  const std::vector<std::int32_t> layers = LayersOfPhases(draft->Level);
  const std::int32_t number = draft->Level.LevelData->Level;
  // Opens an empty level with the same phases and layers first, as if the designer had asked for
  // it. This sets up the grid and its points; the draft is then laid out in its place.
  EventBus<Events::ClickActionInitialize>::Raise({number, std::int32_t(layers.size()), AsEventList(layers)});
  co_await LayOut(std::move(*draft));
  if (!IsObjectDestroyed()) {
    StatusLine::Tell(JoinText("Level ", number, " is as you left it, on layer ", Level()->CurrentLayer, "."));
  }
}

void LevelCreatorScene::OnEvent(Events::ClickActionInitialize e) {
  *CurrentLevelData =
      std::make_shared<LevelCreateData>(LevelCreateData::Instantiate(e.Level, e.Phase, *e.LayersOfPhases));
  InitializeGrids(GridGenerator::Points::Tappable);
  InitializeTiles();
  SendLevelDataUpdate();
  GridGenerator->ArrangeClickablePoints(true);
  StatusLine::Tell(
      HasDesign(e.Level)
          ? JoinText("A designer has saved a level ", e.Level, " already: Load brings it. This one is empty.")
          : JoinText("Level ", e.Level, " is empty. Load brings the one that the game has."));
}

void LevelCreatorScene::SendLevelDataUpdate() {
  GameSceneController::SendLevelDataUpdate();
  EventBus<Events::LevelDataUpdate>::Raise({*CurrentLevelData});
}

void LevelCreatorScene::ClickActionDetails() {
  if (Level()) EventBus<Events::ClickActionDetails>::Raise({*CurrentLevelData});
}

void LevelCreatorScene::OnEvent(Events::LoadCreator) {
  if (!Level()) return;
  const std::int32_t tiles = Level()->GetTotalTileDataCount();
  // An empty level has nothing to lose and is loaded over at once. Otherwise the first click only
  // asks.
  if (tiles == 0 || StatusLine::Confirm(JoinText("Click again to load over the ", tiles, " tiles that lie here."))) {
    Load();
  }
}

Task<> LevelCreatorScene::Load() {
  const std::int32_t number = Level()->LevelData->Level;
  try {
    const std::int32_t dropped = co_await SaveManager::LoadWithCreatorPreData(*CurrentLevelData);
    if (dropped == 0) {
      // If the current layer holds as many tiles as the whole level, there is nothing higher up to
      // point to.
      const bool isAllShown = Level()->GetTotalTileDataCount() == std::ssize(Level()->GetCurrentLayerData()->TileItems);
      co_return StatusLine::Tell(
          JoinText("Level ", number, " is loaded.", isAllShown ? "" : " Turn the wheel to see its higher layers."));
    }
    StatusLine::Warn(JoinText("Level ", number, " is loaded without ", dropped,
                              " tiles: it has more phases or layers than were asked for."));
  } catch (const std::exception& error) {
    StatusLine::Warn(JoinText("Load failed ", error.what()));
  }
}

Task<> LevelCreatorScene::ShowLoaded(std::shared_ptr<LevelCreateData> level) {
  InputBlock block;
  level->CurrentPhase = level->CurrentLayer = 1;
  co_await LayOut(level);
  if (IsObjectDestroyed()) co_return;
  // Groups are saved as keys, which can be matched with tiles only once these exist. LayOut has
  // also just emptied groups_, so loading them any earlier would be undone.
  LoadGroups(AllTiles());
  co_await Seconds(0.2);
  block.Release();
}

Task<> LevelCreatorScene::GoTo(std::optional<Draft> draft, std::string complaint) {
  if (!draft) co_return StatusLine::Tell(complaint);
  LevelCreateData level = *Level();  // what was typed beside the tiles stays
  level.LevelData->PhaseList = std::move(draft->Level.LevelData->PhaseList);
  level.CurrentPhase = draft->Level.CurrentPhase;
  level.CurrentLayer = draft->Level.CurrentLayer;
  // The time stamp goes back and forth with the tiles, as Save hands it to KeepDesign. It has to
  // be that of the draft, not that of the level it replaces.
  level.CreationTimeStamp = draft->Level.CreationTimeStamp;
  co_await LayOut({std::move(level), std::move(draft->Groups)});
  if (!IsObjectDestroyed()) StatusLine::Clear();
}

Task<> LevelCreatorScene::LayOut(Draft draft) {
  InputBlock block;
  co_await LayOut(std::make_shared<LevelCreateData>(std::move(draft.Level)));
  if (IsObjectDestroyed()) co_return;
  // Has to follow the other LayOut, which clears groups_ and makes the tiles that the keys are
  // matched with.
  groups_.AddFromKeys(draft.Groups, AllTiles());
  EventBus<Events::GroupsUpdated>::Raise({AsEventList(groups_.Names())});
  block.Release();
}

Task<> LevelCreatorScene::LayOut(std::shared_ptr<LevelCreateData> level) {
  *CurrentLevelData = level;
  // The references go before the tiles do: once ResetTiles has run, a selection or group left over
  // could point to a tile used for something else. The update is sent last, when there are tiles
  // to show.
  ForgetTiles();
  TileGenerator->ResetTiles(/*phaseChange=*/false);
  co_await InitializeTiles();
  if (!IsObjectDestroyed()) SendLevelDataUpdate();
}

TileList LevelCreatorScene::AllTiles() const {
  TileList tiles;
  for (std::int32_t phase = 1; phase <= Level()->GetTotalPhaseCount(); phase++) {
    std::ranges::copy(TileGenerator->GetTileItemsOfPhase(phase), std::back_inserter(tiles));
  }
  return tiles;
}

/// With the first things that `levels check` would find in it.
static void TellOfSaving(const LevelCreateData& level, const std::string& keptIn) {
  const std::string kept = DescribeKept(keptIn);
  const std::vector<LevelProblem> flaws = FindLevelProblems(level);
  if (flaws.empty()) return StatusLine::Tell(JoinText("Level ", level.LevelData->Level, " is saved.", kept));
  // With five flaws, three are spelled out and the text ends in "; and 2 more". A flaw without a
  // place is told of the level itself, as "it".
  constexpr std::size_t mostNamed = 3;
  std::string findings;
  for (const LevelProblem& flaw : flaws | std::views::take(mostNamed)) {
    findings += JoinText(findings.empty() ? "" : "; ", flaw.Place.empty() ? "it" : flaw.Place, " ", flaw.Text);
  }
  if (flaws.size() > mostNamed) findings += JoinText("; and ", flaws.size() - mostNamed, " more");
  StatusLine::Warn(JoinText("Level ", level.LevelData->Level, " is saved, but ", findings, ".", kept));
}

Task<> LevelCreatorScene::Save(Events::ClickActionSaveLevel settings) {
  // This share of its own keeps the level alive over the waits and while the scene is being
  // closed.
  const std::shared_ptr<LevelCreateData> level = *CurrentLevelData;
  if (!level) co_return;
  // With custom ids there must be at least one guaranteed set. Without them each phase needs its
  // own count of faces: three phases with two counts are refused. This is checked before anything
  // is written to the level.
  if (settings.UseCustomItemIds ? settings.GuaranteedItemSets->empty()
                                : std::ssize(*settings.TotalItemCounts) < level->GetTotalPhaseCount()) {
    co_return StatusLine::Warn("Not saved: it needs faces for each phase, or guaranteed sets with custom ids.");
  }
  const std::int32_t number = level->LevelData->Level;
  WriteSettings(*level, settings);
  const auto saved = std::make_shared<LevelCreateData>(WithoutSpareLayers(*level));
  // Only the record to be saved gets the new time. The open level takes it over after the write
  // has succeeded, so a failed save leaves it with the old one.
  saved->CreationTimeStamp = UtilsDate::CurrentSecondUtc();
  // A reward below 1 means that none was chosen, and the usual one for the level's type is saved.
  if (settings.RewardCoin < 1)
    saved->LevelData->LevelCoin = PlayedGame().GameData->LevelTypeCoinRewards.At(settings.Type);
  std::string keptIn, complaint = JoinText("Saving level ", number, " failed: ");
  try {
    InputBlock block(InputBlock::Prioritized);
    // Must come before the write, which replaces the file, and needs the old time stamp, which is
    // overwritten after it.
    keptIn = KeepDesign(number, "", level->CreationTimeStamp);
    co_await SaveManager::SaveCreatorData(saved, "");
    level->CreationTimeStamp = saved->CreationTimeStamp;  // the next save replaces this one
    block.Release();
    if (IsObjectDestroyed()) co_return;
    // From here on the level itself is written, so an exception can only concern the groups. The
    // editor then stays open with the level in it.
    complaint = JoinText("Level ", number, " is saved, but not its groups: ");
    SaveGroups();
  } catch (const std::exception& error) {
    co_return StatusLine::Warn(complaint + error.what());
  }

  OpenDraft::Forget();
  // Only a test leaves a draft behind, for Reopen to find afterwards. It is taken before
  // CloseLevel, which empties the groups and resets the level.
  if (settings.PlayMode) OpenDraft::Keep({*level, groups_.ToKeys(*level)});
  gameView_->ShowStartControls();
  CloseLevel();
  // Comes after CloseLevel, which clears the status line.
  TellOfSaving(*saved, keptIn);
  if (!settings.PlayMode) co_return;
  *isTesting_ = true;
  OpenDebugLevel(number, OpenedFrom::LevelCreator);
}

/// Tiles that go back to the pool will soon be others.
void LevelCreatorScene::ForgetTiles() {
  // Emptying the lists isn't enough: the views hold tiles from earlier events, so each is sent an
  // empty or refreshed list as well.
  selectedTiles_.clear();
  tiles_.Clear();
  groups_.Clear();
  RefreshTileIdView();
  EventBus<Events::GroupsUpdated>::Raise({});
  SelectNothing();
}

void LevelCreatorScene::OnEvent(Events::ResetCreatorGrids) {
  if (!Level()) return;
  const TileList tiles = TileGenerator->GetTileItemsOfPhase(Level()->CurrentPhase);
  if (!tiles.empty() &&
      !StatusLine::Confirm(JoinText("Click again to clear all of phase ", Level()->CurrentPhase, ".")))
    return;
  // Records the state right before the clearing. What was changed since the last step without a
  // touch would otherwise be undone together with it.
  NoteChanges();
  DeleteAll(tiles);
  ForgetTiles();
}

void LevelCreatorScene::OnEvent(Events::CancelCreator) {
  // A level without tiles can still hold work: if all were deleted, the history could bring them
  // back.
  const bool hasWork = Level() && (Level()->GetTotalTileDataCount() > 0 || history_.HasPast());
  if (hasWork && !StatusLine::Confirm("Click again to close the level. What isn't saved is lost.")) return;
  // Without this, Reopen would bring the closed level back the next time the editor starts.
  OpenDraft::Forget();
  CloseLevel();
}

void LevelCreatorScene::CloseLevel() {
  ForgetTiles();
  // Undo must not lead from the next level into this one.
  history_.Clear();
  StatusLine::Clear();
  pendingRectangle_.reset();
  ResetScene(/*resetData=*/true, /*phaseChange=*/false, /*restart=*/false);
  EventBus<Events::ResetLevelCreator>::Raise({});
}

// Phases and layers.

void LevelCreatorScene::ChangePhase(std::int32_t by) {
  if (!Level()) return;
  SelectNothing();
  Level()->SetCurrentPhase(Level()->CurrentPhase + by);
  Level()->SetCurrentLayer(1);
  // The arrows move a phase only after it has been centred, and the new one has not been yet.
  centered_ = false;
  SendLevelDataUpdate();
}

void LevelCreatorScene::TellWhereToSave() {
  if (!Level()) return;
  // Names the top layer of the last phase. The phase itself is mentioned only if there is more
  // than one.
  const std::int32_t phase = Level()->GetTotalPhaseCount();
  const std::string ofPhase = phase == 1 ? "" : JoinText(" of phase ", phase);
  StatusLine::Tell(JoinText("A level is saved from its last layer: turn the wheel up to layer ",
                            Level()->GetTotalLayerCount(phase), ofPhase, "."));
}

void LevelCreatorScene::ChangeLayer(std::int32_t by) {
  if (!Level()) return;
  SelectNothing();  // it would be changed without being seen
  Level()->SetCurrentLayer(Level()->CurrentLayer + by);
  SendLevelDataUpdate();
}

void LevelCreatorScene::OnEvent(Events::ShowDisplayToggled e) {
  if (Level()) TileGenerator->ToggleTileVisibility(Level()->CurrentPhase, Level()->CurrentLayer, e.UpLayers);
}

void LevelCreatorScene::OnEvent(Events::ClickActionPointsButton) {
  if (Level()) GridGenerator->FlipClickablePoints();
}

// Placing, selecting and deleting.

void LevelCreatorScene::OnEvent(Events::CreateGrid e) {
  // Nothing is placed yet. The size, counted in tiles, waits for the next accepted point; Escape
  // or closing the level drops it.
  pendingRectangle_ = GridStep{e.X, e.Y};
  StatusLine::Tell(JoinText("Click the point for the upper left tile of ", e.X, " x ", e.Y, "."));
}

void LevelCreatorScene::OnEvent(Events::ClickActionGridPoint e) {
  if (!pendingRectangle_) return GenerateTile(*e.GridData);
  // A refused point leaves the rectangle pending, so the designer can try another one.
  if (GenerateRectangle(*e.GridData, *pendingRectangle_)) pendingRectangle_.reset();
}

bool LevelCreatorScene::TakesTiles() const {
  // The first point stands for all of them, so there has to be at least one whenever a level is
  // open.
  return Level() && GridGenerator->PointParent->Children().front()->IsActive();
}

bool LevelCreatorScene::IsOnGrid(const GridData& cell) const {
  // The last entry of Grids is taken as the far corner, with the highest X and Y. Grids must not
  // be empty.
  return cell.X >= 0 && cell.X <= Grids.back().X && cell.Y >= 0 && cell.Y <= Grids.back().Y;
}

bool LevelCreatorScene::IsFree(const GridData& cell) const {
  const LayerData* layer = Level() ? Level()->GetCurrentLayerData() : nullptr;
  // Without a level or layer no cell is free. The layer is asked only about cells that lie on the
  // grid.
  return layer && IsOnGrid(cell) && layer->IsValidPositionForSpawn(cell.X, cell.Y);
}

std::optional<GridData> LevelCreatorScene::FindCellInTheWay(const GridData& corner, GridStep size) const {
  for (std::int32_t column = 0; column < size.X; column++) {
    for (std::int32_t row = 0; row < size.Y; row++) {
      // A tile is two cells wide and high, so neighbours are 2 apart. A corner at 4, 6 and a size
      // of 3 x 2 give the columns 4, 6 and 8 and the rows 6 and 8. The first cell that isn't free
      // is returned, going down each column.
      if (const GridData cell{.X = corner.X + 2 * column, .Y = corner.Y + 2 * row}; !IsFree(cell)) return cell;
    }
  }
  return {};
}

void LevelCreatorScene::GenerateTile(const GridData& cell) {
  if (!IsFree(cell)) {
    return StatusLine::Warn("You can not create a tile on this grid, it intersects with another tile.");
  }
  const auto tile = std::make_shared<TileItemData>(
      TileItemData{.GridData = cell, .Layer = Level()->CurrentLayer, .Phase = Level()->CurrentPhase});
  // The record goes into the level and the object is made from the same record, so that later
  // changes through the tile reach the level.
  Level()->AddTileItem(tile);
  TileGenerator->SpawnTileObject(tile, {.Index = 0});
  SelectNothing();
  StatusLine::Clear();
}

/// Whole or not at all. Where it has no room, it waits for another point.
bool LevelCreatorScene::GenerateRectangle(const GridData& corner, GridStep size) {
  if (!IsFree(corner)) {
    StatusLine::Warn("You cannot create a tile on this grid, it intersects with another tile.");
    return false;
  }
  if (const std::optional<GridData> cell = FindCellInTheWay(corner, size)) {
    StatusLine::Warn(JoinText("Tile at (", cell->X, ", ", cell->Y, ") cannot be created."));
    return false;
  }
  // All cells have been checked, and tiles 2 apart don't overlap, so GenerateTile refuses none of
  // them here.
  for (std::int32_t column = 0; column < size.X; column++) {
    for (std::int32_t row = 0; row < size.Y; row++) GenerateTile({.X = corner.X + 2 * column, .Y = corner.Y + 2 * row});
  }
  return true;
}

void LevelCreatorScene::OnEvent(Events::ClickActionTileItem e) {
  if (!Level() || !e.TileItem || !e.TileItem->TileItemData) return;
  if (const std::int32_t layer = e.TileItem->TileItemData->Layer; layer != Level()->CurrentLayer) {
    // A left click while the points are shown is meant to put a tile above a lower one, so it
    // counts as no miss. Other misses are only noted, because the same click may still hit a tile
    // of the current layer.
    const bool isPlacing = e.ClickType == ClickType::LEFT && TakesTiles();
    if (!isPlacing) missedLayer_ = std::max(missedLayer_, layer);
    return;
  }
  hasHitTile_ = true;
  if (pendingRectangle_ && e.ClickType == ClickType::LEFT) return;  // the click was for the rectangle
  StatusLine::Clear();  // the point under the tile has heard the click too, and refused it
  if (e.ClickType == ClickType::RIGHT) {
    Delete(*e.TileItem);
    return SelectNothing();
  }
  if (e.ClickType == ClickType::LEFT) selectedTiles_.clear();
  // After a left click the selection is already empty, so nothing is erased and the tile becomes
  // the only one selected. Any other click that gets here toggles: a second one on the tile takes
  // it out of the selection and out of its groups.
  if (std::erase(selectedTiles_, e.TileItem) > 0) {
    groups_.Dismiss(*e.TileItem);
  } else {
    selectedTiles_.push_back(e.TileItem);
  }
  selectedTiles_.empty() ? SelectNothing() : AnnounceSelection(selectedTiles_.back());
}

void LevelCreatorScene::TellOfMissedClick() {
  const std::int32_t layer = std::exchange(missedLayer_, 0);
  // The flag stands first so that it is reset in every step, even if no layer was missed. Swapped,
  // a hit could silence the message for a later click.
  if (std::exchange(hasHitTile_, false) || layer == 0) return;
  StatusLine::Tell(JoinText("That tile lies on layer ", layer, ", and you are on ", Level()->CurrentLayer,
                            ". Turn the wheel to get there."));
}

void LevelCreatorScene::RemoveLayer() {
  const TileList* layer = Level() ? TileGenerator->GetTileItemsOfLayer(Level()->CurrentLayer) : nullptr;
  if (!layer || layer->empty()) return;
  if (!StatusLine::Confirm(JoinText("Click again to clear layer ", Level()->CurrentLayer, "."))) return;
  NoteChanges();
  DeleteAll(*layer);
}

// Takes the list by value on purpose. Delete clears selectedTiles_ and removes tiles from the
// generator, and callers pass those very lists, which would change under the loop.
void LevelCreatorScene::DeleteAll(TileList tiles) {
  for (const Ref<TileItem>& tile : tiles) Delete(*tile);
  SelectNothing();
}

// A tile at 4, 6 on layer 2 gets "4_6_2". The key follows the position, so whoever moves tiles has
// to register them again.
static std::string PositionKeyOf(const TileItem& tile) {
  const TileItemData& data = *tile.TileItemData;
  return JoinText(data.GridData.X, "_", data.GridData.Y, "_", data.Layer);
}

void LevelCreatorScene::Delete(TileItem& tile) {
  // Holds on to the record, which is still needed while the level and the generator let go of it.
  const std::shared_ptr<TileItemData> data = tile.TileItemData;
  if (!data) return;  // it went with another on its cell
  if (tiles_.Remove(PositionKeyOf(tile))) RefreshTileIdView();
  selectedTiles_.clear();
  groups_.Dismiss(tile);
  Level()->RemoveAllTileItemsOfGrid(*data);
  TileGenerator->RemoveAllTileObjectsOfGrid(tile);
}

/// The controls show what this one of the selected tiles is, and change them all.
void LevelCreatorScene::AnnounceSelection(Ref<TileItem> tile) const {
  EventBus<Events::TileSelected>::Raise({tile, AsEventList(selectedTiles_)});
}

void LevelCreatorScene::SelectNothing() {
  selectedTiles_.clear();
  EventBus<Events::TileSelected>::Raise({});
}

// The tiles whose ids are counted.

void LevelCreatorScene::OnEvent(CommonEvents::TileGenerated e) {
  if (tiles_.ContainsKey(PositionKeyOf(*e.TileItem))) return;
  Register({e.TileItem});
  RefreshTileIdView();
}

void LevelCreatorScene::Register(const TileList& tiles) {
  for (const Ref<TileItem>& tile : tiles) {
    if (!tile->TileItemData) continue;
    // The first tile registered for a key stays. The view isn't told here, so callers refresh it
    // where the shown ids may have changed.
    if (const std::string key = PositionKeyOf(*tile); !tiles_.ContainsKey(key)) tiles_.Add(key, tile);
  }
}

void LevelCreatorScene::RefreshTileIdView() const {
  EventBus<Events::RefreshTileIdView>::Raise({AsEventList(tiles_.Values())});
}

// Faces and kinds.

static void ShowChange(TileItem& tile) {
  if (auto* shown = dynamic_cast<LevelCreatorTile*>(&tile)) shown->SetLevelCreatorDisplay();
}

void LevelCreatorScene::OnEvent(Events::SetSelectedTileId e) {
  if (!e.SelectedTiles || e.SelectedTiles->empty()) return;
  // Read before the loop: a wrong input throws before any tile has been changed.
  const std::int32_t id = ReadTypedNumber(IdField, e.Input);
  for (const Ref<TileItem>& tile : *e.SelectedTiles) {
    tile->TileItemData->ItemId = id;
    ShowChange(*tile);
    StatusLine::Tell(JoinText("Id: ", id));
  }
  RefreshTileIdView();
}

void LevelCreatorScene::OnEvent(Events::SetSelectedTileType e) {
  const bool isTether = e.SelectedType == TileType::TetheredTile;
  if (!e.SelectedTiles || (isTether && e.SelectedTiles->size() == 1)) return;
  for (const Ref<TileItem>& tile : *e.SelectedTiles) {
    for (const Ref<TileItem>& other : *e.SelectedTiles) {
      if (!isTether || other == tile) continue;
      const TileItemData& end = *other->TileItemData;
      // Each tile is tied to all the others. Two tiles get one tether each; three get two each,
      // which FindingsBeforeSaving reports. A single tile has nothing to be tied to and is turned
      // away above.
      tile->TileItemData->TetheredItems.push_back({end.GridData.X, end.GridData.Y, end.Layer});
    }
    tile->TileItemData->Type = e.SelectedType;
    ShowChange(*tile);
    StatusLine::Tell(JoinText("Type: ", EnumName(e.SelectedType)));
  }
}

Task<std::shared_ptr<TileData>> LevelCreatorScene::GetTileSet(std::int32_t index) {
  const Ref<ContentDownloader> downloader = ContentDownloader::Instance();
  try {
    if (downloader && co_await downloader->CheckAndDownloadTileSet(index))
      co_return downloader->GetTileSetContent(index);
  } catch (const std::exception& error) {
    // A set that can't be fetched is logged and comes back as null, so that the caller can go on
    // with the next one.
    LogManager::LogWarning(error.what());
  }
  co_return nullptr;
}

Task<> LevelCreatorScene::CollectTileSets() {
  const auto config = Remote<VeskCosmeticConfig>();
  // The original set goes in before the first wait, so it heads the list and is there even if no
  // other can be had. The dropdown is filled once, after the last set.
  availableTileSetData_.push_back(PlayedGame().OriginalTileData.Shared());
  for (const VeskCosmeticItemModel& package : config->ShopCosmeticPackages) {
    const std::shared_ptr<TileData> set = co_await GetTileSet(package.TileSetIndex);
    if (IsObjectDestroyed()) co_return;
    if (set) availableTileSetData_.push_back(set);
  }
  EventBus<Events::InitializeTileSetDropdown>::Raise({AsEventList(availableTileSetData_)});
}

void LevelCreatorScene::OnEvent(Events::TileSetSelected e) {
  const auto set = std::ranges::find_if(
      availableTileSetData_, [&](const auto& one) { return EqualIgnoringCase(one->SetName, e.TileSetName); });
  // Only a bare pointer is passed on; the set stays alive because availableTileSetData_ holds it.
  // An unknown name leaves the faces as they are.
  if (set != availableTileSetData_.end()) LevelCreatorSpriteManager::SetIdSpriteList(set->get());
  EventBus<Events::ChangeSelectionButtons>::Raise({});
  SelectNothing();
}

// Groups.

void LevelCreatorScene::OnEvent(Events::GroupSelected e) {
  SelectNothing();
  const TileList* group = groups_.Find(e.GroupName);
  if (e.GroupName == NoGroup || !group || group->empty()) return;
  // Has to come before the selection is filled, because changing phase or layer empties it. Of the
  // group, only tiles that are then active get selected.
  Show(*group);
  std::ranges::copy_if(*group, std::back_inserter(selectedTiles_),
                       [](const Ref<TileItem>& tile) { return tile->IsActive(); });
  for (const Ref<TileItem>& tile : selectedTiles_) AnnounceSelection(tile);
}

/// Goes to the phase of the first tile, and up until all of them can be seen.
void LevelCreatorScene::Show(const TileList& tiles) {
  const std::int32_t phase = tiles.front()->TileItemData->Phase;
  // Within the same phase it starts from the current layer, so it never goes down. ChangePhase
  // leads to layer 1, so another phase starts there: from phase 1, a group on layers 1 and 4 of
  // phase 2 takes a step of 1 in phases, then one of 3 in layers. Tiles of other phases are left
  // out.
  std::int32_t layer = Level()->CurrentPhase == phase ? Level()->CurrentLayer : 1;
  for (const Ref<TileItem>& tile : tiles) {
    if (tile->TileItemData->Phase == phase) layer = std::max(layer, tile->TileItemData->Layer);
  }
  if (phase != Level()->CurrentPhase) ChangePhase(phase - Level()->CurrentPhase);
  if (layer != Level()->CurrentLayer) ChangeLayer(layer - Level()->CurrentLayer);
}

void LevelCreatorScene::OnEvent(Events::UpdateGroupTiles e) {
  TileList* group = groups_.Find(e.GroupName);
  // An unknown name is ignored. For a known one the selection replaces the old tiles, so an empty
  // selection empties the group.
  if (!group) return;
  *group = selectedTiles_;
  StatusLine::Tell(JoinText(e.GroupName, " has ", group->size(), " tiles."));
}

void LevelCreatorScene::SaveGroups() const {
  SaveManager::SaveLevelCreatorGroups(groups_.ToKeys(*Level()), Level()->LevelData->Level);
}

void LevelCreatorScene::LoadGroups(const TileList& tiles) {
  groups_.AddFromKeys(SaveManager::LoadLevelCreatorSpecificLevelGroup(Level()->LevelData->Level), tiles);
  EventBus<Events::GroupsUpdated>::Raise({AsEventList(groups_.Names())});
}

// Keys and wheel.

void LevelCreatorScene::OnStep() {
  // While input is blocked, as during LayOut, nothing is noted. A level that is only half laid out
  // would otherwise enter the history as a change.
  if (!Level() || !MorvelBase::IsInputActive()) return;
  // All that one stroke of the mouse does is undone together.
  if (Input::Touches().empty()) NoteChanges();
  if (PopupManager::IsAnyPopupActive() || DebugPanel::IsOpen()) return;
  TellOfMissedClick();
  TurnLayerByWheel();
  if (!InputField::IsAnyFocused()) ReadKeys();
}

void LevelCreatorScene::NoteChanges() {
  // Runs in every step without a touch. The history ignores a draft with the same tiles and
  // groups, but OpenDraft gets each one, so it also knows the current phase and layer.
  const Draft draft{*Level(), groups_.ToKeys(*Level())};
  history_.Notice(draft);
  OpenDraft::Keep(draft);
}

void LevelCreatorScene::TurnLayerByWheel() {
  // Adds up parts of a notch: three turns of 0.4 make 1.2, which is one layer, and 0.2 stays for
  // the next turn.
  wheel_ += Input::Wheel().y;
  const auto steps = std::int32_t(wheel_);
  if (steps == 0) return;
  wheel_ -= float(steps);
  const std::int32_t layer = Level()->CurrentLayer, top = Level()->GetTotalLayerCount(Level()->CurrentPhase);
  // On layer 2 of 5, seven steps up are cut to 5 - 2 = 3. At either end the change is 0, which
  // still empties the selection.
  ChangeLayer(std::clamp(layer + steps, 1, top) - layer);
}

void LevelCreatorScene::ReadKeys() {
  // One key is handled per step, and the first match wins. With Shift held the undo key goes
  // forward instead.
  if (Input::WentDown(Key::Undo)) return Input::IsHeld(Key::Shift) ? Redo() : Undo();
  if (Input::WentDown(Key::Restart)) return StatusLine::Tell("Save or close the level before the game starts anew.");
  if (Input::WentDown(Key::Redo)) return Redo();
  if (Input::WentDown(Key::Delete)) return DeleteAll(selectedTiles_);
  if (Input::WentDown(Key::Escape)) {
    pendingRectangle_.reset();
    StatusLine::Clear();
    return gameView_->LevelCreatorBottomView->ClickActionSelectNothing();
  }
  // Y grows downwards on the grid, so Up is -1.
  constexpr std::pair<Key, GridStep> arrows[] = {
      {Key::Down, {0, 1}}, {Key::Left, {-1, 0}}, {Key::Up, {0, -1}}, {Key::Right, {1, 0}}};
  for (const auto& [key, step] : arrows) {
    if (Input::WentDown(key) && !centered_ && !centering_)
      StatusLine::Tell("Centre the phase, then the arrows move it.");
    // A held arrow repeats, but only once the pause of the last move is over. Of two held arrows
    // the first in the table gets its turn, as Move sets processingMove_ before it waits.
    if (centered_ && !processingMove_ && (Input::IsHeld(key) || Input::WentDown(key))) Move(step);
  }
}

// Moving.

static constexpr double PauseAfterMove = 0.25;

/// The selection, or else the whole phase.
Task<> LevelCreatorScene::Move(GridStep step) {
  InputBlock block;
  processingMove_ = true;
  const TileList moved = selectedTiles_.empty() ? TileGenerator->GetTileItemsOfCurrentPhase() : selectedTiles_;
  TileRecords records;
  for (const Ref<TileItem>& tile : moved) records.push_back(tile->TileItemData);
  // All or nothing: if one tile would leave the grid or hit one that stays, none moves.
  if (CanStep(records, *Level()->GetCurrentPhaseData(), step, Grids.back())) {
    Shift(moved, step);
    // The keys contain the cells, so after a shift the old ones are wrong. The values are copied
    // out before the clearing and registered under their new keys.
    const TileList counted = tiles_.Values();
    tiles_.Clear();
    Register(counted);
  }
  // Input is free again before the pause, which only spaces out repeated moves.
  block.Release();
  co_await Seconds(PauseAfterMove);
  processingMove_ = false;
}

Task<> LevelCreatorScene::Center() {
  // The level is checked first, so a call without one doesn't leave centering_ set. The flag turns
  // away a second call while the first is still waiting.
  if (!Level() || std::exchange(centering_, true)) co_return;
  InputBlock block;
  try {
    if (const GridStep step = StepToCentre(*Level()->GetCurrentPhaseData(), Grids.back()); step != GridStep{}) {
      const TileList phase = TileGenerator->GetTileItemsOfCurrentPhase();
      tiles_.Clear();
      Shift(phase, step);
      Register(phase);
    }
    RefreshTileIdView();
    block.Release();
    co_await Seconds(PauseAfterMove);
  } catch (const std::exception& error) {
    StatusLine::Warn(JoinText("Level centering exception: ", error.what()));
  }
  // Set even if the phase already lay in the middle and nothing was shifted, as this is what lets
  // the arrows work.
  centered_ = true;
  centering_ = false;
}

void LevelCreatorScene::Shift(const TileList& tiles, GridStep step) {
  // A tile spans two cells, so one cell is half its size. The grid's Y points down and the world's
  // up, hence the minus below. Whether the step fits isn't checked here; the callers see to that
  // beforehand.
  const float cell = TileGenerator->GetTileSizeInWorldSpace() / 2;
  for (const Ref<TileItem>& tile : tiles) {
    GridData& place = tile->TileItemData->GridData;
    place = {.X = place.X + step.X, .Y = place.Y + step.Y};
    tile->Place().SetPosition(tile->Place().Position() + Vec3{float(step.X), -float(step.Y), 0} * cell);
  }
  // A second loop, so that all tiles have reached their new cells before the first one settles.
  for (const Ref<TileItem>& tile : tiles) {
    if (auto* shown = dynamic_cast<LevelCreatorTile*>(tile.Get())) shown->Settle(std::int32_t(Grids.size()));
  }
}

}  // namespace quillon
