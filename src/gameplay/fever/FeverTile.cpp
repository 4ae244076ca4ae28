/*
 * Hangs a balloon on a tile as its child, gives the tile a fixed pick priority, hides the
 * balloon's mask on collection and destroys the balloon on disposal.
 */
#include "gameplay/fever/FeverTile.h"

#include "gameplay/board/TileItem.h"

namespace quillon {

FeverTile::FeverTile(TileItem& tile, TileBalloon& balloon) : TileBehaviourBase(tile), tileBalloon_(balloon) {
  balloon.Owner().SetParent(&tile.Owner());
  balloon.Place().SetLocalPosition({0.349f, 0.127f});
}

void FeverTile::SetPickPriority(bool) {
  constexpr std::int32_t late = 14;
  // A tile that was collected before keeps the priority it has.
  if (!TileBase->IsCollectedBefore()) TileBase->PickPriority = late;
}

void FeverTile::Collect() { tileBalloon_->FeverBalloonMask->Owner().SetActive(false); }

void FeverTile::Dispose() {
  TileBehaviourBase::Dispose();
  if (tileBalloon_) tileBalloon_->Owner().Destroy();
}

void FeverTile::KillMaskTween() const {
  TileBase->KillMaskTween();
  tileBalloon_->KillMaskTween();
}

}  // namespace quillon
