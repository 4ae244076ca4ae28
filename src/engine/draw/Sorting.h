#pragma once
#include <compare>
#include <cstdint>

namespace quillon {

/// The layers of the screen, from back to front.
enum class SortingLayer : std::uint8_t {
  Default,
  Background,
  CanvasBelowWorldspace,
  Worldspace,
  Canvas,
  CanvasTop,
  Popup,
  Splash,
};

/// What comes before what: first by layer, then by order, then by place.
struct SortingPlace {
  SortingLayer Layer = SortingLayer::Default;
  std::int32_t Order = 0;
  std::uint32_t Serial = 0;  ///< a place in the tree, or in the order of creation

  auto operator<=>(const SortingPlace&) const = default;
};

/// A number higher than all before.
std::uint32_t NextSortingSerial();

}  // namespace quillon
