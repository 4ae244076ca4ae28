#pragma once
#include <map>
#include <vector>

#include "data/levels/TileItemData.h"
#include "engine/core/ClassState.h"
#include "engine/draw/Art.h"
#include "engine/scene/Component.h"

namespace quillon {

/// The pictures of the level editor. Outside of it there are none.
class LevelCreatorSpriteManager : public Component {
 public:
  static LevelCreatorSpriteManager* Instance() { return instance_->Get(); }

  std::vector<SpriteRef> obstacleSprites;                      ///< by kind of tile
  std::map<TileType, SpriteRef> collectableObstacleSprites;    ///< of those that are open from the start
  static inline ClassState<std::vector<SpriteRef>> idSprites;  ///< of the item ids, from 1

  void OnCreated() override {
    if (!Instance()) *instance_ = this;
  }

 private:
  static inline ClassState<Ref<LevelCreatorSpriteManager>> instance_;
};

}  // namespace quillon
