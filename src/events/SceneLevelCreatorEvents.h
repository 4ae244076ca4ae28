/*
 * Messages for the level editor, plain structs whose fields hold all that a receiver is told. They
 * carry taps, choices, loaded levels, selections and error texts between parts that needn't
 * include each other. The tap on a tile is also raised in ordinary levels, so a change to it
 * reaches beyond the editor. Level data travels by shared pointer, so whoever receives it works on
 * the sender's object, not on a copy.
 */
#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "events/EventPayload.h"
#include "events/kinds/LevelType.h"

namespace quillon {

// Declarations are enough here, because the events only point to these types. Code that looks
// inside one must include its full definition.
class TileItem;
// The underlying type is written out so that the enum can be a field by value before its
// enumerators are known. It must match the one in the definition, or the code doesn't compile.
enum class ClickType : std::int32_t;
enum class TileType : std::int32_t;
struct GridData;
struct LevelCreateData;
struct TileData;

/// What happens in the level editor.
struct SceneLevelCreatorEvents {
  // The level.
  struct ClickActionInitialize {
    std::int32_t Level = 0;
    std::int32_t Phase = 0;  ///< how many
    EventList<std::int32_t> LayersOfPhases;
  };
  struct LevelDataUpdate {
    // The field has the same name as its type, so the type needs `quillon::` in front; without it
    // the name would change its meaning within the struct, which compilers may reject. The pointer
    // is null until the raiser fills it in.
    std::shared_ptr<quillon::LevelCreateData> LevelCreateData;
  };
  struct LoadCreator {};
  struct CreatorLoaded {
    std::shared_ptr<quillon::LevelCreateData> LevelCreateData;
  };
  struct CancelCreator {};
  struct ResetCreatorGrids {};
  struct ResetLevelCreator {};
  struct ClickActionPrevPhase {};
  struct ClickActionNextPhase {};
  struct ClickActionPrevLayer {};
  struct ClickActionNextLayer {};

  // The board.
  struct CreateGrid {
    std::int32_t X = 0;
    std::int32_t Y = 0;
  };
  struct ClickActionPointsButton {};
  struct ClickActionGridPoint {
    std::shared_ptr<quillon::GridData> GridData;
  };
  /// A tile was tapped: by the player in any level, or by the designer in the editor.
  struct ClickActionTileItem {
    Ref<quillon::TileItem> TileItem;
    quillon::ClickType ClickType{};
    Vec3 Position;  ///< nobody reads it
  };
  struct TileSelected {
    Ref<quillon::TileItem> TileItem;
    EventList<Ref<quillon::TileItem>> SelectedTiles;
  };
  /// Nobody hears it.
  struct ClickActionStackedItemUpdate {
    Ref<quillon::TileItem> TileItem;
    std::int32_t StackCount = 0;
    std::int32_t Direction = 0;
  };
  /// Nobody raises or hears it.
  struct UpdateTileMasks {
    std::int32_t Layer = 0;
  };

  // Faces and kinds of tiles.
  struct SetSelectedTileId {
    EventList<Ref<TileItem>> SelectedTiles;
    std::string Input;
  };
  struct SetSelectedTileType {
    EventList<Ref<TileItem>> SelectedTiles;
    std::string Input;  ///< nobody reads it
    TileType SelectedType{};
  };
  struct ClickActionSetTileId {
    std::int32_t Id = 0;
  };
  struct ClickActionSetTileType {
    TileType Type{};
  };
  struct RefreshTileIdView {
    EventList<Ref<TileItem>> Tiles;
  };
  struct TileIdViewInitialized {};
  struct ChangeSelectionButtons {};
  struct InitializeTileSetDropdown {
    EventList<std::shared_ptr<TileData>> AvailableTileDatas;
  };
  struct TileSetSelected {
    std::string TileSetName;
  };

  // What is shown.
  struct TileDisplayToggled {
    bool ShowLayers = false;
    bool ShowType = false;
  };
  struct SyncTileDisplay {};
  // All four start as false, so a raiser that sets only `Tiles` also says false for the other
  // three.
  struct ShowDisplayToggled {
    bool UpLayers = false;
    bool Obstacles = false;
    bool Tiles = false;
    bool LayerNo = false;
  };

  // Groups of tiles.
  struct NewGroupCreated {
    std::string GroupName;
  };
  struct GroupSelected {
    std::string GroupName;
  };
  struct UpdateGroupTiles {
    std::string GroupName;
  };
  struct DeleteGroup {
    std::string GroupName;
  };
  struct RenameGroup {
    std::string OldName;
    std::string NewName;
  };
  struct GroupsUpdated {
    EventList<std::string> GroupNames;
  };

  // Popups.
  struct ClickActionOpenSavePopup {
    std::shared_ptr<LevelCreateData> Data;
  };
  struct ClickActionDetails {
    std::shared_ptr<LevelCreateData> Data;
  };
  struct ClickActionSaveLevel {
    EventList<std::int32_t> TotalItemCounts;
    EventList<std::int32_t> GuaranteedItemSets;
    // Left alone, this is `Default` and the next field is `Home`, since both enums begin at 0.
    LevelType Type{};
    LevelEndType EndType{};
    bool UseCustomItemIds = false;
    bool SetChronoRandom = false;
    std::int32_t RandomChronoCount = 0;
    std::int32_t RewardCoin = 0;
    std::string VersionString;
    EventList<std::int64_t> LevelDurations;
    bool PlayMode = false;
    std::int32_t ChronoId = 0;
  };
  struct OpenCreatorErrorPopup {
    std::string ErrorText;
  };
  struct OpenCreatorMovePopup {};
};

}  // namespace quillon
