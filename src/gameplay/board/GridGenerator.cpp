/*
 * Builds the half-tile cells of a board and, for the editor, one tappable point in each, then
 * reports their range and switches the points on and off. The cells are replaced by each
 * GenerateGrids, the list of points only by one that asks for Tappable.
 */
#include "gameplay/board/GridGenerator.h"

#include "devtools/editor/ClickablePoint.h"
#include "engine/scene/Instantiate.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GridGenerator>();

const std::vector<GridData>& GridGenerator::GenerateGrids(std::int32_t columns, std::int32_t rows, Vec2 size,
                                                          Points points) {
  if (points == Points::Tappable) clickablePoints_.clear();
  grids_.clear();
  // With 7 columns and a width of 7 the step is 0.5: x runs from 0 to 12 and the places from -3 to
  // 3. The width alone sets the step, in both directions.
  float step = size.x / (2 * float(columns));
  Vec2 first{step - size.x / 2, size.y / 2 - step + 0.5f};
  for (std::int32_t y = 0; y <= 2 * rows - 2; ++y) {
    for (std::int32_t x = 0; x <= 2 * columns - 2; ++x) {
      const GridData& cell = grids_.emplace_back(GridData{x, y, first + Vec2{float(x), -float(y)} * step});
      if (points == Points::None) continue;
      ClickablePoint& point = Instantiate(*ClickablePointTemplate, PointParent.Get());
      point.Initialize(cell, cell.TransformPosition);
      clickablePoints_.push_back(point);
    }
  }
  return grids_;
}

// Without cells the start values remain, so yMin is 999 and yMax 0.
GridGenerator::Boundaries GridGenerator::GetGridBoundaries() const {
  Boundaries range;
  for (const GridData& cell : grids_) {
    range.xMax = std::max(range.xMax, cell.X);
    range.xMin = std::min(range.xMin, cell.X);
    range.yMax = std::max(range.yMax, cell.Y);
    range.yMin = std::min(range.yMin, cell.Y);
  }
  return range;
}

void GridGenerator::ArrangeClickablePoints(bool isActive) {
  for (const Ref<ClickablePoint>& point : clickablePoints_) point->Owner().SetActive(isActive);
}

void GridGenerator::FlipClickablePoints() {
  for (const Ref<ClickablePoint>& point : clickablePoints_) point->Owner().SetActive(!point->Owner().IsActive());
}

}  // namespace quillon
