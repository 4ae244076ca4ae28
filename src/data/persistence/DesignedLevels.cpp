// How the level editor keeps its levels.
#include "data/persistence/DesignedLevels.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/levels/LevelProblems.h"
#include "data/persistence/SaveManager.h"
#include "data/records/GameplayStateEntity.h"
#include "engine/Run.h"
#include "engine/system/Files.h"
#include "events/SceneLevelCreatorEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"

namespace quillon {

constexpr std::string_view LevelBundlePath = "designed/";
// One file holds the groups of all levels, under keys such as "12_B".
constexpr std::string_view GroupsFile = "level_creator_groups.json";

using LevelPointer = std::shared_ptr<LevelCreateData>;
using GroupsOfLevels = SerializableDictionary<std::string, SaveManager::TileGroups>;

std::string NameOfBundle(std::int32_t number, const std::string& group) {
  // The group becomes part of a file's name, so nothing but letters and digits will do.
  const bool isUsable = !group.empty() && std::ranges::all_of(group, [](unsigned char c) { return std::isalnum(c); });
  // A name like "../B" falls back to the player's own group.
  const std::string letter = isUsable ? group : VeskLevelConfig::GetGroup();
  return letter == "A" ? JoinText(number) : JoinText(number, "_", letter);
}

// The files.

static std::filesystem::path FileOfBundle(std::int32_t number, const std::string& group) {
  return Run::Current().Files().AssetFolder() / LevelBundlePath /
         JoinText("levelbundle_", NameOfBundle(number, group), ".json");
}

/// None only if there is no such file: one that can't be read must never count as missing, or it would be replaced.
template <class Record>
static std::optional<std::string> ReadDesignersFile(const std::filesystem::path& file, Record& record) {
  std::error_code error;
  // If the question itself fails, the file isn't taken for missing: the code goes on to read it,
  // and throws if that fails too.
  if (!std::filesystem::exists(file, error) && !error) return std::nullopt;
  const std::optional<std::string> text = ReadWholeFile(file);
  std::vector<std::string> problems;
  // One reported problem is enough to refuse the file, even if the rest could be read. The text is
  // answered along with the record because saving changes it in place.
  if (text && ReadJson(*text, record, {.Problems = &problems}) && problems.empty()) return text;
  throw std::runtime_error(
      JoinText(file.filename().string(), " can't be read", problems.empty() ? "" : ": " + problems.front()));
}

/// None for one that the recipe has made.
static LevelPointer FindDesign(std::int32_t level, const std::filesystem::path& file) {
  // Throws if the file is there but can't be read. A missing file, an index past the end, an empty
  // place and a level from the recipe all give null. The shared pointer keeps the level alive when
  // the bundle goes out of scope.
  LevelCreateBundleData bundle;
  const auto index = std::size_t(SaveManager::GetLevelBundleIndexes(level).Index);
  if (!ReadDesignersFile(file, bundle) || index >= bundle.LevelCreateDataList.size()) return nullptr;
  const LevelPointer found = bundle.LevelCreateDataList[index];
  const bool isDesigned = found && found->LevelData && found->CreationTimeStamp != LevelCreateData::MadeByRecipe;
  return isDesigned ? found : nullptr;
}

static std::filesystem::path FileOfLevel(std::int32_t level, const std::string& group) {
  return FileOfBundle(SaveManager::GetLevelBundleIndexes(level).Bundle, group);
}

// Looks in the file of the player's own group, since the group passed on is empty.
bool HasDesign(std::int32_t level) {
  try {
    return FindDesign(level, FileOfLevel(level, "")) != nullptr;
  } catch (const std::runtime_error&) {
    return false;  // loading and saving tell what is wrong with the file
  }
}

// Meant to come before a save that would replace the level. It copies the whole bundle file, not
// just the one level, and throws if that file can't be read or the copy can't be written.
std::string KeepDesign(std::int32_t level, const std::string& group, std::int64_t begunFrom) {
  const std::filesystem::path file = FileOfLevel(level, group);
  const LevelPointer old = FindDesign(level, file);
  // A stamp of 0 says that the designer began from nothing saved, so a design that is there is
  // then kept in any case.
  if (!old || (begunFrom != 0 && old->CreationTimeStamp == begunFrom)) return "";
  const std::string text = ReadWholeFile(file).value_or("");
  for (int number = 1;; number++) {
    const std::string name = JoinText(file.stem().string(), "-old-", number, ".json");
    const std::filesystem::path copy = file.parent_path() / name;
    if (ReadWholeFile(copy) == text) return name;  // it was kept before a save that failed
    // The name is taken by a copy with other text, so the next number is tried: after
    // "levelbundle_3-old-1.json" comes "levelbundle_3-old-2.json".
    if (std::filesystem::exists(copy)) continue;
    if (!WriteWholeFile(copy, text)) throw std::runtime_error(name + " can't be written");
    return name;
  }
}

// Throws for the first problem that makes the level unplayable and lets flaws pass. The message
// reads the level's number, so callers must have made sure that LevelData is there. It may say
// "level 12, phase 1, layer 2, tile 4 is missing".
static void RequirePlayable(const LevelCreateData& level) {
  for (const LevelProblem& problem : FindLevelProblems(level)) {
    if (problem.Weight != LevelProblem::Weight::Unplayable) continue;
    throw std::runtime_error(JoinText("level ", level.LevelData->Level, problem.Place.empty() ? "" : ", ",
                                      problem.Place, " ", problem.Text));
  }
}

std::shared_ptr<LevelCreateBundleData> ReadDesignedBundle(std::int32_t number, const std::string& group) {
  const auto bundle = std::make_shared<LevelCreateBundleData>();
  if (!ReadDesignersFile(FileOfBundle(number, group), *bundle)) return nullptr;
  // Empty places are passed over, but a single unplayable level makes the whole bundle throw.
  for (const LevelPointer& level : bundle->LevelCreateDataList) {
    if (level && level->LevelData) RequirePlayable(*level);
  }
  return bundle;
}

/// Where the levels stand in the text of a bundle, which is sound JSON.
static std::vector<std::string_view> FindLevelTexts(std::string_view bundle) {
  // Walks the text once and counts open brackets. In {"bl":[{"a":1},{"b":2}]} the list opens depth
  // 2, so the comma and the closing bracket at that depth end the two levels, while commas deeper
  // down are ignored. The answers are views into the given text and hold only as long as it stays
  // unchanged.
  std::vector<std::string_view> levels;
  std::string_view member;
  std::size_t start = 0;
  for (std::size_t at = 0, depth = 0; at < bundle.size(); at++) {
    const char letter = bundle[at];
    if (letter == '"') {
      // Strings are stepped over whole, so that brackets and commas inside them don't count. A
      // backslash takes the next character with it, or an escaped quote would end the string
      // early. The search for the closing quote has no other end, hence the need for sound JSON.
      const std::size_t first = ++at;
      while (bundle[at] != '"') at += bundle[at] == '\\' ? 2 : 1;
      // A string value at this depth lands here too, but the next key replaces it before another
      // list can open.
      if (depth == 1) member = bundle.substr(first, at - first);
    } else if (letter == '{' || letter == '[') {
      if (++depth == 2) start = at + 1;
    } else if (letter == ',' || letter == '}' || letter == ']') {
      // An empty list gives one blank entry, which the saving code has to tell from a level.
      if (depth == 2 && member == "bl") levels.push_back(bundle.substr(start, at - start));
      if (depth == 2) start = at + 1;
      if (letter != ',') depth--;
    }
  }
  return levels;
}

// Levels.

Task<LevelPointer> SaveManager::LoadDebugGameplayData(std::int32_t level, std::string group) {
  // What a designer saved comes first; only if there is no such file is the bundle loaded and
  // taken from LoadedBundleDataDebug. A level that isn't there throws std::out_of_range, while an
  // unreadable or unplayable file throws std::runtime_error, so callers can tell the two apart.
  const LevelPlace place = GetLevelBundleIndexes(level);
  auto bundle = ReadDesignedBundle(place.Bundle, group);
  if (!bundle) {
    co_await LoadLevelBundle({.Level = level, .Debug = true, .Group = group});
    bundle = *LoadedBundleDataDebug;
  }
  const bool hasPlace = bundle && place.Index < std::ssize(bundle->LevelCreateDataList);
  const LevelPointer found = hasPlace ? bundle->LevelCreateDataList[std::size_t(place.Index)] : nullptr;
  if (!found || !found->LevelData) throw std::out_of_range(JoinText("there is no level ", level));
  // The caller gets an object of its own rather than the one in the bundle.
  co_return std::make_shared<LevelCreateData>(*found);
}

// Loads the saved level of the same number and fits it to the phases and layers of the one passed
// in. Answers how many tiles were lost by that: 30 before and 27 after give 3.
Task<std::int32_t> SaveManager::LoadWithCreatorPreData(LevelPointer level) {
  if (!level || !level->LevelData) co_return 0;
  InputBlock block;
  LevelPointer saved;
  try {
    saved = co_await LoadDebugGameplayData(level->LevelData->Level, "");
  } catch (const std::out_of_range&) {
    LogManager::LogWarning("LevelCreateData is null after Deserialization.");
    throw;
  }
  std::vector<std::int32_t> layerCounts;
  for (std::int32_t phase = 1; phase <= level->GetTotalPhaseCount(); phase++)
    layerCounts.push_back(level->GetTotalLayerCount(phase));
  // Has to be counted before the next line changes the level.
  const std::int32_t tiles = saved->GetTotalTileDataCount();
  saved->ReadjustPhaseAndLayer(std::int32_t(layerCounts.size()), layerCounts);
  saved->CurrentLayer = level->CurrentLayer;
  saved->CurrentPhase = level->CurrentPhase;
  // Let go before the event, so that listeners run without the block.
  block.Release();
  EventBus<SceneLevelCreatorEvents::CreatorLoaded>::Raise({.LevelCreateData = saved});
  co_return tiles - saved->GetTotalTileDataCount();
}

/// A board that was left in the middle of the old level would be played instead of the new one.
static void ForgetLeftBoard(std::int32_t level) {
  const Game& game = PlayedGame();
  if (!game.GameplayStateEntity) return;
  GameplayStateEntity::StateEntity& left = game.GameplayStateEntity->GameplayState;
  if (left.StateData && left.StateData->LevelData && left.StateData->LevelData->Level == level) left.ClearState();
}

Task<> SaveManager::SaveCreatorData(LevelPointer level, std::string group) {
  if (!level || !level->LevelData) throw std::invalid_argument("a level without a number can't be saved");
  // Comes before anything is loaded or written, so a refused level leaves the file as it was.
  RequirePlayable(*level);
  // Wherever the designer was last, it is played from its beginning.
  LevelCreateData saved = *level;
  saved.CurrentPhase = saved.CurrentLayer = 1;
  const std::int32_t number = saved.LevelData->Level;
  const LevelPlace place = GetLevelBundleIndexes(number);
  const std::filesystem::path file = FileOfBundle(place.Bundle, group);

  InputBlock block;
  // Fills LoadedBundleDataDebug, from which a first file is made below.
  co_await LoadLevelBundle({.Level = number, .Debug = true, .Group = group});
  LevelCreateBundleData designed;
  // An unreadable file throws here and so isn't overwritten. Only a missing one is begun anew,
  // from the loaded bundle or, without that, from a new one made with LevelBundleSize().
  std::optional<std::string> text = ReadDesignersFile(file, designed);
  if (!text) text = ToJson(*LoadedBundleDataDebug ? **LoadedBundleDataDebug : LevelCreateBundleData(LevelBundleSize()));

  // Only the text of this one level is exchanged. The others stay letter for letter as they were,
  // instead of going through a record and back.
  const std::vector<std::string_view> levels = FindLevelTexts(*text);
  if (place.Index >= std::ssize(levels) || IsBlank(levels[std::size_t(place.Index)])) {
    throw std::out_of_range(JoinText("the bundle has no place for level ", number));
  }
  const std::string_view old = levels[std::size_t(place.Index)];
  // The view points into the text that is being changed, so its offset and length are taken first.
  // After this line none of the views may be used.
  text->replace(std::size_t(old.data() - text->data()), old.size(), ToJson(saved));
  if (!WriteWholeFile(file, *text)) throw std::runtime_error(file.filename().string() + " can't be written");
  // Waits for the write to succeed: if it fails, the old level still stands and so does its board.
  ForgetLeftBoard(number);

  const std::int32_t played = CalculateLoopLevel();
  // The bundle held for playing still has the old level, so it is loaded again. Only the numbers
  // are compared, so a save for another group causes this as well.
  if (*LoadedBundleData && GetLevelBundleIndexes(played).Bundle == place.Bundle) {
    co_await LoadLevelBundle({.Level = played});
  }
  block.Release();
}

// Brings levels with a file each, such as "level_7", into the bundles by saving them one after the
// other. Numbers without a file or with one that can't be parsed are skipped, but a level that
// SaveCreatorData refuses ends the whole run.
Task<> SaveManager::BundleOldGameplayData() {
  const std::int32_t last = VeskLevelConfig::GetLevelConfig()->CurrentMaxLevel;
  for (std::int32_t level = 1; level <= last; level++) {
    const std::optional<std::string> text = UtilsData::ReadFile(JoinText("level_", level), "_Levels/");
    auto old = text ? UtilsData::DeserializeJson<LevelCreateData>(*text) : std::nullopt;
    if (old) co_await SaveCreatorData(std::make_shared<LevelCreateData>(std::move(*old)), "");
    // Spreads the work, with at most one level to a frame.
    co_await NextFrame();
  }
}

// Groups of tiles.

static std::string KeyOfGroups(std::int32_t level) { return JoinText(level, "_", VeskLevelConfig::GetGroup()); }

static std::filesystem::path FileOfGroups() { return Run::Current().Files().AssetFolder() / GroupsFile; }

SaveManager::TileGroups SaveManager::LoadLevelCreatorSpecificLevelGroup(std::int32_t level) {
  GroupsOfLevels all;
  try {
    ReadDesignersFile(FileOfGroups(), all);
  } catch (const std::runtime_error& error) {
    LogManager::LogWarningAll(error.what());  // the level can be edited without them
    return {};
  }
  const TileGroups* groups = all.Find(KeyOfGroups(level));
  return groups ? *groups : TileGroups();
}

void SaveManager::SaveLevelCreatorGroups(const TileGroups& groups, std::int32_t level) {
  GroupsOfLevels all;
  // The groups of all levels are written back together, so they must be read first. Unlike
  // loading, this lets the exception through, or an unreadable file would be replaced by one with
  // a single level.
  ReadDesignersFile(FileOfGroups(), all);
  all[KeyOfGroups(level)] = groups;
  if (!UtilsData::WriteFile(GroupsFile, ToJson(all)))
    throw std::runtime_error(JoinText(GroupsFile, " can't be written"));
}

}  // namespace quillon
