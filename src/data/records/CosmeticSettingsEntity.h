#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// Which looks of the tiles the player has, and which one is in use.
struct CosmeticSettingsEntity {
  std::vector<std::int32_t> AvailableTileSets;
  std::int32_t SelectedTileSet = 0;

  using Members = Fields<Field<&CosmeticSettingsEntity::AvailableTileSets, "ats">,
                         Field<&CosmeticSettingsEntity::SelectedTileSet, "sts">>;

  bool Owns(std::int32_t set) const { return std::ranges::find(AvailableTileSets, set) != AvailableTileSets.end(); }
  /// Another one than the game comes with.
  bool HasChoice() const {
    return std::ranges::any_of(AvailableTileSets, [](std::int32_t set) { return set != 0; });
  }

  static CosmeticSettingsEntity FirstRun() { return {.AvailableTileSets = {0}, .SelectedTileSet = 0}; }
};

}  // namespace quillon
