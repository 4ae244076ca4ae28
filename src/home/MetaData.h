#pragma once
#include <cstdint>
#include <vector>

#include "config/models/MetaTaskData.h"
#include "engine/scene/Assets.h"
#include "home/MetaCharacterData.h"

namespace quillon {

/// The episodes. Only their tasks are known yet, and a little of their characters.
struct MetaData {
  std::vector<Asset<MetaCharacterData>> MetaCharacterList;  ///< one an episode
  std::vector<MetaTaskItem> MetaTaskItems;

  using Members = Fields<Field<&MetaData::MetaCharacterList>, Field<&MetaData::MetaTaskItems>>;

  std::vector<MetaTaskItem> GetMetaTaskItemsOfLevel(std::int32_t level) const {
    std::vector<MetaTaskItem> tasks;
    for (const MetaTaskItem& task : MetaTaskItems) {
      if (task.Level == level) tasks.push_back(task);
    }
    return tasks;
  }
};

}  // namespace quillon
