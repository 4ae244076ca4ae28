/*
 * Stores the controller in a new row; the shared parent data is left to rows that override
 * Initialize.
 */
#include "framework/lists/BaseRecycleScrollItem.h"

#include "framework/lists/BaseRecyclingController.h"

namespace quillon {

void BaseRecycleScrollItem::Initialize(quillon::BaseRecyclingController& controller,
                                       std::shared_ptr<IParentRecycleScrollModel> /*parentData*/) {
  BaseRecyclingController = controller;
}

}  // namespace quillon
