#include "devtools/editor/TileGroups.h"

#include "data/persistence/SaveManager.h"
#include "devtools/editor/DesignRules.h"

namespace quillon {

void TileGroups::Rename(const std::string& oldName, const std::string& newName) {
  if (!Find(oldName)) return;
  TileList tiles = *Find(oldName);
  Delete(oldName);
  groups_[newName] = std::move(tiles);
}

void TileGroups::Dismiss(TileItem& tile) {
  for (auto& group : groups_) std::erase(group.Value, Ref(tile));
}

void TileGroups::Save(const LevelCreateData& level) const {
  // Not the keys that the tiles have now: those change with every tile that is placed or moved.
  const auto keys = KeysOnLoading(level);
  SaveManager::TileGroups saved;
  for (const auto& [name, tiles] : groups_) {
    std::vector<std::string>& ofGroup = saved[name];
    for (const Ref<TileItem>& tile : tiles) ofGroup.push_back(keys.at(tile->TileItemData.get()));
  }
  SaveManager::SaveLevelCreatorGroups(saved, level.LevelData->Level);
}

void TileGroups::Load(const LevelCreateData& level, const TileList& tiles) {
  for (const auto& [name, keys] : SaveManager::LoadLevelCreatorSpecificLevelGroup(level.LevelData->Level)) {
    TileList& group = groups_[name];
    for (const std::string& key : keys) {
      const auto tile = std::ranges::find_if(tiles, [&](const Ref<TileItem>& one) { return one->Key() == key; });
      if (tile != tiles.end()) group.push_back(*tile);
    }
  }
}

}  // namespace quillon
