/*
 * Builds levels, copies them and cuts them down to their last phase. Copying a layer gives the
 * copy new tiles, and phases and levels get the same through their default copies, so changes to a
 * copy's tiles leave the source alone.
 */
#include "data/levels/LevelData.h"

#include <algorithm>
#include <utility>

namespace quillon {

LayerData::LayerData(const LayerData& other) : Id(other.Id) {
  TileItems.reserve(other.TileItems.size());
  for (const auto& tile : other.TileItems) {
    TileItems.push_back(tile ? std::make_shared<TileItemData>(*tile) : nullptr);
  }
}

// The argument is already a copy or a moved layer, so the swap can't fail, and the old tiles go
// with it.
LayerData& LayerData::operator=(LayerData other) noexcept {
  Id = other.Id;
  TileItems.swap(other.TileItems);
  return *this;
}

void LayerData::RemoveTileItem(const TileItemData& tile) {
  const GridData cell = tile.GridData;  // the tile itself may go
  std::erase_if(TileItems, [&](const auto& other) { return other && other->GridData.IsSameGrid(cell); });
}

bool LayerData::IsValidPositionForSpawn(std::int32_t x, std::int32_t y) const {
  return std::ranges::none_of(
      TileItems, [&](const auto& tile) { return tile && tile->GridData.IsNeighbour(x, y) == Direction::Over; });
}

void PhaseData::AddLayer() { Layers.emplace_back(static_cast<std::int32_t>(Layers.size()) + 1); }

void PhaseData::RemoveLayer(const LayerData& layer) {
  // Goes by address: a copy of a layer with the same id removes nothing.
  std::erase_if(Layers, [&](const LayerData& other) { return &other == &layer; });
}

LevelData::LevelData(std::int32_t level, std::int32_t phaseCount) : Level(level) {
  for (std::int32_t phase = 1; phase <= phaseCount; phase++) PhaseList.push_back({phase, {}});
}

LevelData::LevelData(const LevelData& other, Stages stages) : LevelData(other) {
  if (stages == Stages::All) return;
  // Of three phases only the third stays; it and its tiles are then renumbered to 1.
  if (PhaseList.size() > 1) PhaseList.erase(PhaseList.begin(), PhaseList.end() - 1);
  for (PhaseData& phase : PhaseList) {
    phase.Index = 1;
    for (LayerData& layer : phase.Layers) {
      for (const auto& tile : layer.TileItems) {
        if (tile) tile->Phase = 1;
      }
    }
  }
  if (LevelSeconds && LevelSeconds->empty()) LevelSeconds.reset();
  // Seconds go by phase, so {60, 90} becomes {90}.
  if (LevelSeconds) LevelSeconds = {{LevelSeconds->back()}};
}

}  // namespace quillon
