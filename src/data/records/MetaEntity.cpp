/*
 * Keeps the record of the player's progress through the episodes, and the counters that go with
 * special offers. Finished tasks are appended to one list for all episodes; when the last of the
 * current episode goes in, WaitingNewCharacter is set and stays so until AdvanceLevel moves
 * MetaLevel on. The offer counters stand in two dictionaries, one for levels and one for sessions,
 * which share the same static helpers. Task changes are saved at once unless the caller passes
 * save as false, and listeners hear of them through the event bus.
 */
#include "data/records/MetaEntity.h"

#include <algorithm>

#include "app/content/ContentDownloader.h"
#include "data/Game.h"
#include "events/MetaEvents.h"
#include "framework/core/LogManager.h"
#include "home/episodes/MetaData.h"

namespace quillon {

MetaTaskItemEntity::MetaTaskItemEntity(const MetaTaskItem& task, std::int32_t selectedOptionIndex)
    : TaskNo(task.TaskNo), Level(task.Level), SelectedOptionIndex(selectedOptionIndex) {}

bool MetaTaskItemEntity::IsOf(const MetaTaskItem& task) const { return Level == task.Level && TaskNo == task.TaskNo; }

std::shared_ptr<MetaEntity> MetaEntity::FirstRun() {
  auto meta = std::make_shared<MetaEntity>();
  meta->MetaLevel = 1;
  SaveManager::SaveMetaEntity(meta);
  return meta;
}

// Tasks.

std::vector<MetaTaskItemEntity> MetaEntity::GetCompletedMetaTaskItemEntitiesOfLevel(std::int32_t level) const {
  std::vector<MetaTaskItemEntity> tasks;
  std::ranges::copy_if(CompletedMetaTaskItemEntities, std::back_inserter(tasks),
                       [&](const MetaTaskItemEntity& task) { return task.Level == level; });
  return tasks;
}

// The list is taken as auto&, so a const record gets a read-only iterator and
// UpdateCompletedMetaTask one it can write through.
static auto Find(auto& done, const MetaTaskItem& task) {
  return std::ranges::find_if(done, [&](const MetaTaskItemEntity& one) { return one.IsOf(task); });
}

bool MetaEntity::IsCompleted(const MetaTaskItem& task) const {
  return std::ranges::any_of(CompletedMetaTaskItemEntities, [&](const auto& done) { return done.IsOf(task); });
}

std::int32_t MetaEntity::GetSelectedOptionOfMetaTask(const MetaTaskItem& task) const {
  auto done = Find(CompletedMetaTaskItemEntities, task);
  return done == CompletedMetaTaskItemEntities.end() ? -1 : done->SelectedOptionIndex;
}

// Goes by the highest TaskNo and not by list order: tasks done as 1, 3, 2 give 3. The pointer
// leads into the vector, so it must not be kept beyond the next added task.
const MetaTaskItemEntity* MetaEntity::GetMaxCompletedMetaTaskItemEntityOfLevel(std::int32_t level) const {
  const MetaTaskItemEntity* last = nullptr;
  for (const MetaTaskItemEntity& task : CompletedMetaTaskItemEntities) {
    if (task.Level == level && (!last || task.TaskNo > last->TaskNo)) last = &task;
  }
  return last;
}

// The answer 1 is ambiguous: either task 1 is done or nothing is. Ask IsCompleted where the
// difference matters.
std::int32_t MetaEntity::GetMaxCompletedMetaTaskNoOfLevel() const {
  const MetaTaskItemEntity* last = GetMaxCompletedMetaTaskItemEntityOfLevel(MetaLevel);
  return last ? last->TaskNo : 1;
}

void MetaEntity::AddCompletedMetaTask(const MetaTaskItem& task, std::int32_t selectedOptionIndex, bool save, bool sr) {
  const Game& game = PlayedGame();
  // The episode's task list is needed below to tell the last task, so without it nothing is
  // recorded.
  if (!game.MetaData) return;
  if (IsCompleted(task)) {
    LogManager::LogWarning("Error: Can not add meta task (level ", task.Level, " - no ", task.TaskNo,
                           "). It is already completed.");
    return;
  }
  CompletedMetaTaskItemEntities.emplace_back(task, selectedOptionIndex);

  // The number alone decides: in an episode of 5 tasks, number 5 is the last. Numbers therefore
  // have to run from 1 without gaps.
  const bool isLast = task.TaskNo == std::int32_t(game.MetaData->GetMetaTaskItemsOfLevel(MetaLevel).size());
  if (isLast) {
    LastActiveTaskItems.clear();
    WaitingNewCharacter = true;
    const ContentDownloader* content = ContentDownloader::Instance();
    // With 12 character templates this is set in episode 12 and in no other.
    if (content && std::int32_t(content->MetaCharacterTemplates.size()) == MetaLevel) DoneLastCharacter = true;
    EventBus<MetaEvents::UpdateNewCharacterUI>::Raise({});
  }
  if (save) SaveManager::SaveMetaEntity();
  // Raised even when nothing was saved. Completed stays true for as long as the new character is
  // awaited, while Reveal is true just for the call that finished the episode. shared_from_this
  // needs the record to be owned by a shared_ptr.
  EventBus<MetaEvents::CompletedMetaTask>::Raise(
      {.CompletedTaskItems = {shared_from_this(), &CompletedMetaTaskItemEntities},
       .Completed = WaitingNewCharacter,
       .Sr = sr,
       .Reveal = isLast});
}

void MetaEntity::UpdateCompletedMetaTask(const MetaTaskItem& task, std::int32_t selectedOptionIndex) {
  auto done = Find(CompletedMetaTaskItemEntities, task);
  if (done == CompletedMetaTaskItemEntities.end()) {
    LogManager::LogWarning("Error: Can not update meta task. Since it has not completed yet!!");
    return;
  }
  done->SelectedOptionIndex = selectedOptionIndex;
  SaveManager::SaveMetaEntity();
}

void MetaEntity::AdvanceLevel(bool save, std::int32_t advanceTo) {
  // 0 stands for the next episode, so 3 becomes 4; other values are taken as they are.
  MetaLevel = advanceTo != 0 ? advanceTo : MetaLevel + 1;
  WaitingNewCharacter = DoneLastCharacter = false;
  EventBus<MetaEvents::MetaLevelUpdate>::Raise({.NewLevel = MetaLevel});
  LogManager::Log("MetaLevel advanced. Next level: ", MetaLevel);
  if (save) SaveManager::SaveMetaEntity();
}

// Special offers.

static std::int32_t GetCountByPopupLabel(SpecialOfferPopupLabel label, MetaEntity::OfferCounts& counts) {
  // Asking is enough to start the counting: a label that is missing or negative gets a 0, which is
  // saved, and from then on Increase finds it.
  const std::int32_t* known = counts.Find(label);
  if (known && *known >= 0) return *known;
  counts[label] = 0;
  SaveManager::SaveMetaEntity();
  return 0;
}

// Raises just the labels that are already in the dictionary, and writes nothing when it is empty.
static void Increase(MetaEntity::OfferCounts& counts) {
  if (counts.Count() == 0) return;
  for (auto& [label, count] : counts) count++;
  SaveManager::SaveMetaEntity();
}

static void Remove(SpecialOfferPopupLabel label, MetaEntity::OfferCounts& counts) {
  if (counts.Remove(label)) SaveManager::SaveMetaEntity();
}

std::int32_t MetaEntity::GetLevelCountByPopupLabel(SpecialOfferPopupLabel label) {
  return GetCountByPopupLabel(label, OfferPopupLevelCount);
}
std::int32_t MetaEntity::GetSessionCountByPopupLabel(SpecialOfferPopupLabel label) {
  return GetCountByPopupLabel(label, OfferPopupSessionCount);
}
void MetaEntity::IncreaseLevelCount() { Increase(OfferPopupLevelCount); }
void MetaEntity::IncreaseSessionCount() { Increase(OfferPopupSessionCount); }
void MetaEntity::RemoveFromLevelCount(SpecialOfferPopupLabel label) { Remove(label, OfferPopupLevelCount); }
void MetaEntity::RemoveFromSessionCount(SpecialOfferPopupLabel label) { Remove(label, OfferPopupSessionCount); }

void MetaEntity::AddOffers(const std::vector<SpecialOfferPopupLabel>& labels) {
  const int before = OfferPopupSessionCount.Count();
  // The bare index expression adds a missing label with 0 and leaves a present count alone, so a
  // grown dictionary is the sign that a save is needed.
  for (SpecialOfferPopupLabel label : labels) OfferPopupSessionCount[label];
  if (OfferPopupSessionCount.Count() != before) SaveManager::SaveMetaEntity();
}

void MetaEntity::ResetOfferPopupCounts(SpecialOfferPopupLabel label) {
  bool hasChanged = false;
  for (OfferCounts* counts : {&OfferPopupSessionCount, &OfferPopupLevelCount}) {
    // Find adds nothing, so unlike the getters this leaves missing labels out. The exchange yields
    // the old count: 3 leads to a save, 0 does not.
    if (std::int32_t* count = counts->Find(label)) hasChanged |= std::exchange(*count, 0) != 0;
  }
  if (hasChanged) SaveManager::SaveMetaEntity();
}

}  // namespace quillon
