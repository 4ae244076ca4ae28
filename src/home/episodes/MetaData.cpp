/*
 * Joins the designers' episodes with the remote task list and answers which tasks are open and
 * which skins the finished ones leave. Read flattens the episode files into lists of people,
 * visits and presentations; SetMetaTaskData then repairs the remote list and links each task to
 * its presentation. The task queries rely on that repair, above all on stages that follow each
 * other without a gap. Until a task list is set they find no tasks.
 */
#include "home/episodes/MetaData.h"

#include <algorithm>
#include <map>
#include <set>

#include "data/records/MetaEntity.h"

namespace quillon {
namespace {

constexpr std::int32_t HighestCost = 99;

/// Tasks are numbered from 1 without a gap, stages follow each other, and the last task, which ends the episode, comes
/// alone at the end. Answers the tasks that can stay.
std::set<const MetaTaskItem*> SetEpisodeRight(const std::map<std::int32_t, MetaTaskItem*>& byNumber) {
  std::vector<MetaTaskItem*> tasks;
  // Collects 1, 2, 3 and so on up to the first gap: of 1, 2 and 4 only 1 and 2 stay. Without a
  // number 1 the whole episode is dropped.
  while (byNumber.contains(std::int32_t(tasks.size()) + 1))
    tasks.push_back(byNumber.at(std::int32_t(tasks.size()) + 1));
  // The set sorts the stages and drops repeats, so that a stage's place in it can serve as its new
  // number. The last task is left out, as it gets a stage of its own.
  std::set<std::int32_t> stages;
  for (MetaTaskItem* task : tasks) {
    if (task != tasks.back()) stages.insert(task->Precondition);
  }
  for (MetaTaskItem* task : tasks) {
    // Four tasks with the preconditions 1, 1, 3 and 3 give the stages {1, 3}. The first three
    // become 1, 1 and 2; the last takes the end of the set and becomes 3, behind all others.
    auto stage = task == tasks.back() ? stages.end() : stages.find(task->Precondition);
    task->Precondition = std::int32_t(std::distance(stages.begin(), stage)) + 1;
    // Each task costs at least one star, and none more than the limit.
    task->Cost = std::clamp(task->Cost, 1, HighestCost);
  }
  return {tasks.begin(), tasks.end()};
}

// Changes the tasks in place and removes those that can't stay; the others keep their order in the
// list.
void SetRight(MetaTaskItems& tasks) {
  std::map<std::int32_t, std::map<std::int32_t, MetaTaskItem*>> episodes;
  for (const auto& task : tasks) {
    // Of two tasks with the same level and number the first one counts, since emplace doesn't
    // replace. Empty entries and levels below 1 are passed over here, and so they are removed
    // below.
    if (task && task->Level >= 1) episodes[task->Level].emplace(task->TaskNo, task.get());
  }
  std::set<const MetaTaskItem*> sound;
  for (const auto& [level, byNumber] : episodes) sound.merge(SetEpisodeRight(byNumber));
  std::erase_if(tasks, [&](const auto& task) { return !sound.contains(task.get()); });
}

// The file as it is written, episode by episode. Read turns it into the flat lists of MetaData.
struct MetaDataFile {
  std::vector<Asset<Episode>> Episodes;
  SpriteRef SalonBackgroundM, SalonBackgroundF, WardrobeBackgroundM, WardrobeBackgroundF;
  float AnimationTimeScale = 1;
  using Members = Fields<Field<&MetaDataFile::Episodes>, Field<&MetaDataFile::SalonBackgroundM>,
                         Field<&MetaDataFile::SalonBackgroundF>, Field<&MetaDataFile::WardrobeBackgroundM>,
                         Field<&MetaDataFile::WardrobeBackgroundF>, Field<&MetaDataFile::AnimationTimeScale>>;
};

}  // namespace

void MetaData::SetMetaTaskData(std::shared_ptr<quillon::MetaTaskData> data) {
  metaTaskData_ = std::move(data);
  if (!metaTaskData_) return;
  // Has to come before the loop, which follows every pointer in the list; this removes the empty
  // ones.
  SetRight(metaTaskData_->MetaTasks);
  for (const auto& task : metaTaskData_->MetaTasks) {
    auto looks = std::ranges::find_if(MetaTaskItemDataList, [&](const Asset<MetaTaskItemData>& one) {
      return one->Level == task->Level && one->TaskNo == task->TaskNo;
    });
    // A task without a match is left with none, and PresentationOf answers for it with a plain
    // one.
    task->MetaTaskItemData = looks == MetaTaskItemDataList.end() ? nullptr : looks->Shared();
  }
}

// People and rooms.

std::shared_ptr<MetaCharacterData> MetaData::GetCharacterData(std::int32_t level) const {
  // Level 1 is at index 0. The check comes before the subtraction is used as an unsigned index.
  if (level < 1 || level > std::ssize(MetaCharacterList)) return nullptr;
  return MetaCharacterList[std::size_t(level - 1)].Shared();
}

std::shared_ptr<MetaVisitData> MetaData::GetVisitData(std::int32_t level) const {
  // Found by the card's own Level, not by its place in the list as the character is.
  auto card = std::ranges::find_if(MetaVisitList, [&](const Asset<MetaVisitData>& one) { return one->Level == level; });
  return card == MetaVisitList.end() ? nullptr : card->Shared();
}

SpriteRef MetaData::GetRoomBackground(bool isSalon, bool isMale) const {
  if (isSalon) return isMale ? SalonBackgroundM : SalonBackgroundF;
  return isMale ? WardrobeBackgroundM : WardrobeBackgroundF;
}

// Tasks.

std::shared_ptr<MetaTaskItem> MetaData::GetMetaTaskItem(std::int32_t level, std::int32_t taskNo) const {
  if (!metaTaskData_) return nullptr;
  for (const auto& task : metaTaskData_->MetaTasks) {
    if (task->Level == level && task->TaskNo == taskNo) return task;
  }
  return nullptr;
}

MetaTaskItems MetaData::GetMetaTaskItemsOfLevel(std::int32_t level) const {
  MetaTaskItems tasks;
  if (!metaTaskData_) return tasks;
  std::ranges::copy_if(metaTaskData_->MetaTasks, std::back_inserter(tasks),
                       [&](const auto& task) { return task->Level == level; });
  return tasks;
}

MetaTaskItems MetaData::GetEditableMetaTaskItemsOfLevel(std::int32_t level, bool isClothes) const {
  MetaTaskItems tasks = GetMetaTaskItemsOfLevel(level);
  std::erase_if(tasks, [&](const auto& task) {
    const MetaTaskItemData& looks = PresentationOf(*task);
    return !looks.IsOptionalTask || looks.IsClothes != isClothes;
  });
  return tasks;
}

// Finds the stage of the player first, then keeps the open tasks of that stage alone. Take tasks 1
// and 2 in stage 1 and task 3 in stage 2: with 1 done, the answer is 2; with 1 and 2 done, it is
// 3.
MetaTaskItems MetaData::GetActiveMetaTaskItems(const MetaEntity& entity) const {
  MetaTaskItems open;
  std::int32_t stage = 1;
  for (const auto& task : GetMetaTaskItemsOfLevel(entity.MetaLevel)) {
    if (entity.IsCompleted(*task)) {
      // The highest stage in which something is done. With nothing done it stays at 1.
      stage = std::max(stage, task->Precondition);
    } else {
      open.push_back(task);
    }
  }
  // Nothing is left in this stage, so the next one opens. One step is enough because stages have
  // no gaps. With the episode done, the list is empty anyway.
  if (std::ranges::none_of(open, [&](const auto& task) { return task->Precondition == stage; })) stage++;
  std::erase_if(open, [&](const auto& task) { return task->Precondition != stage; });
  return open;
}

std::string MetaData::GetPosture(const MetaEntity& entity) const {
  const MetaTaskItems open = GetActiveMetaTaskItems(entity);
  // The first open task in list order decides, and with none open the person is happy.
  return open.empty() ? "Happy" : open.front()->Posture;
}

// Skins.

SkinNames MetaData::GetCompletedMetaTaskSkinsOfLevel(const MetaEntity& entity, std::int32_t level) const {
  SkinNames skins;
  for (const MetaTaskItemEntity& done : entity.GetCompletedMetaTaskItemEntitiesOfLevel(level)) {
    auto task = GetMetaTaskItem(level, done.TaskNo);
    // A task can be noted as done and yet be missing from the remote list; it then adds no skins.
    if (!task) continue;
    const MetaTaskItemData& looks = PresentationOf(*task);
    AddSkins(skins, looks.AnimationSkinListAddition);
    // The noted option means something only where there was a choice, since tasks without one are
    // noted with 0 too.
    if (looks.IsOptionalTask) AddSkins(skins, looks.OptionSkins(done.SelectedOptionIndex));
  }
  return skins;
}

SkinNames MetaData::GetCompletedPreviouslyRemovedMetaTaskSkinsOfLevel(const MetaEntity& entity,
                                                                      std::int32_t level) const {
  SkinNames skins;
  for (const MetaTaskItemEntity& done : entity.GetCompletedMetaTaskItemEntitiesOfLevel(level)) {
    auto task = GetMetaTaskItem(level, done.TaskNo);
    if (!task) continue;
    // Both lists are taken from every finished task, whether it offered a choice or not.
    AddSkins(skins, PresentationOf(*task).AnimationSkinListRemoval);
    AddSkins(skins, PresentationOf(*task).OptionSkinListPreRemoval);
  }
  return skins;
}

const MetaTaskItemData& PresentationOf(const MetaTaskItem& task) {
  // Static, so that the reference stays valid after the return. For other tasks it is good only as
  // long as their presentation lives.
  static const MetaTaskItemData plain;
  return task.MetaTaskItemData ? *task.MetaTaskItemData : plain;
}

void AddSkins(SkinNames& skins, const SkinNames& more) {
  for (const std::string& skin : more) {
    // Keeps the order in which skins were first added; a repeated name doesn't move.
    if (!skin.empty() && std::ranges::find(skins, skin) == skins.end()) skins.push_back(skin);
  }
}

// The file.

bool TypeTrait<MetaData>::Read(JsonReader& reader, JsonNode json, MetaData& value) {
  MetaDataFile file;
  if (!TypeOf<MetaDataFile>().Read(reader, json, &file)) return false;
  for (const Asset<Episode>& episode : file.Episodes) {
    // Every episode needs its person, because GetCharacterData finds people by their place: one
    // left out would shift all those behind.
    if (!episode || !episode->Character || !episode->Visit) return reader.Report("an episode lacks its person");
    value.MetaCharacterList.push_back(episode->Character);
    value.MetaVisitList.push_back(episode->Visit);
    // Empty entries are dropped here, as the search in SetMetaTaskData follows each one without a
    // test.
    std::ranges::copy_if(episode->Tasks, std::back_inserter(value.MetaTaskItemDataList),
                         [](const Asset<MetaTaskItemData>& task) { return bool(task); });
  }
  value.SalonBackgroundM = file.SalonBackgroundM;
  value.SalonBackgroundF = file.SalonBackgroundF;
  value.WardrobeBackgroundM = file.WardrobeBackgroundM;
  value.WardrobeBackgroundF = file.WardrobeBackgroundF;
  value.AnimationTimeScale = file.AnimationTimeScale;
  return true;
}

void TypeTrait<MetaData>::Write(JsonWriter& writer, const MetaData& value) {
  TypeOf<std::vector<Asset<MetaCharacterData>>>().Write(writer, &value.MetaCharacterList);
}

}  // namespace quillon
