#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/levels/LevelData.h"

namespace quillon {

/// A level as it was designed, and the level in play. Phases and layers count from 1 in all of its functions.
///
/// A plain copy has tiles of its own, so that the faces dealt to it stay there.
struct LevelCreateData {
  /// The time stamp of all levels that come from the recipe, and not from a designer's hand.
  static constexpr std::int64_t MadeByRecipe = 1'735'689'600;

  std::optional<quillon::LevelData> LevelData;  ///< none in a place of a bundle that no level was made for yet
  std::int32_t CurrentLayer = 0;
  std::int32_t CurrentPhase = 0;
  std::vector<std::int32_t> TotalItemCounts;  ///< by phase: how many faces are dealt
  bool UseCustomItemIds = false;              ///< tiles that have a face already keep it
  std::string UpdateVersionString;
  std::int64_t CreationTimeStamp = 0;  ///< seconds since 1970

  // Notes of the level editor. Nobody else reads them, and nobody at all the last.
  std::vector<std::int32_t> GuaranteedItemSets;
  bool SetChronoRandom = false;
  std::int32_t RandomChronoCount = 0;

  using Members =
      Fields<Field<&LevelCreateData::LevelData, "led">, Field<&LevelCreateData::CurrentLayer, "cul">,
             Field<&LevelCreateData::CurrentPhase, "cup">, Field<&LevelCreateData::TotalItemCounts, "tic">,
             Field<&LevelCreateData::GuaranteedItemSets, "gis">, Field<&LevelCreateData::UseCustomItemIds, "uci">,
             Field<&LevelCreateData::SetChronoRandom, "scr">, Field<&LevelCreateData::RandomChronoCount, "rcr">,
             Field<&LevelCreateData::UpdateVersionString, "uvs">, Field<&LevelCreateData::CreationTimeStamp, "lct">>;

  LevelCreateData() = default;
  /// The copy that is played. The first number of `difficulty`, "2,5", is added to the faces of every phase.
  LevelCreateData(const LevelCreateData& other, Stages stages, std::string_view difficulty = {});
  /// A new level without tiles. Throws std::invalid_argument if the level or the number of phases is below 1. For the
  /// level editor.
  static LevelCreateData Instantiate(std::int32_t level, std::int32_t phaseCount,
                                     std::span<const std::int32_t> layerCounts);

  std::int32_t GetTotalPhaseCount() const;
  std::int32_t GetTotalLayerCount(std::int32_t phase) const;
  std::vector<std::shared_ptr<TileItemData>> GetAllTileDataList() const;
  std::int32_t GetTotalTileDataCount() const;
  quillon::LevelData::LevelType GetLevelType() const;
  /// How many stars a win is worth.
  std::int32_t GetStarCount() const;

  // What the numbers refer to, or none if there is no such phase or layer.
  const PhaseData* GetPhaseData(std::int32_t phase) const;
  PhaseData* GetPhaseData(std::int32_t phase);
  PhaseData* GetCurrentPhaseData() { return GetPhaseData(CurrentPhase); }
  const PhaseData* GetCurrentPhaseData() const { return GetPhaseData(CurrentPhase); }
  LayerData* GetLayerData(std::int32_t phase, std::int32_t layer);
  LayerData* GetCurrentLayerData() { return GetLayerData(CurrentPhase, CurrentLayer); }  ///< for the level editor
  /// Nothing in this game calls it.
  std::vector<std::shared_ptr<TileItemData>>* GetTileDataList(std::int32_t phase, std::int32_t layer);

  // Designing. A tile's own phase and layer tell where it belongs; if there is no such layer, nothing happens.
  void AddTileItem(std::shared_ptr<TileItemData> tile);
  void RemoveTileItem(const TileItemData& tile);
  /// Removes every tile on the same cell, and the places of tiles that are gone.
  void RemoveAllTileItemsOfGrid(const TileItemData& tile, bool removeOnlyStackedItems = false);
  bool SetCurrentPhase(std::int32_t phase);
  bool SetCurrentLayer(std::int32_t layer);
  bool IsLastLayerAndPhase() const;
  /// Gives phases without layers as many as listed.
  void SetLayersOfPhases(std::span<const std::int32_t> layerCounts);
  /// Brings the level to this many phases and layers. Layers beyond the count only go if the number of phases changes.
  void ReadjustPhaseAndLayer(std::int32_t phaseCount, std::span<const std::int32_t> layerCounts);
};

}  // namespace quillon
