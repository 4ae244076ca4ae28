#pragma once
#include "engine/ui/Text.h"
#include "framework/lists/BaseRecycleScrollItem.h"

namespace quillon {

/// Fills the list of the same object with invented players, many more than anybody wants to see.
class RankList : public Component {
 public:
  std::vector<std::string> Names;
  std::int32_t Count = 1000;
  using Members = Fields<Field<&RankList::Names>, Field<&RankList::Count>>;

  void OnStarted() override;
};

/// One of its rows.
class RankRow : public BaseRecycleScrollItem {
 public:
  Ref<Text> Title, Details;
  using Members = Fields<Field<&RankRow::Title>, Field<&RankRow::Details>>;

  void OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) override;
};

}  // namespace quillon
