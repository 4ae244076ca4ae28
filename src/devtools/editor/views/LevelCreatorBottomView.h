/*
 * Puts the level editor's lower controls within reach of both the layout and the event bus. The
 * layout calls the methods listed in Actions, while events come in through the private OnEvent
 * overloads, two of which simply hand a picked id or kind on to a ClickAction method.
 * LevelCreatorGameView decides which face is shown, through UpdateUI and Reset. A selection
 * arrives in one event and is acted on by a later click, so the list of selected tiles has to
 * outlast the event that brought it.
 */
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/controls/Dropdown.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/Toggle.h"
#include "events/SceneLevelCreatorEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

/// The pages of the level editor's tools, of which one is shown.
class LevelCreatorBottomTabView : public Component {
  // Members gives this private vector the name "Tabs" explicitly, so renaming the field here
  // leaves that name as it is.
  std::vector<Ref<Object>> tabs_;
  std::vector<Ref<Image>> tabButtons_;

 public:
  using Members = Fields<Field<&LevelCreatorBottomTabView::tabs_, "Tabs">,
                         Field<&LevelCreatorBottomTabView::tabButtons_, "TabButtons">>;

  // Pages count from zero, as the call in OnStarted shows. The method is listed in Actions with
  // its argument, so a tab button can call it with the number of its own page.
  void SwitchTab(std::int32_t tab);
  using Actions = Methods<Method<&LevelCreatorBottomTabView::SwitchTab>>;

  void OnStarted() override { SwitchTab(0); }
};

/// The level editor's controls: those that begin a level, and the tools for its tiles and groups. It reads what the
/// designer has typed and passes it on as events; all that it keeps is the selection that it was last told of.
class LevelCreatorBottomView : public MorvelSubscriber,
                               public IEventReceiver<SceneLevelCreatorEvents::ClickActionSetTileType>,
                               public IEventReceiver<SceneLevelCreatorEvents::ClickActionSetTileId>,
                               public IEventReceiver<SceneLevelCreatorEvents::TileSelected>,
                               public IEventReceiver<SceneLevelCreatorEvents::GroupsUpdated>,
                               public IEventReceiver<SceneLevelCreatorEvents::SyncTileDisplay>,
                               public IEventReceiver<SceneLevelCreatorEvents::InitializeTileSetDropdown> {
  using Events = SceneLevelCreatorEvents;
  using Self = LevelCreatorBottomView;

 public:
  // Before a level is open.
  Ref<InputField> LevelInput, PhaseInput, LayerInput;
  Ref<Object> InitializeLevelButton, MoveButton, MetaButton;
  // While it is.
  Ref<quillon::LevelCreatorBottomTabView> LevelCreatorBottomTabView;
  Ref<Object> LoadLevelButton, ClearLevelButton, DetailsButton, CenterButton, CancelLevelButton;
  Ref<Object> TileDisplayToggleButton, LevelButtons;
  Ref<InputField> GridXInput, GridYInput;
  Ref<Dropdown> GroupsDropdown, TileSets;
  Ref<Object> GroupsDropdownRenameDetail;
  Ref<InputField> GroupsDropdownInputField;
  // While tiles are selected.
  Ref<Object> StackedTileItemDetail, ItemIdDetail, ItemIdSets, TypeDetail;
  Ref<InputField> StackedTileCountInput, ItemIdInput, TileTypeStackPositionInput;
  Ref<Dropdown> StackedTileDirection, FrameDirectionDropdown;
  Ref<Object> FrameDirectionAddButton, FrameDirectionRemoveButton;
  Ref<Toggle> CollectableToggle;
  using Members =
      Fields<Field<&Self::LevelInput>, Field<&Self::PhaseInput>, Field<&Self::LayerInput>,
             Field<&Self::InitializeLevelButton>, Field<&Self::MoveButton>, Field<&Self::MetaButton>,
             Field<&Self::LevelCreatorBottomTabView>, Field<&Self::LoadLevelButton>, Field<&Self::ClearLevelButton>,
             Field<&Self::DetailsButton>, Field<&Self::CenterButton>, Field<&Self::CancelLevelButton>,
             Field<&Self::TileDisplayToggleButton>, Field<&Self::LevelButtons>, Field<&Self::GridXInput>,
             Field<&Self::GridYInput>, Field<&Self::GroupsDropdown>, Field<&Self::TileSets>,
             Field<&Self::GroupsDropdownRenameDetail>, Field<&Self::GroupsDropdownInputField>,
             Field<&Self::StackedTileItemDetail>, Field<&Self::ItemIdDetail>, Field<&Self::ItemIdSets>,
             Field<&Self::TypeDetail>, Field<&Self::StackedTileCountInput>, Field<&Self::ItemIdInput>,
             Field<&Self::TileTypeStackPositionInput>, Field<&Self::StackedTileDirection>,
             Field<&Self::FrameDirectionDropdown>, Field<&Self::FrameDirectionAddButton>,
             Field<&Self::FrameDirectionRemoveButton>, Field<&Self::CollectableToggle>>;

  // Start is asked for when the game view is created and after a scene reset. Editing is asked for
  // when a level is initialised and again at each LevelDataUpdate, so UpdateUI must bear being
  // called with the face that is already shown.
  enum class Face { Start, Editing };
  void UpdateUI(Face face);
  // On a scene reset LevelCreatorGameView calls this first and asks for the Start face afterwards.
  void Reset();

  // The level.
  void ClickActionInitialize();
  void ClickActionLoad();
  void ClickActionClear();
  void ClickActionCancel();
  void ClickActionMove();
  /// Back to the game, without saving.
  void ClickActionMeta();

  // The board.
  void ClickActionPointsButton();
  void ClickActionCreateGrid();
  /// The tiles' labels go round: layer, kind, id.
  void ClickActionToggleDisplay();
  void ClickActionSelectNothing();
  void OnTileSetDropdownValueChanged();

  // The selected tiles.
  /// -1 for the one that is typed.
  void ClickActionItemId(std::int32_t id);
  // Reached through the event of the same name, which the buttons of TileTypeSelection raise. That
  // is why Actions does not list it.
  void ClickActionSetTileType(TileType type);
  void ClickActionFrameSet(bool isAdd);
  // Code that only wants the toggle to mirror a tile should use SetWithoutNotice, as
  // LevelCreatorMiddleView does for its own. A change with notice would come back here as if the
  // designer had made it.
  void OnToggleCollectableValueChanged();
  void ClickActionChangeStackSize(std::int32_t count);
  void ClickActionTileItemUpdate();

  // Groups.
  void ClickActionCreateNewGroupEntry();
  void ClickActionDeleteGroup();
  void ClickActionStartRenameGroup();
  void ClickActionEndRenameGroup();
  void ClickActionUpdateGroup();
  void OnGroupDropdownValueChanged();

  using Actions =
      Methods<Method<&Self::ClickActionInitialize>, Method<&Self::ClickActionLoad>, Method<&Self::ClickActionClear>,
              Method<&Self::ClickActionCancel>, Method<&Self::ClickActionMove>, Method<&Self::ClickActionMeta>,
              Method<&Self::ClickActionPointsButton>, Method<&Self::ClickActionCreateGrid>,
              Method<&Self::ClickActionToggleDisplay>, Method<&Self::ClickActionSelectNothing>,
              Method<&Self::OnTileSetDropdownValueChanged>, Method<&Self::ClickActionItemId>,
              Method<&Self::ClickActionFrameSet>, Method<&Self::OnToggleCollectableValueChanged>,
              Method<&Self::ClickActionChangeStackSize>, Method<&Self::ClickActionTileItemUpdate>,
              Method<&Self::ClickActionCreateNewGroupEntry>, Method<&Self::ClickActionDeleteGroup>,
              Method<&Self::ClickActionStartRenameGroup>, Method<&Self::ClickActionEndRenameGroup>,
              Method<&Self::ClickActionUpdateGroup>, Method<&Self::OnGroupDropdownValueChanged>>;

 private:
  void OnEvent(Events::ClickActionSetTileType e) override { ClickActionSetTileType(e.Type); }
  // TileIdSelection numbers its buttons from 0, so the id of a button is never the -1 that asks
  // for the typed one.
  void OnEvent(Events::ClickActionSetTileId e) override { ClickActionItemId(e.Id); }
  // The top view raises this event with no tiles after each move to another phase or layer, so an
  // empty event has to count as nothing selected.
  void OnEvent(Events::TileSelected e) override;
  void OnEvent(Events::GroupsUpdated e) override;
  // LevelCreatorMiddleView raises this after it has changed what is shown. Tiles that were hidden
  // missed earlier label changes and need the current one again.
  void OnEvent(Events::SyncTileDisplay) override;
  void OnEvent(Events::InitializeTileSetDropdown e) override;

  void ShowFrameControls(bool isShown);
  void ShowCageControls(const TileItem* tile);

  // References to tiles that belong to the board. The empty TileSelected sent on a change of layer
  // keeps them from pointing at tiles of the layer that was left.
  TileList selectedTileItems_;
  // Together with showTypes_ this remembers where the round of labels stands between two clicks.
  // It begins with the layers.
  bool showLayers_ = true;
  bool showTypes_ = false;
  // Renaming takes two actions, a start and an end, and this carries the group from the first to
  // the second.
  std::int32_t groupToRename_ = 0;
};

}  // namespace quillon
