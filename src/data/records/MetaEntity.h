#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/Fields.h"
#include "framework/popups/SpecialOfferPopupLabel.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

struct MetaTaskItem;

/// A task of an episode that is done, and what the player chose in it.
struct MetaTaskItemEntity {
  std::int32_t TaskNo = 0;
  std::int32_t Level = 0;  ///< of the episode
  std::int32_t SelectedOptionIndex = 0;

  using Members = Fields<Field<&MetaTaskItemEntity::TaskNo>, Field<&MetaTaskItemEntity::Level>,
                         Field<&MetaTaskItemEntity::SelectedOptionIndex>>;

  MetaTaskItemEntity() = default;
  explicit MetaTaskItemEntity(const MetaTaskItem& task, std::int32_t selectedOptionIndex = 0);
  bool IsOf(const MetaTaskItem& task) const;
};

/// How far the player has come at home: the episode, its tasks, and how long ago each special offer was shown.
struct MetaEntity : std::enable_shared_from_this<MetaEntity> {
  using OfferCounts = SerializableDictionary<SpecialOfferPopupLabel, std::int32_t>;

  std::int32_t MetaLevel = 0;                                     ///< the episode, from 1
  bool WaitingNewCharacter = false;                               ///< all its tasks are done
  std::vector<MetaTaskItemEntity> CompletedMetaTaskItemEntities;  ///< of all episodes
  std::vector<MetaTaskItemEntity> LastActiveTaskItems;            ///< those that were shown as open last
  bool DoneLastCharacter = false;                                 ///< there is no further episode yet
  OfferCounts OfferPopupLevelCount;                               ///< levels won since each offer was shown
  OfferCounts OfferPopupSessionCount;                             ///< runs of the game since then

  using Members = Fields<Field<&MetaEntity::MetaLevel>, Field<&MetaEntity::WaitingNewCharacter>,
                         Field<&MetaEntity::CompletedMetaTaskItemEntities>, Field<&MetaEntity::LastActiveTaskItems>,
                         Field<&MetaEntity::DoneLastCharacter, "dlc">, Field<&MetaEntity::OfferPopupLevelCount, "opl">,
                         Field<&MetaEntity::OfferPopupSessionCount, "ops">>;

  /// The first episode, saved at once.
  static std::shared_ptr<MetaEntity> FirstRun();

  // Tasks.
  std::vector<MetaTaskItemEntity> GetCompletedMetaTaskItemEntitiesOfLevel(std::int32_t level) const;
  std::vector<MetaTaskItemEntity> GetCompletedMetaTaskItemEntitiesOfCurrentLevel() const {
    return GetCompletedMetaTaskItemEntitiesOfLevel(MetaLevel);
  }
  bool IsCompleted(const MetaTaskItem& task) const;
  /// -1 for a task that isn't done.
  std::int32_t GetSelectedOptionOfMetaTask(const MetaTaskItem& task) const;
  /// The last task done in this episode; none if there is none.
  const MetaTaskItemEntity* GetMaxCompletedMetaTaskItemEntityOfLevel(std::int32_t level) const;
  /// Its number; 1 if there is none.
  std::int32_t GetMaxCompletedMetaTaskNoOfLevel() const;
  void AddCompletedMetaTask(const MetaTaskItem& task, std::int32_t selectedOptionIndex, bool save = true,
                            bool sr = false);
  /// Nothing in this game calls it.
  void UpdateCompletedMetaTask(const MetaTaskItem& task, std::int32_t selectedOptionIndex);
  /// To the next episode, or to a certain one.
  void AdvanceLevel(bool save = true, std::int32_t advanceTo = 0);

  // Special offers. Whatever changes is saved.
  std::int32_t GetLevelCountByPopupLabel(SpecialOfferPopupLabel label);
  std::int32_t GetSessionCountByPopupLabel(SpecialOfferPopupLabel label);
  void IncreaseLevelCount();
  void IncreaseSessionCount();
  void AddOffers(const std::vector<SpecialOfferPopupLabel>& labels);
  void ResetOfferPopupCounts(SpecialOfferPopupLabel label);
  void RemoveFromLevelCount(SpecialOfferPopupLabel label);
  void RemoveFromSessionCount(SpecialOfferPopupLabel label);
};

}  // namespace quillon
