// How the level editor keeps its levels.
#include "data/persistence/DesignedLevels.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "config/models/VeskLevelConfig.h"
#include "data/persistence/SaveManager.h"
#include "events/CoreEvents.h"
#include "events/SceneLevelCreatorEvents.h"
#include "framework/core/LogManager.h"

namespace quillon {

constexpr std::string_view LevelBundlePath = "designed/";
constexpr std::string_view GroupsFile = "level_creator_groups";

using LevelPointer = std::shared_ptr<LevelCreateData>;
using GroupsOfLevels = SerializableDictionary<std::string, SaveManager::TileGroups>;

std::string NameOfBundle(std::int32_t number, const std::string& group) {
  // The group becomes part of a file's name, so nothing but letters and digits will do.
  const bool isUsable = !group.empty() && std::ranges::all_of(group, [](unsigned char c) { return std::isalnum(c); });
  const std::string letter = isUsable ? group : VeskLevelConfig::GetGroup();
  return letter == "A" ? JoinText(number) : JoinText(number, "_", letter);
}

static std::string FileOfBundle(std::int32_t number, const std::string& group) {
  return "levelbundle_" + NameOfBundle(number, group);
}

std::shared_ptr<LevelCreateBundleData> ReadDesignedBundle(std::int32_t number, const std::string& group) {
  const std::optional<std::string> text = UtilsData::ReadFile(FileOfBundle(number, group), LevelBundlePath);
  auto bundle = text ? UtilsData::DeserializeJson<LevelCreateBundleData>(*text) : std::nullopt;
  return bundle ? std::make_shared<LevelCreateBundleData>(std::move(*bundle)) : nullptr;
}

static void BlockInput(bool isBlocked) { EventBus<CoreEvents::InputStateChange>::Raise({.Block = isBlocked}); }

/// The level's place in the bundle that was loaded last; none if it has no such place.
static LevelPointer* FindLoaded(std::int32_t level) {
  const auto& bundle = *SaveManager::LoadedBundleDataDebug;
  const auto index = std::size_t(SaveManager::GetLevelBundleIndexes(level).Index);
  return bundle && index < bundle->LevelCreateDataList.size() ? &bundle->LevelCreateDataList[index] : nullptr;
}

Task<LevelPointer> SaveManager::LoadDebugGameplayData(std::int32_t level, std::string group) {
  co_await LoadLevelBundle({.Level = level, .Debug = true, .Group = group});
  LevelPointer* found = FindLoaded(level);
  if (!found) throw std::out_of_range(JoinText("there is no level ", level));
  co_return *found;
}

Task<> SaveManager::LoadWithCreatorPreData(LevelPointer level) {
  if (!level || !level->LevelData) co_return;
  BlockInput(true);
  const std::int32_t number = level->LevelData->Level;
  co_await LoadLevelBundle({.Level = number, .Debug = true});
  const LevelPointer* saved = FindLoaded(number);
  if (!saved || !*saved) {
    LogManager::LogWarning("LevelCreateData is null after Deserialization.");
    BlockInput(false);
    co_return;
  }
  std::vector<std::int32_t> layerCounts;
  for (std::int32_t phase = 1; phase <= level->GetTotalPhaseCount(); phase++)
    layerCounts.push_back(level->GetTotalLayerCount(phase));
  (*saved)->ReadjustPhaseAndLayer(std::int32_t(layerCounts.size()), layerCounts);
  (*saved)->CurrentLayer = level->CurrentLayer;
  (*saved)->CurrentPhase = level->CurrentPhase;
  EventBus<SceneLevelCreatorEvents::CreatorLoaded>::Raise({.LevelCreateData = *saved});
}

Task<> SaveManager::SaveCreatorData(LevelPointer level, std::string group) {
  if (!level || !level->LevelData) throw std::invalid_argument("a level without a number can't be saved");
  const std::int32_t number = level->LevelData->Level;
  co_await LoadLevelBundle({.Level = number, .Debug = true, .Group = group});
  if (!*LoadedBundleDataDebug) *LoadedBundleDataDebug = std::make_shared<LevelCreateBundleData>(LevelBundleSize());
  LevelPointer* place = FindLoaded(number);
  if (!place) throw std::out_of_range(JoinText("the bundle has no place for level ", number));
  *place = level;
  BlockInput(true);
  const std::string file = FileOfBundle(GetLevelBundleIndexes(number).Bundle, group) + ".json";
  UtilsData::WriteFile(file, UtilsData::ForceSerializeToJson(*LoadedBundleDataDebug), LevelBundlePath);
  BlockInput(false);
}

Task<> SaveManager::BundleOldGameplayData() {
  const std::int32_t last = VeskLevelConfig::GetLevelConfig()->CurrentMaxLevel;
  for (std::int32_t level = 1; level <= last; level++) {
    const std::optional<std::string> text = UtilsData::ReadFile(JoinText("level_", level), "_Levels/");
    auto old = text ? UtilsData::DeserializeJson<LevelCreateData>(*text) : std::nullopt;
    if (old) co_await SaveCreatorData(std::make_shared<LevelCreateData>(std::move(*old)), "");
    co_await NextFrame();
  }
}

// Groups of tiles.

static std::string KeyOfGroups(std::int32_t level) { return JoinText(level, "_", VeskLevelConfig::GetGroup()); }

static GroupsOfLevels ReadGroups() {
  const std::optional<std::string> text = UtilsData::ReadFile(GroupsFile);
  return (text ? UtilsData::DeserializeJson<GroupsOfLevels>(*text) : std::nullopt).value_or(GroupsOfLevels());
}

SaveManager::TileGroups SaveManager::LoadLevelCreatorSpecificLevelGroup(std::int32_t level) {
  const GroupsOfLevels all = ReadGroups();
  const TileGroups* groups = all.Find(KeyOfGroups(level));
  return groups ? *groups : TileGroups();
}

void SaveManager::SaveLevelCreatorGroups(const TileGroups& groups, std::int32_t level) {
  GroupsOfLevels all = ReadGroups();
  all[KeyOfGroups(level)] = groups;
  UtilsData::WriteFile(JoinText(GroupsFile, ".json"), UtilsData::ForceSerializeToJson(all));
}

}  // namespace quillon
