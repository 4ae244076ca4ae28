#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/draw/Art.h"

namespace quillon {

/// The faces of the tiles, in sets that come one after another. Others can be bought, and take their place.
struct TileData {
  struct TileSetItemData {
    std::int32_t TileSetItemUnlockLevel = 0;
    SpriteRef TileSetItemSprite;

    using Members = Fields<Field<&TileSetItemData::TileSetItemUnlockLevel>, Field<&TileSetItemData::TileSetItemSprite>>;
  };
  struct TileSetData {
    std::int32_t TileSetUnlockLevel = 0;
    std::int32_t TileSetId = 0;
    std::vector<TileSetItemData> TileSetItems;

    using Members = Fields<Field<&TileSetData::TileSetUnlockLevel>, Field<&TileSetData::TileSetId>,
                           Field<&TileSetData::TileSetItems>>;
  };
  /// A face that levels can ask for by number.
  struct GuaranteedTileSetDataItem {
    std::int32_t GuaranteedTileId = 0;  ///< for the reader's eye: the place in the list is the number
    std::int32_t TileSetId = 0;
    std::int32_t TileIndex = 0;

    using Members = Fields<Field<&GuaranteedTileSetDataItem::GuaranteedTileId>,
                           Field<&GuaranteedTileSetDataItem::TileSetId>, Field<&GuaranteedTileSetDataItem::TileIndex>>;
  };

  std::string SetName;
  std::vector<TileSetData> TileSets;
  std::vector<GuaranteedTileSetDataItem> GuaranteedTileSetData;

  using Members =
      Fields<Field<&TileData::SetName>, Field<&TileData::TileSets>, Field<&TileData::GuaranteedTileSetData>>;
};

}  // namespace quillon
