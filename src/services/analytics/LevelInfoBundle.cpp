/*
 * Gathers the facts about the played or next level that analytics events carry. AtHand answers
 * from what is already in memory, while Fetch waits and loads the level if nobody else has. A
 * level that is found goes through Describe, which keeps the last bundle in the shared search
 * state and counts tiles again only for a different level. A level that can't be loaded has Set
 * with Stage -1, whereas no level at all leaves Set false.
 */
#include "services/analytics/LevelInfoBundle.h"

#include <algorithm>
#include <cctype>

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {

void LevelInfoBundle::SetLevelData(const LevelCreateData& level, bool dailyChallenge) {
  // Throws when the level holds no LevelData, so Describe checks that first. The assignment resets
  // every field, so the sums and texts appended below start from empty on a reused bundle.
  const LevelData& data = level.LevelData.value();
  *this = {.Set = true,
           .IsDailyChallenge = dailyChallenge,
           .Level = data.Level,
           .Stage = level.CurrentPhase,
           .TotalStage = level.GetTotalPhaseCount(),
           .Version = level.UpdateVersionString,
           .Timestamp = level.CreationTimeStamp};
  for (std::int64_t seconds : data.LevelSeconds.value_or(std::vector<std::int64_t>())) LevelDuration += seconds;
  for (char letter : EnumName(data.Type)) LevelType += char(std::tolower(letter));

  // With layers 1, 2 and 3 of which 3 has no tiles, TopLayer becomes "2" but LayerCount "3".
  // Without a first phase both are "0".
  std::int32_t top = 0;
  const PhaseData* first = level.GetPhaseData(1);
  for (const LayerData& layer : first ? std::span(first->Layers) : std::span<const LayerData>()) {
    if (!layer.TileItems.empty()) top = std::max(top, layer.Id);
  }
  TopLayer = std::to_string(top);
  LayerCount = std::to_string(first ? first->Layers.size() : 0);
}

void LevelInfoBundle::SetLevelDataEmpty() { *this = {.Set = true, .Stage = -1, .TotalStage = -1}; }

void LevelInfoBundle::IncrementTileCounts(std::int32_t index, std::int32_t count) {
  TileCounts += JoinText(index ? "_" : "", count);
}
void LevelInfoBundle::IncrementItemCounts(std::int32_t index, std::int32_t count) {
  ItemCounts += JoinText(index ? "_" : "", count);
}

// Finding the level.

namespace {

struct Search {
  std::weak_ptr<const LevelCreateData> Counted;
  LevelInfoBundle Facts;  ///< of that one
  bool IsFetching = false;
  bool HasBundleLoadEnded = false;
};
ClassState<Search> search;

LevelInfoBundle Describe(const std::shared_ptr<const LevelCreateData>& level, bool isDailyChallenge) {
  if (!level || !level->LevelData) return {};
  LevelInfoBundle& facts = search->Facts;
  // The weak pointer doesn't keep an old level alive. Once that level is gone, lock gives null, so
  // a new one is counted even at the same address.
  if (search->Counted.lock() != level) {
    search->Counted = level;
    facts.SetLevelData(*level, isDailyChallenge);
    for (std::int32_t index = 0; const PhaseData& phase : level->LevelData->PhaseList) {
      std::size_t tiles = 0;
      for (const LayerData& layer : phase.Layers) tiles += layer.TileItems.size();
      facts.IncrementTileCounts(index++, std::int32_t(tiles));
    }
    for (std::int32_t index = 0; std::int32_t count : level->TotalItemCounts) facts.IncrementItemCounts(index++, count);
  }
  // Written on each call, because the kept bundle would otherwise repeat the stage of the first
  // call.
  facts.Stage = level->CurrentPhase;
  facts.IsDailyChallenge = isDailyChallenge;
  return facts;
}

LevelInfoBundle Unloadable() {
  LevelInfoBundle empty;
  empty.SetLevelDataEmpty();
  return empty;
}

Task<LevelInfoBundle> LoadNextLevel(Ref<Game> game) {
  try {
    const SaveManager::LevelRequest request{.Level = game->UserEntity->GetLoopLevel(), .Meta = true};
    if (co_await game->SaveManager->LoadGameplayDataAsync(request)) {
      co_return Describe(game->SaveManager->LoadedData.LevelCreateData, /*isDailyChallenge=*/false);
    }
  } catch (const std::exception& error) {
    LogManager::LogWarning(error.what(), ". Level input might be invalid.");
  }
  co_return Unloadable();
}

}  // namespace

void LevelInfo::NoteEndOfBundleLoad() { search->HasBundleLoadEnded = true; }

std::optional<LevelInfoBundle> LevelInfo::AtHand() {
  const Game& game = PlayedGame();
  // An empty bundle rather than none, so that Fetch returns at once instead of waiting.
  if (!MorvelBase::Instance() || !game.SaveManager || !game.UserEntity) return LevelInfoBundle();
  if (MorvelBase::IsGameplay()) {
    return Describe(*GameplayScene::CurrentLevelData,
                    *CombinedSceneController::CurrentScreen == GameScreenType::DailyChallenge);
  }
  if (const auto& next = game.SaveManager->LoadedData.LevelCreateData)
    return Describe(next, /*isDailyChallenge=*/false);
  if (search->HasBundleLoadEnded && !*SaveManager::LoadedBundleData) return Unloadable();
  return std::nullopt;
}

Task<LevelInfoBundle> LevelInfo::Fetch() {
  co_await Until([] { return AtHand() || (*SaveManager::LoadedBundleData && !search->IsFetching); });
  // Another Fetch may have loaded the level during the wait, so ask again before starting a load.
  if (std::optional<LevelInfoBundle> level = AtHand()) co_return *level;
  search->IsFetching = true;
  LevelInfoBundle level = co_await LoadNextLevel(Game::Instance());
  // Reached after a failed load too, since LoadNextLevel turns a standard exception into
  // Unloadable. A flag left set would hold back later callers.
  search->IsFetching = false;
  co_return level;
}

}  // namespace quillon
