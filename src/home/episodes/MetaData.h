#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "config/models/MetaTaskData.h"
#include "home/episodes/Episode.h"

namespace quillon {

struct MetaEntity;

using MetaTaskItems = std::vector<std::shared_ptr<MetaTaskItem>>;

/// The episodes, in each of which the player makes one person over, task by task. Designers say who the people are and
/// what each task does to them; the remote configuration says what tasks cost and in which order they come. "Level" is
/// the number of an episode here, from 1. Whatever isn't there is answered with none.
struct MetaData {
  std::vector<Asset<MetaCharacterData>> MetaCharacterList;  ///< in the order of the episodes
  std::vector<Asset<MetaVisitData>> MetaVisitList;
  std::vector<Asset<MetaTaskItemData>> MetaTaskItemDataList;
  SpriteRef SalonBackgroundM;
  SpriteRef SalonBackgroundF;
  SpriteRef WardrobeBackgroundM;
  SpriteRef WardrobeBackgroundF;
  float AnimationTimeScale = 1;  ///< of the tasks' animations
  bool operator==(const MetaData&) const = default;

  /// Takes the remote tasks, and tells each its presentation. A list with which an episode could not be finished is
  /// set right first.
  void SetMetaTaskData(std::shared_ptr<quillon::MetaTaskData> data);
  /// For the debug panel.
  const std::shared_ptr<quillon::MetaTaskData>& MetaTaskData() const { return metaTaskData_; }

  // People and rooms.
  std::shared_ptr<MetaCharacterData> GetCharacterData(std::int32_t level) const;
  std::shared_ptr<MetaVisitData> GetVisitData(std::int32_t level) const;
  SpriteRef GetRoomBackground(bool isSalon, bool isMale) const;

  // Tasks, in the order of the remote list.
  std::shared_ptr<MetaTaskItem> GetMetaTaskItem(std::int32_t level, std::int32_t taskNo) const;
  MetaTaskItems GetMetaTaskItemsOfLevel(std::int32_t level) const;
  /// Those that offer a choice. Nothing in this game calls it.
  MetaTaskItems GetEditableMetaTaskItemsOfLevel(std::int32_t level, bool isClothes) const;
  /// Those that the player can do now: the rest of the stage he is at, or else the next stage.
  MetaTaskItems GetActiveMetaTaskItems(const MetaEntity& entity) const;
  /// How the person of the present episode feels before the next task.
  std::string GetPosture(const MetaEntity& entity) const;

  // What the tasks that are done have put on, and taken off.
  SkinNames GetCompletedMetaTaskSkinsOfLevel(const MetaEntity& entity, std::int32_t level) const;
  SkinNames GetCompletedPreviouslyRemovedMetaTaskSkinsOfLevel(const MetaEntity& entity, std::int32_t level) const;

 private:
  std::shared_ptr<quillon::MetaTaskData> metaTaskData_;
};

/// Its file names the episodes, each of which has a file of its own: `"Episodes": ["Episode1", "Episode2"]`.
template <>
struct TypeTrait<MetaData> {
  static bool Read(JsonReader& reader, JsonNode json, MetaData& value);
  static void Write(JsonWriter& writer, const MetaData& value);
};

/// A task that this version of the game has no pictures for is a plain one that changes nothing.
const MetaTaskItemData& PresentationOf(const MetaTaskItem& task);
/// Adds those that it doesn't have yet, and no empty name.
void AddSkins(SkinNames& skins, const SkinNames& more);

}  // namespace quillon
