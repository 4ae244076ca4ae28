#include "gameplay/rules/TrayRules.h"

#include <algorithm>

namespace quillon {
namespace {

/// The face of the leftmost two neighbours that are alike.
std::int32_t FindPair(std::span<const std::int32_t> tray) {
  for (std::size_t i = 1; i < tray.size(); i++) {
    if (tray[i] != Joker && tray[i] == tray[i - 1]) return tray[i];
  }
  return Joker;
}

}  // namespace

std::size_t FindTrayPlace(std::span<const std::int32_t> tray, std::int32_t collected) {
  for (std::size_t i = tray.size(); i > 0; i--) {
    if (tray[i - 1] == collected) return i;
  }
  return tray.size();
}

std::optional<Triple> FindTriple(std::span<const std::int32_t> tray, std::int32_t collected) {
  // A joker joins the leftmost pair. Two tiles with a face take the jokers that wait in the tray.
  const std::int32_t face = collected == Joker ? FindPair(tray) : collected;
  const bool takesJokers = collected == Joker || std::ranges::count(tray, face) == 2;

  Triple triple;
  std::size_t joined = 0;
  bool hasJoker = false;
  for (std::size_t i = 0; i < tray.size() && joined < 3; i++) {
    if (tray[i] != face && !(takesJokers && tray[i] == Joker)) continue;
    triple.Places[joined++] = i;
    hasJoker |= tray[i] == Joker;
  }
  if (joined < 3) return {};
  if (hasJoker) triple.Spare = face;
  return triple;
}

}  // namespace quillon
