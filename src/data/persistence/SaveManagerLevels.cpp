// How levels get from their bundles into the game.
#include <algorithm>
#include <ranges>

#include "config/Features.h"
#include "config/models/VeskLevelConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/Game.h"
#include "data/levels/LevelProblems.h"
#include "data/persistence/DesignedLevels.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/system/web/ContentPacks.h"
#include "events/MetaEvents.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "services/SDKController.h"

namespace quillon {

using BundlePointer = std::shared_ptr<LevelCreateBundleData>;

// True from the start of `LoadLevelBundle` to its end, frames of waiting included.
// `LoadGameplayDataAsync` waits for it to clear, so that it doesn't take a level out of a bundle
// that is about to be replaced.
static ClassState<bool> bundleIsLoading;
/// The remote configuration has led to a level that isn't there: what it says of levels counts no longer.
static ClassState<bool> keepsToOwnLevels;

// Which levels there are.

std::int32_t SaveManager::LevelBundleSize() {
  const std::int32_t size = VeskLevelConfig::GetLevelConfig()->LevelBundleSize;
  // A configured size below 1 counts as none. Once the run keeps to its own levels the usual size
  // applies too, so the same level may then get another bundle number and index: a place worked
  // out before that switch must not be used after it.
  return size < 1 || *keepsToOwnLevels ? UsualBundleSize : size;
}

LevelPlace SaveManager::GetLevelBundleIndexes(std::int32_t level) {
  return quillon::GetLevelBundleIndexes(level, LevelBundleSize());
}

std::int32_t SaveManager::CalculateLoopLevel() {
  const Game& game = PlayedGame();
  if (!game.UserEntity) return 1;
  // The game's own levels have their own last level and loop start, and the configured exclusions
  // don't apply to them. The answer can therefore change as soon as `keepsToOwnLevels` is set, and
  // callers have to ask again.
  if (*keepsToOwnLevels) return quillon::CalculateLoopLevel(game.UserEntity->Level, UsualLastLevel, UsualLoopStart);
  const auto config = VeskLevelConfig::GetLevelConfig();
  return quillon::CalculateLoopLevel(game.UserEntity->Level, config->CurrentMaxLevel, config->LoopStartLevel,
                                     config->LoopExcludedLevels);
}

// Bundles.

/// None, with a warning, for a bundle that can't be played: the numbers in it come from outside.
static BundlePointer Unpack(const std::string& text) {
  try {
    auto bundle = UtilsData::DeserializeJson<LevelCreateBundleData>(UtilsData::GzipDecompress(text));
    if (!bundle) return nullptr;
    // A single level that can't be laid out throws and so costs the whole bundle. Entries that are
    // null or have no data are let through: `Holds` and `LayOver` treat them as gaps.
    for (const auto& level : bundle->LevelCreateDataList) {
      if (level && level->LevelData && !IsPlayable(*level))
        throw std::runtime_error(JoinText("level ", level->LevelData->Level, " can't be laid out"));
    }
    return std::make_shared<LevelCreateBundleData>(std::move(*bundle));
  } catch (const std::exception& error) {
    LogManager::LogWarning("A level bundle can't be used: ", error.what());
    return nullptr;
  }
}

static BundlePointer FindRemoteBundle(std::int32_t number) {
  const auto config = VeskLevelConfig::GetLevelConfig();
  // Matched by `BundleIndex`, not by position in the list; of two entries with the same number,
  // the first is used.
  auto found = std::ranges::find(config->LevelBundles, number, &VeskLevelBundleModel::BundleIndex);
  return found == config->LevelBundles.end() ? nullptr : Unpack(found->BundleString);
}

/// The name under which a bundle came with the game.
static std::string LabelOf(std::int32_t number, const std::string& group) {
  return JoinText("LevelBundle", NameOfBundle(number, group));
}

// A level is held only if the entry at its index has data, bears its number and has tiles. The
// number has to be compared because the index is only a place within a bundle: a bundle made for
// other levels can have an entry at the same place.
static bool Holds(const BundlePointer& bundle, std::int32_t level) {
  const auto index = std::size_t(SaveManager::GetLevelBundleIndexes(level).Index);
  if (!bundle || index >= bundle->LevelCreateDataList.size()) return false;
  const std::shared_ptr<LevelCreateData>& found = bundle->LevelCreateDataList[index];
  return found && found->LevelData && found->LevelData->Level == level && found->GetTotalTileDataCount() > 0;
}

/// None, with a warning, if it can't be used.
static BundlePointer FindDesignedBundle(std::int32_t number, const std::string& group) {
  try {
    return ReadDesignedBundle(number, group);
  } catch (const std::runtime_error& error) {
    Log::Warning("The designed levels are passed over: ", error.what());
    return nullptr;
  }
}

/// Where the upper bundle has a board, it takes the place of the other's. False if it has none for this bundle.
static bool LayOver(LevelCreateBundleData& bundle, std::int32_t number, const BundlePointer& upper) {
  if (!upper) return false;
  auto& levels = bundle.LevelCreateDataList;
  bool hasAny = false;
  for (const auto& level : upper->LevelCreateDataList) {
    if (!level || !level->LevelData || level->GetTotalTileDataCount() == 0) continue;
    // The place comes from the level's own number, not from where it stands in the upper bundle,
    // so boards that belong to another bundle are left out.
    const LevelPlace place = SaveManager::GetLevelBundleIndexes(level->LevelData->Level);
    if (place.Bundle != number) continue;
    // The list only ever grows here, and new places are null until a board fills them. With 2
    // entries and a board for index 4 it becomes 5 long, and places 2 and 3 stay empty.
    levels.resize(std::max(levels.size(), std::size_t(place.Index) + 1));
    // Both bundles now share this level object; it isn't copied.
    levels[std::size_t(place.Index)] = level;
    hasAny = true;
  }
  return hasAny;
}

bool SaveManager::LoadedBundleLacks(std::int32_t level) {
  return *LoadedBundleData && !Holds(*LoadedBundleData, level);
}

static Task<BundlePointer> LoadPackagedBundle(std::string label) {
  auto content = Run::Current().ContentPacks().Load<LevelCreateBundleData>(label);
  co_await Until([content] { return content.IsDone(); });
  co_return content.Result();
}

/// What came with the game, under what was designed since. Where a group has no levels of its own, it plays those of
/// group A.
static Task<BundlePointer> FindOwnBundle(std::int32_t number, std::string group) {
  const std::string label = LabelOf(number, group);
  BundlePointer bundle = co_await LoadPackagedBundle(label);
  // The recursion ends at group A, whose label equals the one compared with. It never answers
  // null, because the inner call makes an empty bundle if need be. A group without a package thus
  // gets A's levels, with A's designed boards on them, and its own designed boards on top.
  if (!bundle && label != LabelOf(number, "A")) bundle = co_await FindOwnBundle(number, "A");
  if (!bundle) bundle = std::make_shared<LevelCreateBundleData>();
  LayOver(*bundle, number, FindDesignedBundle(number, group));
  co_return bundle;
}

/// What the configuration has sent lies over the game's own levels.
static Task<BundlePointer> FindBundle(SaveManager::BundleRequest request) {
  const std::int32_t number = SaveManager::GetLevelBundleIndexes(request.Level).Bundle;
  if (request.Debug) {
    // For the level editor nothing is layered: the designed bundle is taken whole, the packaged
    // one only stands in when there is none, and the configuration isn't asked.
    const BundlePointer designed = FindDesignedBundle(number, request.Group);
    co_return designed ? designed : co_await LoadPackagedBundle(LabelOf(number, request.Group));
  }
  BundlePointer bundle = co_await FindOwnBundle(number, request.Group);
  const bool isLocal = request.ForceLocalLevels || *keepsToOwnLevels || UtilsData::GetInt("UseLocalLevels") == 1;
  const BundlePointer sent = isLocal ? nullptr : FindRemoteBundle(number);
  // `LayOver` is also false when nothing was sent, so `sent` is checked again: the warning is for
  // a bundle that came but added no board.
  if (!LayOver(*bundle, number, sent) && sent)
    Log::Warning("The sent bundle ", number, " has no board for its levels. The game's own levels are played.");
  // `FindOwnBundle` answers an empty bundle rather than null, so an empty list is what tells here
  // that no source had a level.
  co_return bundle->LevelCreateDataList.empty() ? nullptr : bundle;
}

Task<> SaveManager::LoadLevelBundle(BundleRequest request) {
  // The destructor clears the flag even when an exception leaves the coroutine; otherwise
  // `LoadGameplayDataAsync` would wait without end.
  struct Loading {
    Loading() { *bundleIsLoading = true; }
    ~Loading() { *bundleIsLoading = false; }
  } loading;

  BundlePointer bundle = co_await FindBundle(request);
  // Only the level the player is at can turn the run to its own levels; another one that is
  // missing doesn't. This is settled before the switch, since `CalculateLoopLevel` may answer
  // differently after it.
  const bool isThePlayers = !request.Debug && request.Level == CalculateLoopLevel();
  if (isThePlayers && !*keepsToOwnLevels && !Holds(bundle, request.Level)) {
    Log::Warning("The configuration doesn't lead to level ", request.Level, ". The game's own levels are played.");
    *keepsToOwnLevels = true;
    // Level and bundle number are both worked out anew, now by the usual bounds and size, and the
    // second search passes over the sent bundles. There is no third try.
    request.Level = CalculateLoopLevel();
    bundle = co_await FindBundle(request);
  }
  *(request.Debug ? LoadedBundleDataDebug : LoadedBundleData) = bundle;
  // Raised even if no bundle was found, so listeners have to check for null. `bundleIsLoading` is
  // still set at this point: a `LoadGameplayDataAsync` that a listener starts goes on only after
  // this coroutine has ended.
  EventBus<MetaEvents::LevelBundleLoaded>::Raise({.ProcessLevelData = request.ProcessLevelData});
}

static BundlePointer ShippedDailyChallengeBundle(std::int32_t number) {
  const auto text = UtilsData::ReadFile(JoinText(Features::GenericKeyDailyChallengeBundle, number),
                                        "VeskCompressedDailyChallengeBundles/");
  const auto shipped = text ? UtilsData::DeserializeJson<VeskLevelBundleModel>(*text) : std::nullopt;
  return shipped ? Unpack(shipped->BundleString) : nullptr;
}

// Only the first `days` entries need tiles. For 3 days, a list of 5 passes even if the last two
// are empty, while a list of 2 fails.
static bool HasBoardsForDays(const BundlePointer& bundle, std::int32_t days) {
  auto hasTiles = [](const auto& level) { return level && level->LevelData && level->GetTotalTileDataCount() > 0; };
  return bundle && std::ssize(bundle->LevelCreateDataList) >= days &&
         std::ranges::all_of(bundle->LevelCreateDataList | std::views::take(days), hasTiles);
}

bool SaveManager::LoadDailyChallengeLevelBundle(std::int32_t bundleIndex) {
  const auto config = VeskDailyChallengeConfig::GetConfig();
  // A wrong index leaves the bundle that was loaded before in its place.
  if (!config || bundleIndex < 0 || std::size_t(bundleIndex) >= config->DailyChallengeBundles.size()) {
    LogManager::LogWarning("Daily challenge level bundle index does not exist.");
    return false;
  }
  *LoadedDailyChallengeBundleData = Unpack(config->DailyChallengeBundles[std::size_t(bundleIndex)].BundleString);
  // The first bundle covers a fixed number of days; the configured size applies to the later ones.
  const std::int32_t days =
      bundleIndex == 0 ? DailyChallengeEntity::FIXED_DAILY_CHALLENGE_DAY_COUNT : config->DailyChallengeBundleSize;
  if (!HasBoardsForDays(*LoadedDailyChallengeBundleData, days)) {
    Log::Warning("Bundle ", bundleIndex, " of the daily challenge lacks boards. The game's own levels are played.");
    *LoadedDailyChallengeBundleData = ShippedDailyChallengeBundle(bundleIndex);
  }
  if (!*LoadedDailyChallengeBundleData) LogManager::LogWarning("Daily challenge level bundle null after load.");
  return *LoadedDailyChallengeBundleData != nullptr;
}

// The level to play.

void SaveManager::LoadData::SetLevelCreateData(std::shared_ptr<quillon::LevelCreateData> level, bool debug) {
  const bool isDesigned = MorvelBase::IsScene(SceneName::LevelCreatorScene);
  if (isDesigned || !Game::Instance() || !SDKController::Instance()) {
    LevelCreateData = std::move(level);
    return;
  }
  // `level` must not be null from here on. The stages are chosen while copying, so the object that
  // was passed in stays as it was.
  const Stages stages = AnalyticsEntity::IsSingleStage() ? Stages::LastOnly : Stages::All;
  LevelCreateData = std::make_shared<quillon::LevelCreateData>(*level, stages);
  Debug = debug;
}

bool SaveManager::LoadGameplayData(const LevelRequest& request) {
  const BundlePointer& bundle = request.Bundle == Bundle::DailyChallenge ? *LoadedDailyChallengeBundleData
                                : request.Bundle == Bundle::Debug        ? *LoadedBundleDataDebug
                                                                         : *LoadedBundleData;
  // Less strict than `Holds`: the entry only has to exist, and its number isn't compared. On
  // false, neither the loaded data nor any listener is touched.
  const auto index = std::size_t(GetLevelBundleIndexes(request.Level).Index);
  if (!bundle || index >= bundle->LevelCreateDataList.size() || !bundle->LevelCreateDataList[index]) return false;
  const quillon::LevelCreateData& level = *bundle->LevelCreateDataList[index];
  (request.Bundle == Bundle::DailyChallenge ? LoadedDailyChallengeData : LoadedData)
      .SetLevelCreateData(std::make_shared<quillon::LevelCreateData>(level, Stages::All),
                          request.Bundle == Bundle::Debug);
  // Raised after the data is set, so that listeners already find the new level.
  EventBus<CommonEvents::DataLoaded>::Raise(
      {.NextLevel = request.NextLevel, .Restart = request.Restart, .Meta = request.Meta});
  return true;
}

Task<bool> SaveManager::LoadGameplayDataAsync(LevelRequest request) {
  // Asked before the wait, because the load that is waited for may switch to the game's own
  // levels. Afterwards the requested number might no longer match, and the player's level couldn't
  // be told from any other.
  const bool isThePlayers = request.Bundle == Bundle::Normal && request.Level == CalculateLoopLevel();
  co_await Until([] { return !*bundleIsLoading; });
  if (isThePlayers && *keepsToOwnLevels) request.Level = CalculateLoopLevel();
  const bool isThere =
      request.Bundle == Bundle::Debug ? *LoadedBundleDataDebug != nullptr : *LoadedBundleData != nullptr;
  // Only a warning: `LoadGameplayData` itself refuses a bundle that is null.
  if (!isThere) LogManager::LogWarning("LoadGameplayDataAsync: Fetched bundle data is null.");
  co_return LoadGameplayData(request);
}

}  // namespace quillon
