#pragma once
#include <optional>

#include "devtools/editor/DesignRules.h"
#include "devtools/editor/EditHistory.h"
#include "devtools/editor/TileGroups.h"
#include "events/CommonEvents.h"
#include "events/SceneLevelCreatorEvents.h"
#include "gameplay/board/GameSceneController.h"

namespace quillon {

class LevelCreatorGameView;

/// The level editor. It owns the level that is edited, the selection and the groups, lays tiles on the board, and saves
/// the level into its bundle. It never touches a control: those raise the `SceneLevelCreatorEvents`, and follow them.
class LevelCreatorScene : public GameSceneController,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionInitialize>,
                          public IEventReceiver<SceneLevelCreatorEvents::LoadCreator>,
                          public IEventReceiver<SceneLevelCreatorEvents::CreatorLoaded>,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionSaveLevel>,
                          public IEventReceiver<SceneLevelCreatorEvents::ResetCreatorGrids>,
                          public IEventReceiver<SceneLevelCreatorEvents::CancelCreator>,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionPrevPhase>,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionNextPhase>,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionPrevLayer>,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionNextLayer>,
                          public IEventReceiver<SceneLevelCreatorEvents::ShowDisplayToggled>,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionPointsButton>,
                          public IEventReceiver<SceneLevelCreatorEvents::CreateGrid>,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionGridPoint>,
                          public IEventReceiver<SceneLevelCreatorEvents::ClickActionTileItem>,
                          public IEventReceiver<CommonEvents::TileGenerated>,
                          public IEventReceiver<SceneLevelCreatorEvents::TileIdViewInitialized>,
                          public IEventReceiver<SceneLevelCreatorEvents::SetSelectedTileId>,
                          public IEventReceiver<SceneLevelCreatorEvents::SetSelectedTileType>,
                          public IEventReceiver<SceneLevelCreatorEvents::TileSetSelected>,
                          public IEventReceiver<SceneLevelCreatorEvents::NewGroupCreated>,
                          public IEventReceiver<SceneLevelCreatorEvents::RenameGroup>,
                          public IEventReceiver<SceneLevelCreatorEvents::DeleteGroup>,
                          public IEventReceiver<SceneLevelCreatorEvents::GroupSelected>,
                          public IEventReceiver<SceneLevelCreatorEvents::UpdateGroupTiles> {
  using Events = SceneLevelCreatorEvents;

 public:
  /// The group without tiles, which is always offered.
  static constexpr const char* NoGroup = "Empty";

  /// Then a new run would lose the designer's work.
  static bool HasOpenLevel();
  static bool IsTesting() { return *isTesting_; }
  /// If a level is tested: back to it, as soon as its board is there.
  static Task<> ReturnFromTest();

  /// Puts the phase into the middle of the grid. Only after that do the arrow keys move its tiles.
  void CenterTiles() { Center(); }
  void ClickActionDetails();
  /// Takes all tiles off the layer that is edited.
  void RemoveLayer();
  /// On any other layer than the last.
  void TellWhereToSave();
  void Undo() { GoTo(history_.Undo(), "Nothing is left to undo."); }
  void Redo() { GoTo(history_.Redo(), "Nothing is left to redo."); }
  using Actions = Methods<Method<&LevelCreatorScene::CenterTiles>, Method<&LevelCreatorScene::ClickActionDetails>,
                          Method<&LevelCreatorScene::RemoveLayer>, Method<&LevelCreatorScene::Undo>,
                          Method<&LevelCreatorScene::Redo>, Method<&LevelCreatorScene::TellWhereToSave>>;

  // What a click on the board would do.
  bool TakesTiles() const;
  bool IsOnGrid(const GridData& cell) const;
  bool IsFree(const GridData& cell) const;
  /// The first that keeps a rectangle of so many tiles from being placed.
  std::optional<GridData> FindCellInTheWay(const GridData& corner, GridStep size) const;
  std::optional<GridStep> PendingRectangle() const { return pendingRectangle_; }
  const TileList& SelectedTiles() const { return selectedTiles_; }

  void SaveGroups() const;
  void LoadGroups(const TileList& tiles);
  /// One that can be bought; none, with a warning, if it can't be had.
  static Task<std::shared_ptr<TileData>> GetTileSet(std::int32_t index);

  void SendLevelDataUpdate() override;
  void OnStarted() override;
  void OnStep() override;

 private:
  static LevelCreateData* Level() { return CurrentLevelData->get(); }

  // The level.
  void OnEvent(Events::ClickActionInitialize e) override;
  void OnEvent(Events::LoadCreator) override;
  void OnEvent(Events::CreatorLoaded e) override { ShowLoaded(e.LevelCreateData); }
  void OnEvent(Events::ClickActionSaveLevel e) override { Save(e); }
  void OnEvent(Events::ResetCreatorGrids) override;
  void OnEvent(Events::CancelCreator) override;
  Task<> Load();
  Task<> ShowLoaded(std::shared_ptr<LevelCreateData> level);
  Task<> GoTo(std::optional<Draft> draft, std::string complaint);
  Task<> LayOut(std::shared_ptr<LevelCreateData> level);
  Task<> LayOut(Draft draft);
  void NoteChanges();
  TileList AllTiles() const;
  Task<> Save(Events::ClickActionSaveLevel settings);
  void CloseLevel();
  Task<> Reopen();
  void ForgetTiles();

  // Phases and layers.
  void OnEvent(Events::ClickActionPrevPhase) override { ChangePhase(-1); }
  void OnEvent(Events::ClickActionNextPhase) override { ChangePhase(1); }
  void OnEvent(Events::ClickActionPrevLayer) override { ChangeLayer(-1); }
  void OnEvent(Events::ClickActionNextLayer) override { ChangeLayer(1); }
  void OnEvent(Events::ShowDisplayToggled e) override;
  void OnEvent(Events::ClickActionPointsButton) override;
  void ChangePhase(std::int32_t by);
  void ChangeLayer(std::int32_t by);

  // Placing, selecting and deleting.
  void OnEvent(Events::CreateGrid e) override;
  void OnEvent(Events::ClickActionGridPoint e) override;
  void OnEvent(Events::ClickActionTileItem e) override;
  void GenerateTile(const GridData& cell);
  bool GenerateRectangle(const GridData& corner, GridStep size);
  void Delete(TileItem& tile);
  void DeleteAll(TileList tiles);
  void TellOfMissedClick();
  void AnnounceSelection(Ref<TileItem> tile) const;
  void SelectNothing();
  void Show(const TileList& tiles);

  // The tiles whose ids are counted: one for each cell and layer, whatever the phase.
  void OnEvent(CommonEvents::TileGenerated e) override;
  void OnEvent(Events::TileIdViewInitialized) override { RefreshTileIdView(); }
  void Register(const TileList& tiles);
  void RefreshTileIdView() const;

  // Faces and kinds.
  void OnEvent(Events::SetSelectedTileId e) override;
  void OnEvent(Events::SetSelectedTileType e) override;
  void OnEvent(Events::TileSetSelected e) override;
  Task<> CollectTileSets();

  // Groups.
  void OnEvent(Events::NewGroupCreated e) override { groups_.Add(e.GroupName); }
  void OnEvent(Events::RenameGroup e) override { groups_.Rename(e.OldName, e.NewName); }
  void OnEvent(Events::DeleteGroup e) override { groups_.Delete(e.GroupName); }
  void OnEvent(Events::GroupSelected e) override;
  void OnEvent(Events::UpdateGroupTiles e) override;

  // Keys and wheel.
  void TurnLayerByWheel();
  void ReadKeys();

  // Moving.
  Task<> Move(GridStep step);
  Task<> Center();
  void Shift(const TileList& tiles, GridStep step);

  static inline ClassState<bool> isTesting_;

  Ref<LevelCreatorGameView> gameView_;
  TileList selectedTiles_;
  TileGroups groups_;
  EditHistory history_;
  float wheel_ = 0;  ///< a touchpad turns it by less than a step
  SerializableDictionary<std::string, Ref<TileItem>> tiles_;
  std::vector<std::shared_ptr<TileData>> availableTileSetData_;
  std::optional<GridStep> pendingRectangle_;  ///< in tiles; the next point that is pressed is its upper left corner
  /// The last click went through tiles of other layers, the highest of them this one, and found none to take it.
  std::int32_t missedLayer_ = 0;
  bool hasHitTile_ = false;
  bool processingMove_ = false;
  bool centering_ = false;
  bool centered_ = false;
};

}  // namespace quillon
