/*
 * Turns the controls at the bottom of the level editor into events, and sets the controls by the
 * events that come in. Numbers are read inside TryInput, so a mistake becomes a warning and the
 * event isn't raised. selectedTileItems_ is a copy of the selection that TileSelected last
 * brought, and the tile buttons act on it. The groups dropdown has the entry for no group at index
 * 0, which the group handlers count on. Some controls are set without notice, where their own
 * handler would otherwise send the change out again.
 */
#include "devtools/editor/views/LevelCreatorBottomView.h"

#include "data/Game.h"
#include "devtools/editor/DesignersInput.h"
#include "devtools/editor/LevelCreatorScene.h"
#include "devtools/editor/StatusLine.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/LevelCreatorTile.h"

namespace quillon {

// The buttons have to stand in the same order as the tabs, and there must be at least as many. A
// number that fits no tab, such as -1, hides them all and greys their buttons.
void LevelCreatorBottomTabView::SwitchTab(std::int32_t tab) {
  constexpr Color grey{0.5f, 0.5f, 0.5f, 1};
  for (std::size_t i = 0; i < tabs_.size(); i++) {
    tabs_[i]->SetActive(i == std::size_t(tab));
    tabButtons_[i]->Tint = i == std::size_t(tab) ? White : grey;
  }
}

/// Whatever is wrong with what was typed is told behind these words.
static void TryInput(std::string_view complaint, const std::function<void()>& use) {
  try {
    use();
  } catch (const std::invalid_argument& error) {
    // Only std::invalid_argument is told to the designer. Any other exception goes on to the
    // caller.
    StatusLine::Warn(JoinText(complaint, error.what()));
  }
}

// Start shows what is needed to choose or set up a level, Editing what works on an open one. No
// control is in both sets, so a single call switches completely.
void LevelCreatorBottomView::UpdateUI(Face face) {
  for (const auto& input : {LevelInput, PhaseInput, LayerInput}) input->Owner().SetActive(face == Face::Start);
  for (const auto& button : {InitializeLevelButton, MetaButton, MoveButton}) button->SetActive(face == Face::Start);
  for (const auto& control : {LoadLevelButton, ClearLevelButton, DetailsButton, CenterButton, CancelLevelButton,
                              TileDisplayToggleButton, LevelButtons}) {
    control->SetActive(face == Face::Editing);
  }
  LevelCreatorBottomTabView->Owner().SetActive(face == Face::Editing);
}

// One phase with one number of layers fits the check in ClickActionInitialize, so only the level
// is left to type. The selection is emptied as well, or the tile buttons would go on acting on the
// old tiles.
void LevelCreatorBottomView::Reset() {
  selectedTileItems_.clear();
  LevelInput->SetContent("");
  PhaseInput->SetContent("1");
  LayerInput->SetContent("10");
  StackedTileCountInput->SetContent("");
  StackedTileDirection->SetIndex(0);
  UpdateUI(Face::Start);
  LevelInput->Focus();
}

// The level.

void LevelCreatorBottomView::ClickActionInitialize() {
  TryInput("wrong inputs ", [this] {
    constexpr std::int32_t mostLayers = 100;  // a level with more can't be played
    const std::vector<std::int32_t> layers =
        ReadTypedNumbers({.Name = "layers", .Least = 1, .Most = mostLayers}, LayerInput->Content());
    const std::int32_t level = ReadTypedNumber({.Name = "level", .Least = 1}, LevelInput->Content());
    const std::int32_t phases = ReadTypedNumber({.Name = "phase", .Least = 1}, PhaseInput->Content());
    // The number of entries is what counts, not their sum: two phases take 3,2 but neither 5 nor
    // 3,2,1.
    if (std::ssize(layers) != phases) {
      throw std::invalid_argument("layers: one number for each phase, like 3,2 for two.");
    }
    // Everything has been read and checked by now, so a mistake above leaves the present level as
    // it is. The grids are reset only after the new level has been announced.
    EventBus<Events::ClickActionInitialize>::Raise({level, phases, AsEventList(layers)});
    ClickActionClear();
  });
}

void LevelCreatorBottomView::ClickActionLoad() { EventBus<Events::LoadCreator>::Raise({}); }
void LevelCreatorBottomView::ClickActionClear() { EventBus<Events::ResetCreatorGrids>::Raise({}); }
void LevelCreatorBottomView::ClickActionCancel() { EventBus<Events::CancelCreator>::Raise({}); }
void LevelCreatorBottomView::ClickActionMove() { EventBus<Events::OpenCreatorMovePopup>::Raise({}); }

void LevelCreatorBottomView::ClickActionMeta() {
  // Set before the scene is loaded, so that the flag is already there when the new scene starts.
  PlayedGame().LoadingBackFromLevelCreator = true;
  MorvelBase::Instance()->LoadScene(SceneName::MetaScene, {.ShowSplash = true});
}

// The board.

void LevelCreatorBottomView::ClickActionPointsButton() { EventBus<Events::ClickActionPointsButton>::Raise({}); }

void LevelCreatorBottomView::ClickActionCreateGrid() {
  TryInput("Cannot create tiles ", [this] {
    const std::int32_t x = ReadTypedNumber({.Name = "columns"}, GridXInput->Content());
    const std::int32_t y = ReadTypedNumber({.Name = "rows"}, GridYInput->Content());
    // Checked after both numbers are read, so one message serves for columns and rows.
    if (x < 1 || y < 1) throw std::invalid_argument("x & y must be larger than 0: the columns and the rows.");
    EventBus<Events::CreateGrid>::Raise({x, y});
  });
}

void LevelCreatorBottomView::ClickActionToggleDisplay() {
  // The display goes round from ids to layers to types and back to ids. At most one flag is set,
  // and neither means ids: from ids showLayers_ becomes true, then the exchange hands that true on
  // to showTypes_, and the next click clears both.
  const bool showedIds = !showLayers_ && !showTypes_;
  showTypes_ = std::exchange(showLayers_, showedIds);
  OnEvent(Events::SyncTileDisplay{});
}

// Sends the present state out again without changing it, for a receiver that has to catch up. The
// toggle button uses it too, once it has moved on.
void LevelCreatorBottomView::OnEvent(Events::SyncTileDisplay) {
  EventBus<Events::TileDisplayToggled>::Raise({.ShowLayers = showLayers_, .ShowType = showTypes_});
}

void LevelCreatorBottomView::ClickActionSelectNothing() {
  // Set without notice, as OnGroupDropdownValueChanged would raise GroupSelected a second time.
  GroupsDropdown->SetWithoutNotice(0);
  EventBus<Events::GroupSelected>::Raise({LevelCreatorScene::NoGroup});
}

void LevelCreatorBottomView::OnEvent(Events::InitializeTileSetDropdown e) {
  if (!e.AvailableTileDatas) return;
  // Adds to what is there without clearing it, so a second event with the same sets would list
  // them twice.
  for (const std::shared_ptr<TileData>& set : *e.AvailableTileDatas) TileSets->Add(set->SetName);
}

void LevelCreatorBottomView::OnTileSetDropdownValueChanged() {
  EventBus<Events::TileSetSelected>::Raise({TileSets->CurrentText()});
}

// The selected tiles.

void LevelCreatorBottomView::OnEvent(Events::TileSelected e) {
  // Kept before the controls are shown, because ShowCageControls looks at the whole selection. An
  // event without a list empties it.
  selectedTileItems_ = e.SelectedTiles ? *e.SelectedTiles : TileList();
  const TileItemData* tile = e.TileItem ? e.TileItem->TileItemData.get() : nullptr;
  ShowFrameControls(tile && tile->Type == TileType::FrameObstacle);
  // Stacks are offered only for a tile on layer 1.
  StackedTileItemDetail->SetActive(tile && tile->Layer == 1);
  for (const auto& detail : {ItemIdDetail, ItemIdSets, TypeDetail}) detail->SetActive(tile != nullptr);
  ShowCageControls(e.TileItem.Get());
  StackedTileCountInput->SetContent("");
  StackedTileDirection->SetIndex(0);
}

void LevelCreatorBottomView::ClickActionItemId(std::int32_t id) {
  TryInput(
      "Wrong id input. Enter a single integer id for single tiles. Separate multiple integer ids with commas for "
      "stacked tiles. ",
      [&] {
        // An id of -1 stands for what is typed in the field; any other id is used as it is.
        const std::string text = id == -1 ? ItemIdInput->Content() : std::to_string(id);
        // The number read is dropped: this only checks, and the event carries the text. With
        // nothing selected there is no check.
        if (!selectedTileItems_.empty())
          ReadTypedNumber(IdField, text);  // what a receiver throws never comes back here
        EventBus<Events::SetSelectedTileId>::Raise({AsEventList(selectedTileItems_), text});
      });
}

void LevelCreatorBottomView::ClickActionSetTileType(TileType type) {
  // Raised before the controls are shown, so that ShowCageControls finds the type that the
  // receivers have given the tile.
  EventBus<Events::SetSelectedTileType>::Raise(
      {AsEventList(selectedTileItems_), TileTypeStackPositionInput->Content(), type});
  ShowFrameControls(type == TileType::FrameObstacle);
  if (!selectedTileItems_.empty()) ShowCageControls(selectedTileItems_.front().Get());
}

void LevelCreatorBottomView::ShowFrameControls(bool isShown) {
  FrameDirectionDropdown->Owner().SetActive(isShown);
  FrameDirectionAddButton->SetActive(isShown);
  FrameDirectionRemoveButton->SetActive(isShown);
}

void LevelCreatorBottomView::ClickActionFrameSet(bool isAdd) {
  constexpr Direction sides[] = {Direction::Up, Direction::Right, Direction::Down, Direction::Left};
  // The dropdown's entries have to follow the order of sides. An index outside it means Up; a
  // negative one becomes a huge number here and is caught by the same check.
  const auto chosen = std::size_t(FrameDirectionDropdown->Index());
  const Direction side = chosen < std::size(sides) ? sides[chosen] : Direction::Up;
  for (const Ref<TileItem>& tile : selectedTileItems_) {
    if (!tile || !tile->TileItemData) return;
    TileItemData& data = *tile->TileItemData;
    // FrameInt is a sum of the values of the framed sides. Adding a side twice, or taking away one
    // that isn't there, would turn it into another set of sides, so a tile that is already as
    // wanted is passed over.
    if (data.IsFramed(side) == isAdd) continue;
    data.FrameInt += isAdd ? std::int32_t(side) : -std::int32_t(side);
    std::string framed;
    for (Direction one : sides) framed += data.IsFramed(one) ? JoinText(" ", EnumName(one)) : "";
    StatusLine::Tell("Framed sides:" + framed);
    if (data.FrameInt == 0) ClickActionSetTileType(TileType::DefaultTile);
  }
}

static bool IsCaged(const TileItem& tile) {
  const TileType type = tile.TileItemData->Type;
  return type == TileType::CageSeeThroughTile || type == TileType::CageMatteTile || type == TileType::CageMysteryTile;
}

void LevelCreatorBottomView::ShowCageControls(const TileItem* tile) {
  // One tile that is not caged is enough to hide the toggle, since its handler writes to the whole
  // selection.
  const bool isShown = tile && IsCaged(*tile) &&
                       std::ranges::all_of(selectedTileItems_, [](const Ref<TileItem>& one) { return IsCaged(*one); });
  CollectableToggle->Owner().SetActive(isShown);
  // Shows the state of the one tile. With notice, the handler would write that state to the other
  // selected tiles, though nobody has touched the toggle.
  if (isShown) CollectableToggle->SetWithoutNotice(tile->TileItemData->InitiallyCollectable);
}

void LevelCreatorBottomView::OnToggleCollectableValueChanged() {
  for (const Ref<TileItem>& tile : selectedTileItems_) {
    tile->TileItemData->InitiallyCollectable = CollectableToggle->IsOn();
    // The data is changed for any tile, but only a LevelCreatorTile has a picture to bring up to
    // date.
    if (auto* shown = dynamic_cast<LevelCreatorTile*>(tile.Get())) shown->SetTileTypeSprite();
  }
}

static constexpr std::string_view WrongStack = "Wrong parameter for stacked item ";
static constexpr NumberField StackField{.Name = "tiles"};

void LevelCreatorBottomView::ClickActionChangeStackSize(std::int32_t count) {
  // Without a size there is nothing to add to, and the click passes without a warning.
  if (StackedTileCountInput->Content().empty()) return;
  TryInput(WrongStack, [&] {
    // Added in 64 bits, so that a size near the limit of 32 bits can't overflow. A size of 2 with
    // a count of -3 gives -1 and is shown as 0.
    const std::int64_t size = std::int64_t(ReadTypedNumber(StackField, StackedTileCountInput->Content())) + count;
    StackedTileCountInput->SetContent(std::to_string(std::max<std::int64_t>(size, 0)));
    // Reads the size back from the field, so it has to be written there first. It catches its own
    // mistakes, and a warning is not told twice.
    ClickActionTileItemUpdate();
  });
}

void LevelCreatorBottomView::ClickActionTileItemUpdate() {
  TryInput(WrongStack, [this] {
    const std::int32_t count = ReadTypedNumber(StackField, StackedTileCountInput->Content());
    // A stack needs at least two tiles and a direction. Index 0, which Reset and a new selection
    // put in, counts as no direction.
    if (count <= 1 || StackedTileDirection->Index() <= 0 || selectedTileItems_.empty()) {
      throw std::invalid_argument("stacked tile count or direction error ");
    }
    // Only the first of the selected tiles gets the stack.
    EventBus<Events::ClickActionStackedItemUpdate>::Raise(
        {selectedTileItems_.front(), count, StackedTileDirection->Index()});
  });
}

// Groups.

void LevelCreatorBottomView::OnEvent(Events::GroupsUpdated e) {
  GroupsDropdownRenameDetail->SetActive(false);
  GroupsDropdown->Clear();
  // Has to come first, as index 0 is taken for no group everywhere else here. It stays as the only
  // entry if the event brings no names.
  GroupsDropdown->Add(LevelCreatorScene::NoGroup);
  if (!e.GroupNames) return;
  for (const std::string& name : *e.GroupNames) GroupsDropdown->Add(name);
}

void LevelCreatorBottomView::ClickActionCreateNewGroupEntry() {
  const std::vector<std::string>& entries = GroupsDropdown->Entries();
  // The entry for no group is counted too, so the first group is number 1. After a deletion the
  // number can be taken: with two entries, the second being Group 2, the new one becomes Group 3.
  std::size_t number = entries.size();
  while (std::ranges::count(entries, JoinText("Group ", number)) > 0) number++;
  const std::string name = JoinText("Group ", number);
  GroupsDropdown->Add(name);
  GroupsDropdown->SetWithoutNotice(int(entries.size()) - 1);  // the selection stays, to be stored in it
  EventBus<Events::NewGroupCreated>::Raise({name});
}

/// The first entry is no group: it is how nothing is selected, and has to stay.
static bool HasChosenGroup(const Dropdown& groups) {
  if (groups.Index() == 0) StatusLine::Tell("Choose a group first, or make a new one.");
  return groups.Index() != 0;
}

void LevelCreatorBottomView::ClickActionDeleteGroup() {
  if (!HasChosenGroup(*GroupsDropdown)) return;
  // Taken before the entry is removed, after which the current text is no longer that of the
  // deleted group.
  const std::string name = GroupsDropdown->CurrentText();
  GroupsDropdown->RemoveAt(GroupsDropdown->Index());
  EventBus<Events::DeleteGroup>::Raise({name});
}

void LevelCreatorBottomView::ClickActionStartRenameGroup() {
  if (!HasChosenGroup(*GroupsDropdown)) return;
  GroupsDropdownRenameDetail->SetActive(true);
  GroupsDropdownInputField->Focus();
  // Remembered, because another entry may be chosen while the new name is being typed.
  groupToRename_ = GroupsDropdown->Index();
}

void LevelCreatorBottomView::ClickActionEndRenameGroup() {
  GroupsDropdownRenameDetail->SetActive(false);
  const std::string newName = GroupsDropdownInputField->Content();
  // The list may have been filled anew with fewer entries since the renaming began, and the
  // remembered index would then lie beyond its end.
  if (newName.empty() || std::size_t(groupToRename_) >= GroupsDropdown->Entries().size()) return;
  if (newName == LevelCreatorScene::NoGroup) return StatusLine::Warn(JoinText("No group can be called ", newName, "."));
  const std::vector<std::string>& entries = GroupsDropdown->Entries();
  // A copy, because the entry itself is renamed before the event needs the old name.
  const std::string oldName = entries[std::size_t(groupToRename_)];
  // One that has this name already is replaced.
  const auto namesake = std::int32_t(std::ranges::find(entries, newName) - entries.begin());
  if (namesake != groupToRename_) GroupsDropdown->RemoveAt(namesake);
  // With an entry gone from in front, the group moves up by one: if entry 3 takes the name of
  // entry 1, it is at 2 afterwards. If no entry has the name, namesake is the number of entries
  // and the index stays.
  if (namesake < groupToRename_) groupToRename_--;
  GroupsDropdown->Rename(groupToRename_, newName);
  GroupsDropdownInputField->SetContent("");
  // Raised before the group is chosen again, since that choice can send GroupSelected with the new
  // name, which the receivers must know by then.
  EventBus<Events::RenameGroup>::Raise({oldName, newName});
  GroupsDropdown->SetIndex(groupToRename_);
}

void LevelCreatorBottomView::ClickActionUpdateGroup() {
  if (HasChosenGroup(*GroupsDropdown)) EventBus<Events::UpdateGroupTiles>::Raise({GroupsDropdown->CurrentText()});
}

void LevelCreatorBottomView::OnGroupDropdownValueChanged() {
  // For the first entry this sends NoGroup, just as ClickActionSelectNothing does.
  EventBus<Events::GroupSelected>::Raise({GroupsDropdown->CurrentText()});
}

}  // namespace quillon
