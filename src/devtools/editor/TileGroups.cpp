/*
 * Changes groups of tiles, and turns them into lists of keys and back, so that they can be stored
 * without the tile objects.
 */
#include "devtools/editor/TileGroups.h"

#include "devtools/editor/DesignRules.h"

namespace quillon {

void TileGroups::Rename(const std::string& oldName, const std::string& newName) {
  if (!Find(oldName)) return;
  // Copied before Delete takes the group away; a rename to the same name thus keeps its tiles.
  TileList tiles = *Find(oldName);
  Delete(oldName);
  groups_[newName] = std::move(tiles);
}

void TileGroups::Dismiss(TileItem& tile) {
  for (auto& group : groups_) std::erase(group.Value, Ref(tile));
}

TileGroups::Keys TileGroups::ToKeys(const LevelCreateData& level) const {
  const auto keys = KeysOnLoading(level);
  Keys saved;
  for (const auto& [name, tiles] : groups_) {
    // Made before the tiles are gone through, so that a group without any is saved too.
    std::vector<std::string>& ofGroup = saved[name];
    for (const Ref<TileItem>& tile : tiles) ofGroup.push_back(keys.at(tile->TileItemData.get()));
  }
  return saved;
}

void TileGroups::AddFromKeys(const Keys& groups, const TileList& tiles) {
  for (const auto& [name, keys] : groups) {
    TileList& group = groups_[name];
    for (const std::string& key : keys) {
      // A key that no tile on the board has is passed over; its group exists all the same.
      const auto tile = std::ranges::find_if(tiles, [&](const Ref<TileItem>& one) { return one->Key() == key; });
      if (tile != tiles.end()) group.push_back(*tile);
    }
  }
}

}  // namespace quillon
