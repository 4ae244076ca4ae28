#pragma once
#include "data/levels/GridData.h"
#include "engine/scene/Object.h"
#include "framework/widgets/IMorvelClickable.h"

namespace quillon {

/// A point of the level editor's grid: a press on it asks for a tile there. It is as large as a cell.
class ClickablePoint : public Component, public IMorvelClickable {
 public:
  void Initialize(const GridData& cell, Vec3 position);

  void OnClick(ClickType type) override;
  void OnClickRelease(ClickType /*type*/, bool /*sameObject*/) override {}

 private:
  GridData grid_;
};

}  // namespace quillon
