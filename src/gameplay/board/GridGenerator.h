#pragma once
#include <cstdint>
#include <vector>

#include "data/levels/GridData.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/References.h"

namespace quillon {

class ClickablePoint;

/// The cells of a board, half a tile wide and high each. In the level editor there is a point to tap in each.
class GridGenerator : public Component {
 public:
  Ref<ClickablePoint> ClickablePointTemplate;
  Ref<Object> PointParent;
  using Members = Fields<Field<&GridGenerator::ClickablePointTemplate>, Field<&GridGenerator::PointParent>>;

  enum class Points { None, Tappable };
  /// Row by row from the top left. Columns and rows are counted in tiles, sizes in units of the world.
  const std::vector<GridData>& GenerateGrids(std::int32_t columns, std::int32_t rows, Vec2 size, Points points);
  const std::vector<GridData>& Grid() const { return grids_; }

  /// The range of the cells' numbers.
  struct Boundaries {
    std::int32_t yMax = 0, yMin = 999, xMax = 0, xMin = 999;
    bool operator==(const Boundaries&) const = default;
  };
  Boundaries GetGridBoundaries() const;  ///< nothing in this game calls it
  Vec2 GetFirstGridPosition() const { return grids_.empty() ? Vec2{} : grids_.front().TransformPosition; }

  void ArrangeClickablePoints(bool isActive);
  /// Shows those that are hidden and hides the others.
  void FlipClickablePoints();

 private:
  std::vector<Ref<ClickablePoint>> clickablePoints_;
  std::vector<GridData> grids_;
};

extern template const ComponentType& ComponentType::Of<GridGenerator>();

}  // namespace quillon
