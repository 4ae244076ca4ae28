/*
 * Works in cells, half a tile wide, counted from the first grid point with y running down. The
 * stroke goes on before the outline and the frames are drawn, so these are reckoned after its
 * tiles have been asked for. A stroke begins when a tile is generated in the very frame of a left
 * press on the board, and ends when no touch is left.
 */
#include "devtools/editor/views/BoardCursor.h"

#include "devtools/editor/LevelCreatorScene.h"
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/World.h"
#include "engine/system/Input.h"
#include "engine/ui/Pointer.h"
#include "gameplay/board/TileGenerator.h"

namespace quillon {

static float CellSize() { return *TileGenerator::TileScale / 2; }

void BoardCursor::OnStarted() { scene_ = World::Find<LevelCreatorScene>(); }

void BoardCursor::OnStep() {
  GoOnWithStroke();
  ShowOutline();
  FrameSelection();
}

Vec2 BoardCursor::MouseOnGrid() const {
  const Vec2 first = scene_->Grids.front().TransformPosition, mouse = View::ToWorld(Input::MousePosition());
  // World y grows upwards and grid y downwards, hence the swapped subtraction. Fractions and
  // places off the grid are left to the callers.
  return {(mouse.x - first.x) / CellSize(), (first.y - mouse.y) / CellSize()};
}

void BoardCursor::Cover(Object& picture, const GridData& cell, GridStep tiles) const {
  const Vec2 first = scene_->Grids.front().TransformPosition;
  // Neighbouring tiles are two cells apart: three from X = 4 lie on 4, 6 and 8, and their middle
  // is 4 + 3 - 1 = 6.
  const Vec2 middle{float(cell.X + tiles.X - 1), -float(cell.Y + tiles.Y - 1)};
  constexpr float unitsOfDesk = 100;
  picture.Place().SetSize(Vec2{float(tiles.X), float(tiles.Y)} * (2 * CellSize() * unitsOfDesk));
  picture.Place().SetPosition(first + middle * CellSize());
}

void BoardCursor::ShowOutline() const {
  // Hidden first, so that the early returns leave it hidden.
  Outline->SetEnabled(false);
  if (!scene_->TakesTiles() || Pointer::IsOverInterface(Input::MousePosition())) return;
  const Vec2 mouse = MouseOnGrid();
  const GridData cell{.X = std::int32_t(std::lround(mouse.x)), .Y = std::int32_t(std::lround(mouse.y))};
  const std::optional<GridStep> rectangle = scene_->PendingRectangle();
  // Where a single tile has no room, the click is meant for the one that lies there.
  if (rectangle ? !scene_->IsOnGrid(cell) : !scene_->IsFree(cell)) return;

  const GridStep tiles = rectangle.value_or(GridStep{1, 1});
  const GridData& last = scene_->Grids.back();
  Outline->SetEnabled(true);
  Outline->Tint = scene_->FindCellInTheWay(cell, tiles) ? TakenColor : FreeColor;
  // Only the picture is cut at the edge. With last.X = 10 and cell.X = 5 it gets 5 / 2 + 1 = 3
  // columns, on 5, 7 and 9.
  Cover(Outline->Owner(), cell,
        {std::min(tiles.X, (last.X - cell.X) / 2 + 1), std::min(tiles.Y, (last.Y - cell.Y) / 2 + 1)});
}

void BoardCursor::FrameSelection() {
  std::size_t shown = 0;
  for (const Ref<TileItem>& tile : scene_->SelectedTiles()) {
    if (!tile->IsActive()) continue;
    // Frames are kept for later selections, so new ones are made only when there are too few.
    if (shown == frames_.size()) frames_.push_back(Instantiate(*FrameTemplate, &Owner()));
    Cover(*frames_[shown++], tile->TileItemData->GridData, {1, 1});
  }
  for (std::size_t i = 0; i < frames_.size(); i++) frames_[i]->SetActive(i < shown);
}

void BoardCursor::OnEvent(CommonEvents::TileGenerated e) {
  const bool isByClick = Input::WentDown(MouseButton::Left) && !Pointer::IsOverInterface(Input::MousePosition());
  // A tile that the stroke itself places must not become its new first one.
  if (isByClick && !stroke_) stroke_ = Stroke{e.TileItem->TileItemData->GridData, MouseOnGrid()};
}

void BoardCursor::GoOnWithStroke() {
  if (!stroke_) return;
  const Vec2 to = MouseOnGrid(), from = std::exchange(stroke_->Last, to);
  // Snaps to whole tiles from the first: with first = 3, a place of 6.2 gives 3 + 2 * 2 = 7.
  auto inLine = [](float place, std::int32_t first) {
    return first + 2 * std::int32_t(std::lround((place - float(first)) / 2));
  };
  // A quick hand passes several tiles in one frame.
  const int steps = int(std::ceil((to - from).Length()));
  // A step is at most one cell long. If the mouse is still, steps is 0 and the division by it
  // isn't reached.
  for (int step = 1; step <= steps && !Input::Touches().empty(); step++) {
    const Vec2 place = from + (to - from) * (float(step) / float(steps));
    const GridData cell{.X = inLine(place.x, stroke_->First.X), .Y = inLine(place.y, stroke_->First.Y)};
    // Several steps can fall on one cell, and the stroke may cross tiles that lie there already.
    if (!scene_->IsFree(cell)) continue;
    EventBus<SceneLevelCreatorEvents::ClickActionGridPoint>::Raise({std::make_shared<GridData>(cell)});
  }
  if (Input::Touches().empty()) stroke_.reset();
}

}  // namespace quillon
