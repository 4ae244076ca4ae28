#include "gameplay/GameplayComponents.h"

#include "engine/scene/ComponentType.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/GridGenerator.h"
#include "gameplay/board/TileAnimationHolder.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/board/TilePicture.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {

void RegisterGameplayComponents() {
  ComponentType::Register<GameplayCollectionArea, GameplayScene, GridGenerator, TileAnimationHolder, TileGenerator,
                          TileItem, TilePicture>();
}

}  // namespace quillon
