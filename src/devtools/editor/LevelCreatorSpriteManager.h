#pragma once
#include <map>
#include <vector>

#include "data/levels/TileItemData.h"
#include "engine/core/ClassState.h"
#include "engine/draw/Art.h"
#include "engine/scene/Component.h"

namespace quillon {

struct TileData;

/// The pictures of the level editor. Outside of it there are none.
class LevelCreatorSpriteManager : public Component {
  // In pairs, for the designer.
  std::vector<TileType> collectableObstacleSpritesKey_;
  std::vector<SpriteRef> collectableObstacleSpritesValue_;

 public:
  static LevelCreatorSpriteManager* Instance() { return instance_->Get(); }

  std::vector<SpriteRef> obstacleSprites;  ///< by kind of tile
  SpriteRef defaultTileImage;
  using Self = LevelCreatorSpriteManager;
  using Members = Fields<Field<&Self::obstacleSprites>, Field<&Self::defaultTileImage>,
                         Field<&Self::collectableObstacleSpritesKey_, "collectableObstacleSpritesKey">,
                         Field<&Self::collectableObstacleSpritesValue_, "collectableObstacleSpritesValue">>;

  std::map<TileType, SpriteRef> collectableObstacleSprites;    ///< of those that are open from the start
  static inline ClassState<std::vector<SpriteRef>> idSprites;  ///< of the item ids, from 1

  /// Lets the item ids show the faces of this set; none for the player's.
  static void SetIdSpriteList(const TileData* set);

  void OnCreated() override;

 private:
  static inline ClassState<Ref<LevelCreatorSpriteManager>> instance_;
};

}  // namespace quillon
