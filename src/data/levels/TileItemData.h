#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "data/levels/GridData.h"

namespace quillon {

/// What a tile is beside its face. The level editor knows all of these, but the board plays each as a plain tile.
enum class TileType : std::int32_t {
  DefaultTile,
  SeeThroughTileX1,
  SeeThroughTileX2,
  MatteObstacleX1,
  FlippedObstacle,
  TetheredTile,
  MysteryTile,
  MatteObstacleX2,
  FrameObstacle,
  CageSeeThroughTile,
  CageMatteTile,
  CageMysteryTile,
  SeeThroughTileX3,
};

/// Where a tile stands in a stack. The game keeps it without looking at it.
struct StackData {
  std::int32_t StackLayer = 0;
  std::int32_t StackDirection = 0;
  std::int32_t StackId = 0;

  using Members = Fields<Field<&StackData::StackLayer, "stc">, Field<&StackData::StackDirection, "std">,
                         Field<&StackData::StackId, "sti">>;
};

/// One tile of a level. The level, the board and the tray share it, and the face it is dealt is written into it.
struct TileItemData {
  /// The cell and layer of the tile at the other end of a tether. Only the level editor has tethers.
  struct TetheredItemData {
    std::int32_t X = 0;
    std::int32_t Y = 0;
    std::int32_t Layer = 0;

    using Members = Fields<Field<&TetheredItemData::X, "tix">, Field<&TetheredItemData::Y, "tiy">,
                           Field<&TetheredItemData::Layer, "til">>;
  };

  quillon::GridData GridData;
  std::int32_t Layer = 0;   ///< from 1, the lowest
  std::int32_t Phase = 0;   ///< from 1
  std::int32_t ItemId = 0;  ///< tiles with equal numbers match; below 1 none was dealt yet
  std::optional<quillon::StackData> StackData;
  TileType Type = TileType::DefaultTile;
  std::vector<TetheredItemData> TetheredItems;
  std::int32_t FrameInt = 0;  ///< the framed sides, added up
  bool InitiallyCollectable = false;

  using Members = Fields<Field<&TileItemData::GridData, "grd">, Field<&TileItemData::Layer, "la">,
                         Field<&TileItemData::Phase, "ph">, Field<&TileItemData::ItemId, "id">,
                         Field<&TileItemData::StackData, "std">, Field<&TileItemData::Type, "tt">,
                         Field<&TileItemData::TetheredItems, "ti">, Field<&TileItemData::FrameInt, "fi">,
                         Field<&TileItemData::InitiallyCollectable, "ic">>;

  bool IsFramed(Direction side) const;  ///< for the level editor
};

}  // namespace quillon
