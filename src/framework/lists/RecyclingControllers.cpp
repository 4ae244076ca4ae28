/*
 * Finds the template of a row by the number in its model, or null without one.
 */
#include "framework/lists/RecyclingControllers.h"

namespace quillon {

BaseRecyclingController::RowKind* MultiRecyclingController::KindOf(int index) {
  auto model = bank_.GetContentModel(index);
  // The -1 becomes a huge unsigned number, so the one comparison below rejects it.
  auto kind = std::size_t(model ? model->UIModelObjectIndex : -1);
  return kind < kinds_.size() ? &kinds_[kind] : nullptr;
}

}  // namespace quillon
