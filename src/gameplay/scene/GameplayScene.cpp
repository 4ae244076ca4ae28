#include "gameplay/scene/GameplayScene.h"

namespace quillon {

/// There are no tiles to take yet.
void GameplayScene::CollectStep100Tiles() {}

}  // namespace quillon
