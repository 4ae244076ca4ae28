/*
 * Places one point of the level creator's grid and, on a left click, announces the cell it stands
 * for.
 */
#include "devtools/editor/ClickablePoint.h"

#include "engine/draw/SpriteRenderer.h"
#include "events/SceneLevelCreatorEvents.h"
#include "gameplay/board/TileGenerator.h"

namespace quillon {

void ClickablePoint::Initialize(const GridData& cell, Vec3 position) {
  grid_ = cell;
  Place().SetLocalPosition(position);
  Place().SetLocalScale(*TileGenerator::TileScale / 2);
  // Every other point is fainter, so that whole tiles can be counted.
  const bool isHalfStep = cell.X % 2 != 0 || cell.Y % 2 != 0;
  // Cell (2, 4) keeps its size and (3, 4) gets 55 % of it. The factor applies to the present size,
  // so a second Initialize would shrink the dot again.
  if (auto* dot = Owner().Get<SpriteRenderer>(); dot && isHalfStep) dot->Size = dot->Size * 0.55f;
}

void ClickablePoint::OnClick(ClickType type) {
  if (type != ClickType::LEFT) return;
  EventBus<SceneLevelCreatorEvents::ClickActionGridPoint>::Raise({std::make_shared<GridData>(grid_)});
}

}  // namespace quillon
