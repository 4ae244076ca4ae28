#pragma once
#include "framework/core/MorvelSubscriber.h"
#include "framework/lists/LoopListBank.h"

namespace quillon {

class BaseRecyclingController;

/// A row that can be seen. When it has left the view it waits for another row's data, so it must show all that it has
/// to say each time it gets some.
class BaseRecycleScrollItem : public MorvelSubscriber {
 public:
  std::int32_t UIModelObjectIndex = 0;  ///< the template it was made from
  /// Nobody reads it.
  Ref<quillon::BaseRecyclingController> BaseRecyclingController;

  /// Once, when it is made.
  virtual void Initialize(quillon::BaseRecyclingController& controller,
                          std::shared_ptr<IParentRecycleScrollModel> parentData);
  /// It now is the row of this number.
  virtual void OnScrollRecycle(int /*index*/, std::shared_ptr<BaseRecycleScrollModel> /*model*/) {}
  /// It isn't seen any more.
  virtual void OnScrollReturn() {}
};

}  // namespace quillon
