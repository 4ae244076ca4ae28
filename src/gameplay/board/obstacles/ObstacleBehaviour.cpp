/*
 * Lays an obstacle over a tile, as a still picture or a skeleton, and keeps the tile from being
 * taken until Open is called. The constructor builds the objects below the tile, Init closes the
 * tile and shows the obstacle, and Dispose or the destructor hides it and gives the tile its whole
 * face back. While it is closed, the obstacle also sets the tile's pick priority.
 */
#include "gameplay/board/obstacles/ObstacleBehaviour.h"

#include "gameplay/board/TileItem.h"
#include "gameplay/board/TilePicture.h"

namespace quillon {

ObstacleBehaviour::ObstacleBehaviour(std::shared_ptr<const quillon::ObstacleData> data, TileItem& tile)
    : TileBehaviourBase(tile), ObstacleData(std::move(data)) {
  Object& obstacle = Object::Make("Obstacle", &tile.Owner());
  auto place = [&](Drawable& picture) {
    picture.Layer = SortingLayer::Worldspace;
    picture.Order = tile.TileSortingOrder;  // it comes later, and so lies on the tile
  };
  ObstacleImage = obstacle.Add<SpriteRenderer>();
  place(*ObstacleImage);
  // Skeleton stays empty for an obstacle with pictures only, and Init chooses by that.
  if (!ObstacleData->UseSkeletonData) return;
  Skeleton = Object::Make("Skeleton", &obstacle).Add<SkeletonView>();
  place(*Skeleton);
  Skeleton->Data = ObstacleData->ObstacleSkeleton;
  // A tile is one unit wide in a canvas too.
  const float unit = 1 / SpriteRenderer::UnitsToAWorldUnit / FromPictureUnits(obstacle).a;
  Skeleton->Place().SetLocalScale(ObstacleData->SkeletonAnimLocalScale * unit);
  // The skeleton hangs below the obstacle object, which Init moves to the image's position. Taking
  // that off again leaves the skeleton where its data says: wanted at 0.3 with the image at 0.1,
  // it gets 0.2.
  Skeleton->Place().SetLocalPosition(ObstacleData->SkeletonAnimLocalPosition -
                                     ObstacleData->ObstacleImageLocalPosition);
}

ObstacleBehaviour::~ObstacleBehaviour() {
  // The mask sits on the tile's own picture and wouldn't go with the obstacle's objects, so it is
  // removed first.
  HidePicture();
  if (ObstacleImage) ObstacleImage->Owner().Destroy();
}

void ObstacleBehaviour::Init() {
  TileBehaviourBase::Init();
  currentMatchCount = 0;
  // OnClickRelease then ends a press instead of collecting the tile.
  TileBase->Collectable = false;
  ObstacleImage->Place().SetLocalPosition(ObstacleData->ObstacleImageLocalPosition);
  if (ObstacleData->UseObstacleMask && !ObstacleData->ObstacleSprites.empty()) {
    TileBase->TileImageNew->SetFaceMask(ObstacleData->ObstacleSprites.front(),
                                        ObstacleData->ObstacleImageLocalPosition.Flat());
  }
  if (Skeleton) {
    Skeleton->SetEnabled(true);
  } else {
    ShowPicture(0);
  }
}

void ObstacleBehaviour::Dispose() {
  TileBehaviourBase::Dispose();
  HidePicture();
}

void ObstacleBehaviour::SetPickPriority(bool initialize) {
  // At the start the covering tiles may not be known yet, so the initial mask stands in for the
  // lock. If ClosedPriority() gave 10, a closed tile would get 10 or, covered, 11; an open one
  // gets 0 or 1 unless KeepsPriority() holds it back.
  std::int32_t isCovered = initialize ? TileBase->InitialMask() : TileBase->IsLocked;
  bool isOpen = TileBase->Collectable && !KeepsPriority();
  TileBase->PickPriority = isOpen ? isCovered : ClosedPriority() + isCovered;
}

void ObstacleBehaviour::Open() {
  // Has to come first, as SetPickPriority reads it.
  TileBase->Collectable = true;
  SetPickPriority(false);
}

void ObstacleBehaviour::ShowPicture(std::size_t stage) {
  const std::vector<SpriteRef>& pictures = ObstacleData->ObstacleSprites;
  // Stages beyond the last picture keep showing the last: of three pictures, stage 5 shows index
  // 2. Without the check for none, size() - 1 would wrap around.
  if (!pictures.empty()) ObstacleImage->Sprite = pictures[std::min(stage, pictures.size() - 1)];
  ObstacleImage->Tint = White;
  ObstacleImage->SetEnabled(true);
}

void ObstacleBehaviour::HidePicture() {
  if (ObstacleImage) ObstacleImage->SetEnabled(false);
  // An empty mask shows the whole face again. The tile or its picture may already be gone when the
  // destructor calls this.
  if (ObstacleData->UseObstacleMask && TileBase && TileBase->TileImageNew) TileBase->TileImageNew->SetFaceMask({});
}

void ObstacleBehaviour::PlayParticle(std::size_t which, float z) const {
  const std::vector<Ref<Object>>& particles = ObstacleData->ObstacleParticles;
  // A stage without a particle, or with an empty entry, plays nothing.
  if (which < particles.size() && particles[which]) TileBase->SpawnParticle(*particles[which], z);
}

}  // namespace quillon
