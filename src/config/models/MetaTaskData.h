#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/records/Limits.h"

namespace quillon {

struct MetaTaskItemData;

/// A task of an episode, paid with stars.
struct MetaTaskItem {
  std::int32_t Level = 0;   ///< of the episode, from 1
  std::int32_t TaskNo = 0;  ///< within it, from 1
  std::string Posture;      ///< how the character feels while this task is the next: "Unhappy", "Neutral", "Happy"
  std::string TaskName;     ///< among designers
  /// Its stage, from 1: tasks of one stage are offered together, one stage after the other.
  std::int32_t Precondition = 0;
  std::int32_t Cost = 0;  ///< in stars
  /// What it looks like. Not remote: the episodes fill it in, if they know the task.
  std::shared_ptr<quillon::MetaTaskItemData> MetaTaskItemData;

  using Members =
      Fields<Field<&MetaTaskItem::Level>, Field<&MetaTaskItem::TaskNo>, Field<&MetaTaskItem::Posture>,
             Field<&MetaTaskItem::TaskName>, Field<&MetaTaskItem::Precondition>, CountField<&MetaTaskItem::Cost>>;

  std::string GetStringValue() const { return std::to_string(Level) + "_" + std::to_string(TaskNo); }
  /// By their numbers; none comes first. Nothing in this game calls it.
  int CompareTo(const MetaTaskItem* other) const {
    return other ? (TaskNo > other->TaskNo) - (TaskNo < other->TaskNo) : 1;
  }
};

/// The tasks of all episodes.
struct MetaTaskData {
  std::vector<std::shared_ptr<MetaTaskItem>> MetaTasks;

  using Members = Fields<Field<&MetaTaskData::MetaTasks>>;
};

}  // namespace quillon
