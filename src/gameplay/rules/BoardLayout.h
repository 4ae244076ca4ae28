#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "data/levels/LevelData.h"

namespace quillon {

/// The places of one phase's tiles, and which of them covers which. Places are numbered as the level lists its tiles:
/// layer by layer.
class BoardLayout {
 public:
  struct Place {
    std::int32_t X = 0;
    std::int32_t Y = 0;
    std::int32_t Layer = 1;
    TileType Type = TileType::DefaultTile;
  };

  explicit BoardLayout(const PhaseData& phase);
  explicit BoardLayout(std::vector<Place> places);

  int Count() const { return static_cast<int>(places_.size()); }
  const Place& operator[](int place) const { return places_[std::size_t(place)]; }

  /// The places that a tile here covers.
  std::span<const std::uint16_t> Below(int place) const {
    return {below_.data() + starts_[std::size_t(place)], below_.data() + starts_[std::size_t(place) + 1]};
  }
  /// By how many tiles each place is covered when all lie there.
  const std::vector<std::uint16_t>& CoverCounts() const { return coverCounts_; }
  /// The places as the board lists them: from the lowest layer up, within a layer from the bottom left to the top
  /// right.
  const std::vector<std::uint16_t>& Order() const { return order_; }

 private:
  std::vector<Place> places_;
  std::vector<std::uint16_t> below_, order_;
  std::vector<std::uint32_t> starts_;  ///< where the places below each one begin
  std::vector<std::uint16_t> coverCounts_;
};

BoardLayout::Place PlaceOf(const TileItemData& tile);

/// Whether a tile of that type stays where it is in a shuffle, until it was in the tray once.
bool IsBound(TileType type);

/// Whether a tile on one place locks a tile on the other.
constexpr bool Covers(const BoardLayout::Place& upper, const BoardLayout::Place& lower) {
  // Levels from outside may hold any numbers.
  auto areNear = [](std::int64_t a, std::int64_t b) { return a - b >= -1 && a - b <= 1; };
  return upper.Layer > lower.Layer && areNear(upper.X, lower.X) && areNear(upper.Y, lower.Y);
}

}  // namespace quillon
