/*
 * Builds, edits and queries a level of phases, layers and tiles. Phases and layers are reached
 * through lookups that turn numbers from 1 into places from 0 and answer null outside the range,
 * and the editing methods rest on these. A level without data simply has no phases, so most
 * queries need no check of their own. The current phase and layer are shared state, and the layer
 * is judged by the phase that is current.
 */
#include "data/levels/LevelCreateData.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>
#include <utility>

namespace quillon {

LevelCreateData::LevelCreateData(const LevelCreateData& other, Stages stages, std::string_view difficulty)
    : LevelCreateData(other) {
  std::int32_t more = 0;
  // Reading stops at the comma, so "2,5" adds 2. A text that doesn't start with a number leaves 0.
  std::from_chars(difficulty.data(), difficulty.data() + difficulty.size(), more);
  // Taken before the level data is replaced below, so it counts the phases of the design. The
  // lists may differ in length, hence the smaller.
  const std::size_t phases = std::min<std::size_t>(GetTotalPhaseCount(), TotalItemCounts.size());
  for (std::size_t phase = 0; phase < phases; phase++) TotalItemCounts[phase] += more;

  if (LevelData) LevelData = quillon::LevelData(*LevelData, stages);
  if (stages == Stages::LastOnly && !TotalItemCounts.empty()) {
    // With two phases, counts of 4 and 6 and a difficulty of "2,5" become 6 and 8, then 8 and 8.
    std::ranges::fill(TotalItemCounts, std::int32_t(TotalItemCounts.back()));
  }
}

LevelCreateData LevelCreateData::Instantiate(std::int32_t level, std::int32_t phaseCount,
                                             std::span<const std::int32_t> layerCounts) {
  if (level < 1) throw std::invalid_argument("level can not be smaller than 1");
  if (phaseCount < 1) throw std::invalid_argument("phase can not be smaller than 1");
  LevelCreateData data;
  data.CurrentPhase = 1;
  // Must come before the layers are made, since without level data there are no phases to give
  // them to.
  data.LevelData.emplace(level, phaseCount);
  data.SetLayersOfPhases(layerCounts);
  return data;
}

std::int32_t LevelCreateData::GetTotalPhaseCount() const {
  return LevelData ? static_cast<std::int32_t>(LevelData->PhaseList.size()) : 0;
}

std::int32_t LevelCreateData::GetTotalLayerCount(std::int32_t phase) const {
  const PhaseData* data = GetPhaseData(phase);
  return data ? static_cast<std::int32_t>(data->Layers.size()) : 0;
}

// Ordered by phase, then layer. The pointers are shared with the level, so a change to a tile
// shows in both, and empty places come along as null.
std::vector<std::shared_ptr<TileItemData>> LevelCreateData::GetAllTileDataList() const {
  std::vector<std::shared_ptr<TileItemData>> tiles;
  for (std::int32_t phase = 1; phase <= GetTotalPhaseCount(); phase++) {
    for (const LayerData& layer : GetPhaseData(phase)->Layers) {
      tiles.insert(tiles.end(), layer.TileItems.begin(), layer.TileItems.end());
    }
  }
  return tiles;
}

// Counts empty places too, and so agrees with the length of `GetAllTileDataList`.
std::int32_t LevelCreateData::GetTotalTileDataCount() const {
  std::size_t count = 0;
  for (std::int32_t phase = 1; phase <= GetTotalPhaseCount(); phase++) {
    for (const LayerData& layer : GetPhaseData(phase)->Layers) count += layer.TileItems.size();
  }
  return static_cast<std::int32_t>(count);
}

LevelData::LevelType LevelCreateData::GetLevelType() const {
  return LevelData ? LevelData->Type : quillon::LevelData::LevelType::Default;
}

std::int32_t LevelCreateData::GetStarCount() const {
  switch (GetLevelType()) {
    case quillon::LevelData::LevelType::Hard:
      return 2;
    case quillon::LevelData::LevelType::SuperHard:
      return 3;
    default:
      return 1;
  }
}

const PhaseData* LevelCreateData::GetPhaseData(std::int32_t phase) const {
  // The range check also guards the level data, as the count is 0 without it.
  return phase >= 1 && phase <= GetTotalPhaseCount() ? &LevelData->PhaseList[std::size_t(phase) - 1] : nullptr;
}

PhaseData* LevelCreateData::GetPhaseData(std::int32_t phase) {
  // Lets the const version do the check; the cast is allowed because this object is not const
  // here.
  return const_cast<PhaseData*>(std::as_const(*this).GetPhaseData(phase));
}

LayerData* LevelCreateData::GetLayerData(std::int32_t phase, std::int32_t layer) {
  // A phase that doesn't exist has 0 layers, so its null pointer is never followed.
  return layer >= 1 && layer <= GetTotalLayerCount(phase) ? &GetPhaseData(phase)->Layers[std::size_t(layer) - 1]
                                                          : nullptr;
}

std::vector<std::shared_ptr<TileItemData>>* LevelCreateData::GetTileDataList(std::int32_t phase, std::int32_t layer) {
  LayerData* data = GetLayerData(phase, layer);
  return data ? &data->TileItems : nullptr;
}

void LevelCreateData::AddTileItem(std::shared_ptr<TileItemData> tile) {
  // The tile must not be null. The layer is looked up first, because the pointer is given away
  // afterwards.
  LayerData* layer = GetLayerData(tile->Phase, tile->Layer);
  if (layer) layer->AddTileItem(std::move(tile));
}

void LevelCreateData::RemoveTileItem(const TileItemData& tile) {
  if (LayerData* layer = GetLayerData(tile.Phase, tile.Layer)) layer->RemoveTileItem(tile);
}

void LevelCreateData::RemoveAllTileItemsOfGrid(const TileItemData& tile, bool removeOnlyStackedItems) {
  LayerData* layer = GetLayerData(tile.Phase, tile.Layer);
  if (!layer) return;
  // Empty places go in either case, even if only stacked items are to be removed.
  std::erase(layer->TileItems, nullptr);
  if (!removeOnlyStackedItems) layer->RemoveTileItem(tile);  // no tile is part of a stack
}

bool LevelCreateData::SetCurrentPhase(std::int32_t phase) {
  const bool exists = GetPhaseData(phase);
  // A phase that doesn't exist changes nothing. `CurrentLayer` stays as it was either way.
  if (exists) CurrentPhase = phase;
  return exists;
}

bool LevelCreateData::SetCurrentLayer(std::int32_t layer) {
  // Judged by the current phase, so set the phase first.
  const bool exists = GetLayerData(CurrentPhase, layer);
  if (exists) CurrentLayer = layer;
  return exists;
}

bool LevelCreateData::IsLastLayerAndPhase() const {
  const std::int32_t phases = GetTotalPhaseCount();
  return phases > 0 && CurrentPhase == phases && CurrentLayer == GetTotalLayerCount(phases);
}

void LevelCreateData::SetLayersOfPhases(std::span<const std::int32_t> layerCounts) {
  // Happens even if no layer is added below.
  CurrentLayer = 1;
  const std::size_t phases = std::min<std::size_t>(GetTotalPhaseCount(), layerCounts.size());
  for (std::size_t i = 0; i < phases; i++) {
    PhaseData& phase = LevelData->PhaseList[i];
    // Layers that exist are kept, whatever their number, so a second call adds nothing to them.
    if (!phase.Layers.empty()) continue;
    for (std::int32_t layer = 0; layer < layerCounts[i]; layer++) phase.AddLayer();
  }
}

void LevelCreateData::ReadjustPhaseAndLayer(std::int32_t phaseCount, std::span<const std::int32_t> layerCounts) {
  if (!LevelData) return;
  std::vector<PhaseData>& phases = LevelData->PhaseList;
  const std::size_t oldCount = phases.size(), newCount = std::size_t(std::max(phaseCount, 0));
  if (newCount < oldCount) phases.resize(newCount);
  while (phases.size() < newCount) phases.push_back({static_cast<std::int32_t>(phases.size()) + 1, {}});

  // Phases beyond the end of `layerCounts` keep the layers they have.
  for (std::size_t i = 0; i < std::min(newCount, layerCounts.size()); i++) {
    const std::size_t layers = std::size_t(std::max(layerCounts[i], 0));
    while (phases[i].Layers.size() < layers) phases[i].AddLayer();
    // There are enough layers by now, so this can only cut. With 3 layers and 2 listed, 3 stay if
    // the number of phases is the same, and 2 if it changed.
    if (newCount != oldCount) phases[i].Layers.resize(layers);
  }
}

}  // namespace quillon
