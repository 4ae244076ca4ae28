/*
 * Counts what is taken beside a tile, above it or elsewhere, and opens the tile once enough has
 * happened. Neighbour notices drive the layers and the frame, TileCollected events drive the glass
 * and the cage. The layers, the glass and the frame measure currentMatchCount against
 * requiredMatchCount, and the tile's Collectable flag tells them that it is open already. Every
 * Init runs the base Init first and sets its own count, skin or flag after it.
 */
#include "gameplay/board/obstacles/ObstacleTiles.h"

#include "app/Feedback.h"
#include "data/assets/Motions.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/utils/UtilsSkeleton.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

// Layers.

void LayerObstacleTile::Init() {
  ObstacleBehaviour::Init();
  requiredMatchCount = kind_.Layers;
}

void LayerObstacleTile::NeighbourCollected(Direction /*side*/) {
  // The count goes on once the tile is open, so it is the check of Collectable that prevents a
  // second opening. With 2 layers the first notice shows stage 1 and the second breaks it; with 1
  // layer the first one breaks it.
  ++currentMatchCount;
  if (TileBase->Collectable) return;
  if (currentMatchCount < requiredMatchCount) {
    PlayParticle();
    ShowPicture(std::size_t(currentMatchCount));
    PlaySound(kind_.Crack);
    return;
  }
  ClearObstacle();
  HidePicture();
  Open();
}

void LayerObstacleTile::ClearObstacle() {
  PlayParticle(kind_.BreakParticle);
  PlaySound(kind_.Break);
}

// Glass.

void SeeThroughObstacleTileX3::Init() {
  ObstacleBehaviour::Init();
  requiredMatchCount = 3;
}

void SeeThroughObstacleTileX3::OnEvent(GameplayEvents::TileCollected e) {
  if (e.Undo || TileBase->IsCollected || TileBase->Collectable || TileBase->IsLocked) return;
  // An event marked ZipperSecond counts only when the count has begun. If the first of the pair
  // came while the glass was still locked, the count is 0 and the second is skipped too.
  if (currentMatchCount == 0 && e.ZipperSecond) return;
  PlayParticle();
  if (++currentMatchCount < requiredMatchCount) {
    ShowPicture(std::size_t(currentMatchCount));
    PlaySound(Sounds::GlassBreak1);
    return;
  }
  HidePicture();
  Open();
  PlaySound(Sounds::GlassBreak2);
}

void SeeThroughObstacleTileX3::ClearObstacle() {
  PlayParticle();
  PlaySound(Sounds::GlassBreak2);
}

// Hidden faces.

void FlippedObstacleTile::HigherLayerCleared() {
  ++currentMatchCount;
  if (TileBase->Collectable) return;
  Open();
  // The fade needs the picture enabled until its end, so HidePicture isn't used. The callback
  // holds the picture, not this.
  Ref<SpriteRenderer> picture = ObstacleImage;
  MotionOf<DoFade>(AnimationItemLabel::FlippedObstacleFadeOut)
      .StartSingle(picture)
      .OnCompleted([picture] { picture->SetEnabled(false); }, picture);
}

void MysteryTile::Init() {
  ObstacleBehaviour::Init();
  TileBase->Collectable = true;
}

void MysteryTile::FlipTile() {
  HidePicture();
  PlaySound(Sounds::Dice);
}

// Frames.

void FrameObstacleTile::Init() {
  ObstacleBehaviour::Init();
  frameInt_ = TileBase->TileItemData->FrameInt;
  // ShowSides reads frameInt_, so that has to be set before.
  requiredMatchCount = ShowSides();
}

std::int32_t FrameObstacleTile::ShowSides() const {
  std::vector<std::string> skins;
  constexpr std::pair<Direction, const char*> Sides[] = {{Direction::Right, "PIZZA_SKINS/RIGHT"},
                                                         {Direction::Down, "PIZZA_SKINS/DOWN"},
                                                         {Direction::Left, "PIZZA_SKINS/LEFT"},
                                                         {Direction::Up, "PIZZA_SKINS/UP"}};
  for (auto [side, skin] : Sides) {
    if (CheckFrameDirection(side)) skins.push_back(skin);
  }
  if (Skeleton) UtilsSkeleton::ChangeSkins(*Skeleton, skins);
  return std::int32_t(skins.size());
}

void FrameObstacleTile::NeighbourCollected(Direction side) {
  if (!CheckFrameDirection(side)) return;
  PlayParticle(0, -5);
  PlaySound(Sounds::Pizza);
  // The check above makes sure that the side is still in the sum. Once subtracted, a second notice
  // from the same side is ignored.
  frameInt_ -= std::int32_t(side);
  ShowSides();
  if (++currentMatchCount < requiredMatchCount || TileBase->Collectable) return;
  HidePicture();
  Open();
}

// Takes the sum apart from the first side in the list to the last: one whose value still fits is
// in it, and is subtracted before the next is tried. This holds only while each value is larger
// than all those after it together, so the list has to follow the values of Direction.
bool FrameObstacleTile::CheckFrameDirection(Direction side, std::int32_t sides) {
  for (Direction one : {Direction::Left, Direction::Down, Direction::Right, Direction::Up}) {
    if (sides < std::int32_t(one)) continue;
    if (one == side) return true;
    sides -= std::int32_t(one);
  }
  return false;
}

// Cages.

void CageTile::Init() {
  ObstacleBehaviour::Init();
  SetCageSkin(TileBase->InitialMask());
  SetCaged(!TileBase->TileItemData->InitiallyCollectable);
  UtilsSkeleton::Complete(*Skeleton);
  Skeleton->ApplyAnimation();
}

void CageTile::SetPickPriority(bool initialize) {
  ObstacleBehaviour::SetPickPriority(initialize);
  SetCageSkin(initialize ? TileBase->InitialMask() : TileBase->IsLocked);
}

void CageTile::SetCaged(bool isCaged) {
  isCaged_ = isCaged;
  TileBase->Collectable = !isCaged;
  Skeleton->TimeScale = isCaged ? 1 : 0.5f;
  Skeleton->Play(isCaged ? "close" : "open");
}

void CageTile::SetCageSkin(bool locked) {
  const std::string shade = locked ? "_D" : "";
  // A locked CageMysteryTile gets "_CAGE_D" and "_MYSTERY_D", an unlocked CageMatteTile just
  // "_STORE".
  std::vector<std::string> skins{(TileBase->TileType == TileType::CageMatteTile ? "_STORE" : "_CAGE") + shade};
  if (TileBase->TileType == TileType::CageMysteryTile) skins.push_back("_MYSTERY" + shade);
  UtilsSkeleton::ChangeSkins(*Skeleton, skins);
}

void CageTile::OnEvent(GameplayEvents::TileCollected e) {
  if (TileBase->IsCollected || TileBase->IsCollectedBefore() || e.Undo || e.Hint || e.ZipperSecond) return;
  // The state flips first, so the sound below is chosen by the new one.
  SetCaged(!isCaged_);
  const bool isCurtain = TileBase->TileType == TileType::CageMatteTile;
  PlaySound(isCaged_ ? (isCurtain ? Sounds::Curtain : Sounds::Cage)
                     : (isCurtain ? Sounds::CurtainOpen : Sounds::CageOpen));
}

void CageTile::DisableCageSkeleton() { Skeleton->SetEnabled(false); }

// Others.

void TetheredObstacleTile::Init() {
  ObstacleBehaviour::Init();
  UtilsSkeleton::ChangeSkins(*Skeleton, {"ZIPPER"});
  Skeleton->Layer = SortingLayer::Canvas;
  TileBase->Collectable = true;
}

void ChronoTile::SetPickPriority(bool /*initialize*/) {
  // Covered or free, it gets the same priority; the base isn't asked.
  if (!TileBase->IsCollectedBefore()) TileBase->PickPriority = 2;
}

}  // namespace quillon
