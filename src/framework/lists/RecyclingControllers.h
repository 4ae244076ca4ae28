#pragma once
#include "framework/lists/BaseRecyclingController.h"

namespace quillon {

/// A list whose rows all come from one template.
class SingleRecyclingController : public BaseRecyclingController {
 public:
  Ref<Object> PoolObject;
  using Members = Fields<BaseRecyclingController::Members, Field<&SingleRecyclingController::PoolObject>>;

 protected:
  std::vector<Ref<Object>> AllTemplates() const override { return {PoolObject}; }
  RowKind* KindOf(int /*index*/) override { return kinds_.empty() ? nullptr : &kinds_.front(); }
};

/// A list with several templates. Each row's data names the one that draws it.
class MultiRecyclingController : public BaseRecyclingController {
 public:
  std::vector<Ref<Object>> Templates;
  using Members = Fields<BaseRecyclingController::Members, Field<&MultiRecyclingController::Templates>>;

  /// Those that wait to be seen again. Nothing in this game calls it.
  std::vector<Ref<Object>> GetObjects(int index) const { return kinds_.at(std::size_t(index)).Idle; }

 protected:
  std::vector<Ref<Object>> AllTemplates() const override { return Templates; }
  RowKind* KindOf(int index) override;
};

}  // namespace quillon
