#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "data/levels/TileItemData.h"
#include "events/kinds/LevelType.h"

namespace quillon {

/// Whether a level is played with all its phases or only with the last one.
enum class Stages { All, LastOnly };

/// The tiles of one height. A copy has tiles of its own.
struct LayerData {
  std::int32_t Id = 0;  ///< from 1, the lowest
  std::vector<std::shared_ptr<TileItemData>> TileItems;

  using Members = Fields<Field<&LayerData::Id, "id">, Field<&LayerData::TileItems, "tii">>;

  LayerData() = default;
  explicit LayerData(std::int32_t id) : Id(id) {}
  LayerData(const LayerData& other);
  LayerData(LayerData&&) noexcept = default;
  LayerData& operator=(LayerData other) noexcept;

  void AddTileItem(std::shared_ptr<TileItemData> tile) { TileItems.push_back(std::move(tile)); }
  /// Nothing in this game calls it.
  void AddTileItems(std::vector<std::shared_ptr<TileItemData>> tiles) {
    TileItems.insert(TileItems.end(), tiles.begin(), tiles.end());
  }
  /// Removes every tile on the same cell.
  void RemoveTileItem(const TileItemData& tile);
  /// Whether a tile on this cell would lie beside all others, not in them.
  bool IsValidPositionForSpawn(std::int32_t x, std::int32_t y) const;
};

/// A board of its own: a level may have several, played one after the other.
struct PhaseData {
  std::int32_t Index = 0;  ///< from 1
  std::vector<LayerData> Layers;

  using Members = Fields<Field<&PhaseData::Index, "in">, Field<&PhaseData::Layers, "la">>;

  void AddLayer();
  void RemoveLayer(const LayerData& layer);  ///< nothing in this game calls it
};

/// What a level is, apart from how it was designed.
struct LevelData {
  using LevelType = quillon::LevelType;
  using LevelEndType = quillon::LevelEndType;

  std::int32_t Level = 0;  ///< from 1
  std::vector<PhaseData> PhaseList;
  LevelType Type = LevelType::Default;
  LevelEndType EndType = LevelEndType::Home;
  std::int32_t LevelCoin = 0;  ///< no win pays it: `VeskGeneralEconomyConfig` says what one is worth
  std::optional<std::vector<std::int64_t>> LevelSeconds;  ///< by phase, for levels against the clock
  /// Only the level editor reads it.
  std::int32_t ChronoTileId = 0;

  using Members =
      Fields<Field<&LevelData::Level, "le">, Field<&LevelData::PhaseList, "phl">, Field<&LevelData::Type, "lt">,
             Field<&LevelData::EndType, "let">, Field<&LevelData::LevelCoin, "lco">,
             Field<&LevelData::LevelSeconds, "ls">, Field<&LevelData::ChronoTileId, "ci">>;

  LevelData() = default;
  LevelData(std::int32_t level, std::int32_t phaseCount);
  LevelData(const LevelData& other, Stages stages);
};

}  // namespace quillon
