/*
 * Fills the picture tables of the level editor: those of the obstacles once, when the component is
 * created, and the faces of the item ids whenever a tile set is chosen.
 */
#include "devtools/editor/LevelCreatorSpriteManager.h"

#include "data/Game.h"
#include "data/assets/TileData.h"

namespace quillon {

void LevelCreatorSpriteManager::OnCreated() {
  if (!Instance()) *instance_ = this;
  for (std::size_t i = 0; i < collectableObstacleSpritesKey_.size(); i++) {
    // Key and value belong together by position; at() throws if there are fewer pictures than
    // kinds.
    collectableObstacleSprites[collectableObstacleSpritesKey_[i]] = collectableObstacleSpritesValue_.at(i);
  }
  obstacleSprites.resize(EnumValues<TileType>().size());
  SetIdSpriteList(nullptr);
}

void LevelCreatorSpriteManager::SetIdSpriteList(const TileData* set) {
  idSprites->clear();
  const Game& game = PlayedGame();
  if (!game.TileData) return;
  const TileData& chosen = set ? *set : *game.TileData;
  for (const TileData::GuaranteedTileSetDataItem& face : game.TileData->GuaranteedTileSetData) {
    const auto group = std::ranges::find(chosen.TileSets, face.TileSetId, &TileData::TileSetData::TileSetId);
    // A face's place in the list stands for its item id, so leaving one out would shift all behind
    // it. The list ends at the first that is missing instead. A negative index becomes huge in the
    // cast and ends it too.
    if (group == chosen.TileSets.end() || std::size_t(face.TileIndex) >= group->TileSetItems.size()) return;
    idSprites->push_back(group->TileSetItems[std::size_t(face.TileIndex)].TileSetItemSprite);
  }
}

}  // namespace quillon
