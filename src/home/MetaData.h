#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// A task of an episode, paid with stars.
struct MetaTaskItem {
  std::int32_t Level = 0;   ///< of the episode, from 1
  std::int32_t TaskNo = 0;  ///< within it, from 1

  using Members = Fields<Field<&MetaTaskItem::Level>, Field<&MetaTaskItem::TaskNo>>;
};

/// The episodes. Only their tasks are known yet.
struct MetaData {
  std::vector<MetaTaskItem> MetaTaskItems;

  using Members = Fields<Field<&MetaData::MetaTaskItems>>;

  std::vector<MetaTaskItem> GetMetaTaskItemsOfLevel(std::int32_t level) const {
    std::vector<MetaTaskItem> tasks;
    for (const MetaTaskItem& task : MetaTaskItems) {
      if (task.Level == level) tasks.push_back(task);
    }
    return tasks;
  }
};

}  // namespace quillon
