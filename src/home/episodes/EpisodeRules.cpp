/*
 * Works out what tasks cost and bring, and books them in the player's wallet and MetaEntity.
 * Prices and numbers come from the game's MetaData, likes from VeskMetaPaceConfig, and a missing
 * configuration gives 0 likes. BuyTask and BuyRevealTask both change the likes, then the stars,
 * and note the task as done last. Most functions read PlayedGame() directly, so they need a game
 * whose records are loaded.
 */
#include "home/episodes/EpisodeRules.h"

#include <algorithm>
#include <cmath>

#include "app/content/ContentDownloader.h"
#include "config/models/VeskMetaPaceConfig.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "engine/core/Text.h"
#include "events/kinds/TriggerPrefix.h"
#include "home/episodes/MetaData.h"

namespace quillon {
namespace {

/// No remote value makes one task or one reveal worth more.
constexpr std::int32_t MostLikes = 100'000;

}  // namespace

std::shared_ptr<MetaData> SampleEpisodes() {
  // A reference to the game's own pointer: what is found here becomes the game's MetaData, and a
  // second call returns it unchanged.
  std::shared_ptr<MetaData>& episodes = PlayedGame().MetaData;
  if (!episodes) {
    episodes = Assets::Find<MetaData>("MetaData");
    if (auto pace = VeskMetaPaceConfig::GetConfig()) episodes->SetMetaTaskData(pace->MetaTaskData);
  }
  return episodes;
}

EpisodeProgress EpisodeProgress::Now() {
  const MetaEntity& meta = *PlayedGame().MetaEntity;
  return {.Done = std::int32_t(meta.GetCompletedMetaTaskItemEntitiesOfCurrentLevel().size()),
          .Total = std::int32_t(PlayedGame().MetaData->GetMetaTaskItemsOfLevel(meta.MetaLevel).size())};
}

std::string EpisodeProgress::Text() const { return JoinText(Done, "/", Total); }

bool CanPayFor(const MetaTaskItem& task) { return PlayedGame().MainCurrencyEntity->Stars >= task.Cost; }

// Works because the tasks of an episode are numbered from 1 without a gap: of 10 tasks, number 10
// is the reveal. The total is that of the present episode, whatever the task's own level.
bool IsRevealTask(const MetaTaskItem& task) { return task.TaskNo == EpisodeProgress::Now().Total; }

bool IsLastEpisode() {
  // Levels count from 1, so with 5 templates level 5 is the last.
  return PlayedGame().MetaEntity->MetaLevel >= std::ssize(Ref(ContentDownloader::Instance())->MetaCharacterTemplates);
}

std::int32_t LikesForTask(const MetaTaskItem& task) {
  auto pace = VeskMetaPaceConfig::GetConfig();
  // Written as a negation so that a multiplier that is not a number gives 0 too.
  if (!pace || !(pace->StarLikeMultiplier > 0)) return 0;
  // Rounded up: 1.5 likes per star and a cost of 3 make 4.5, so 5. The limit is applied before the
  // conversion, as a float too large for the integer must not be converted.
  return std::int32_t(std::min(std::ceil(pace->StarLikeMultiplier * float(task.Cost)), float(MostLikes)));
}

std::int32_t LikesForReveal(std::int32_t level) {
  auto pace = VeskMetaPaceConfig::GetConfig();
  if (!pace) return 0;
  auto episode = std::ranges::find(pace->EpisodeSettings, level, &VeskEpisodeSettingsConfig::Episode);
  return episode == pace->EpisodeSettings.end() ? 0 : std::clamp(episode->RevealLikeReward, 0, MostLikes);
}

bool BuyTask(const MetaTaskItem& task, std::int32_t option) {
  // Tested before the wallet is touched, so that a second tap on a task neither pays nor costs
  // again.
  if (PlayedGame().MetaEntity->IsCompleted(task)) return false;
  CurrencyEntity& wallet = *PlayedGame().MainCurrencyEntity;
  wallet.ChangeLikes(LikesForTask(task),
                     {.Trigger = JoinText(TriggerPrefix::MetaTask, "_", task.TaskNo), .UpdateDisplay = false});
  wallet.ChangeStar(-task.Cost, {.TaskIndex = task.TaskNo, .Option = option});
  // A task without a choice comes with -1 and is noted with option 0.
  PlayedGame().MetaEntity->AddCompletedMetaTask(task, std::max(option, 0));
  return true;
}

void BuyRevealTask(RevealLikes likes) {
  MetaEntity& meta = *PlayedGame().MetaEntity;
  // With nothing done yet, the reveal is the episode's only task.
  const bool isAnyDone = meta.GetMaxCompletedMetaTaskItemEntityOfLevel(meta.MetaLevel) != nullptr;
  // One behind the highest task done: after number 9 it is number 10. If the list has no such
  // task, nothing is booked.
  auto task = PlayedGame().MetaData->GetMetaTaskItem(meta.MetaLevel,
                                                     isAnyDone ? meta.GetMaxCompletedMetaTaskNoOfLevel() + 1 : 1);
  if (!task) return;
  CurrencyEntity& wallet = *PlayedGame().MainCurrencyEntity;
  if (likes == RevealLikes::With) {
    wallet.ChangeLikes(LikesForReveal(meta.MetaLevel), {.Trigger = TriggerPrefix::Reveal, .UpdateDisplay = false});
  }
  wallet.ChangeStar(-task->Cost, {.TaskIndex = task->TaskNo});
  meta.AddCompletedMetaTask(*task, 0);
}

void KeepRevealOpen(const MetaData& episodes, MetaEntity& meta) {
  const auto reveal = std::ssize(episodes.GetMetaTaskItemsOfLevel(meta.MetaLevel));
  // While the next person is awaited, the reveal is rightly done; opening it again would let it be
  // booked twice.
  if (reveal == 0 || meta.WaitingNewCharacter) return;
  // If tasks 1 to 9 are done and the list shrinks to 8, numbers 8 and 9 are forgotten, and 8 is
  // the reveal to do.
  std::erase_if(meta.CompletedMetaTaskItemEntities,
                [&](const MetaTaskItemEntity& done) { return done.Level == meta.MetaLevel && done.TaskNo >= reveal; });
}

std::string TaskNameKey(const MetaTaskItem& task) {
  std::string key = "key_taskitem_";
  for (char letter : task.TaskName) {
    if (letter != ' ' && letter != '-') key += letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter;
  }
  return key;
}

std::string CharacterNameKey(std::int32_t level) { return JoinText("key_charname_", level); }

CountingPace CountingPace::For(std::int32_t total, double seconds) {
  constexpr double shortestTick = 0.02;
  // Without an amount or a time, one tick covers everything and takes no time. PerTick stays at
  // least 1, so a counting loop always moves on.
  if (total <= 0 || seconds <= 0) return {.PerTick = std::max(total, 1)};
  const double each = seconds / total;
  // Steps grow until a tick lasts at least 0.02 seconds. For 120 in 1 second each unit has about
  // 0.0083 seconds, 2.4 is rounded up to 3 per tick, and a tick lasts 0.025 seconds. For 10 in 1
  // second it is 1 per tick, every 0.1 seconds.
  const double perTick = std::ceil(shortestTick / each);
  return {.PerTick = std::int32_t(perTick), .TickSeconds = perTick * each};
}

}  // namespace quillon
