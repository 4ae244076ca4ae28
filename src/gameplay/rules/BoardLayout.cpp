/*
 * Works out once which places cover which, and a fixed order of places, so that a board can look
 * both up during play. The constructor compares every place with every other, and the tile's
 * position in the level becomes its number.
 */
#include "gameplay/rules/BoardLayout.h"

#include <algorithm>
#include <numeric>
#include <tuple>

namespace quillon {
namespace {

std::vector<BoardLayout::Place> PlacesOf(const PhaseData& phase) {
  std::vector<BoardLayout::Place> places;
  for (const LayerData& layer : phase.Layers) {
    for (const auto& tile : layer.TileItems) {
      places.push_back(PlaceOf(*tile));
    }
  }
  return places;
}

}  // namespace

BoardLayout::Place PlaceOf(const TileItemData& tile) {
  return {tile.GridData.X, tile.GridData.Y, tile.Layer, tile.Type};
}

bool IsBound(TileType type) {
  return type == TileType::TetheredTile || type == TileType::MysteryTile || type == TileType::CageSeeThroughTile ||
         type == TileType::CageMatteTile;
}

BoardLayout::BoardLayout(const PhaseData& phase) : BoardLayout(PlacesOf(phase)) {}

BoardLayout::BoardLayout(std::vector<Place> places) : places_(std::move(places)), coverCounts_(places_.size()) {
  for (const Place& upper : places_) {
    // The lists lie end to end in below_. If place 2 of three covers 0 and 1, starts_ becomes 0,
    // 0, 0, 2; the extra last entry closes the final list.
    starts_.push_back(std::uint32_t(below_.size()));
    for (std::size_t lower = 0; lower < places_.size(); lower++) {
      if (!Covers(upper, places_[lower])) continue;
      below_.push_back(std::uint16_t(lower));
      coverCounts_[lower]++;
    }
  }
  starts_.push_back(std::uint32_t(below_.size()));

  order_.resize(places_.size());
  std::iota(order_.begin(), order_.end(), std::uint16_t(0));
  std::ranges::sort(order_, {}, [&](std::uint16_t place) {
    // Within a layer a smaller X - Y comes first, and the place's number settles ties, so the
    // order is always the same.
    return std::tuple(places_[place].Layer, places_[place].X - places_[place].Y, place);
  });
}

}  // namespace quillon
