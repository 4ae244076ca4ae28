/*
 * Hands the player's records to storage and sees texts through to the disk. The methods for single
 * records pass an entity to UtilsData::SaveObject. SaveMap turns records into text at once, leaves
 * the compressing to a worker and queues a job. Store takes jobs from the front of that queue and
 * raises ReturnSave for each, which this class answers by passing the texts to
 * UtilsData::ProcessSaveReturn. The queue keeps the order of the saves, and their stamps always
 * rise.
 */
#include "data/persistence/SaveManager.h"

#include <algorithm>
#include <chrono>

#include "config/VeskClient.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/persistence/RecordKeys.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "engine/system/Preferences.h"
#include "engine/system/Workers.h"
#include "events/SDKEvents.h"
#include "features/FeatureEntity.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

// Saving records.

static void NoteGameTime() {
  UtilsData::SaveString(UtilsDate::LastKnownTimeGame, JoinText(std::int64_t(Game::CurrentTime())));
}

/// Comes before nearly every save, and brings running boosters up to date.
static void RefreshTimedBoosters(const Game& game) {
  NoteGameTime();
  // Saved only if the update answers true, and directly, since SaveTimedBoosterEntity would save
  // in any case.
  if (game.TimedBoosterEntity && game.TimedBoosterEntity->UpdateStartTimeStamps())
    UtilsData::SaveObject(RecordKeys::TimedBooster, game.TimedBoosterEntity);
}

// The last parameter names the game's member that is saved when no entity is given. Without a
// running game nothing is saved, not even a given entity.
template <class T>
static void Save(std::string_view key, const std::shared_ptr<T>& entity, std::shared_ptr<T> Game::* own) {
  const Game* game = Game::Instance();
  if (!game) return;
  RefreshTimedBoosters(*game);
  UtilsData::SaveObject(key, entity ? entity : game->*own);
}

void SaveManager::SaveUserEntity(const std::shared_ptr<UserEntity>& entity) {
  Save(RecordKeys::User, entity, &Game::UserEntity);
}
void SaveManager::SaveMetaEntity(const std::shared_ptr<MetaEntity>& entity) {
  Save(RecordKeys::Meta, entity, &Game::MetaEntity);
}
void SaveManager::SaveBoosterEntity(const std::shared_ptr<BoosterEntity>& entity) {
  Save(RecordKeys::Booster, entity, &Game::BoosterEntity);
}
void SaveManager::SaveShopEntity(const std::shared_ptr<ShopEntity>& entity) {
  Save(RecordKeys::Shop, entity, &Game::ShopEntity);
}
void SaveManager::SaveTutorialEntity(const std::shared_ptr<TutorialEntity>& entity) {
  Save(RecordKeys::Tutorial, entity, &Game::TutorialEntity);
}
void SaveManager::SaveRewardMechanicEntity(const std::shared_ptr<RewardMechanicEntity>& entity) {
  Save(RecordKeys::RewardMechanic, entity, &Game::RewardMechanicEntity);
}
void SaveManager::SaveSeasonPassEntity(const std::shared_ptr<SeasonPassEntity>& entity) {
  Save(RecordKeys::SeasonPass, entity, &Game::SeasonPassEntity);
}
void SaveManager::SaveLeaderboardEntity(const std::shared_ptr<LeaderboardEntity>& entity) {
  Save(RecordKeys::Leaderboard, entity, &Game::LeaderboardEntity);
}

void SaveManager::SaveCurrencyEntity(std::int32_t index) {
  const Game* game = Game::Instance();
  if (!game) return;
  RefreshTimedBoosters(*game);
  // An index other than that of the main currency saves nothing here, though the boosters have
  // been brought up to date.
  if (game->MainCurrencyEntity && game->MainCurrencyEntity->Index == index)
    UtilsData::SaveObject(RecordKeys::Currency(index), game->MainCurrencyEntity);
}

void SaveManager::SaveTimedBoosterEntity(const std::shared_ptr<TimedBoosterEntity>& entity) {
  const Game* game = Game::Instance();
  if (!game) return;
  // Only the time is noted, since RefreshTimedBoosters could save the boosters a second time.
  NoteGameTime();
  const std::shared_ptr<TimedBoosterEntity>& boosters = entity ? entity : game->TimedBoosterEntity;
  if (!boosters) return;
  boosters->UpdateStartTimeStamps();
  UtilsData::SaveObject(RecordKeys::TimedBooster, boosters);
}

void SaveManager::SaveFeatureEntity(const std::shared_ptr<FeatureEntity>& entity) {
  // There is nothing to fall back on: the key itself comes from the entity's FeatureID.
  if (!entity) return LogManager::LogWarning("Attempting to save null feature entity. Returning.");
  const Game* game = Game::Instance();
  if (!game) return;
  RefreshTimedBoosters(*game);
  UtilsData::SaveObject(RecordKeys::Feature(entity->FeatureID), entity);
}

// Works without a running game, as its fallback comes from VeskClient.
void SaveManager::SaveAnalyticsEntity(std::shared_ptr<AnalyticsEntity> entity) {
  if (!entity) entity = VeskClient::GetAnalyticsEntity();
  if (!entity) return;
  UtilsData::SaveObject(RecordKeys::Analytics, entity);
  EventBus<SDKEvents::SaveAnalyticsCompleted>::Raise({.AnalyticsEntity = entity, .IsTester = VeskClient::IsTester()});
}

void SaveManager::SaveGameplayStateEntity(const std::shared_ptr<GameplayStateEntity>& entity) {
  // With the switch off the board isn't saved, not even by SaveAllEntities.
  if (!VeskLevelConfig::GetLevelConfig()->KillSaveEnable) return;
  const Game* game = Game::Instance();
  if (game) UtilsData::SaveObject(RecordKeys::GameplayState, entity ? entity : game->GameplayStateEntity);
}

// Features and analytics aren't part of this and have to be saved on their own.
void SaveManager::SaveAllEntities() {
  SaveUserEntity();
  SaveBoosterEntity();
  SaveMetaEntity();
  SaveShopEntity();
  SaveTutorialEntity();
  SaveCurrencyEntity(0);
  SaveRewardMechanicEntity();
  SaveTimedBoosterEntity();
  SaveSeasonPassEntity();
  SaveLeaderboardEntity();
  SaveGameplayStateEntity();
}

// The way of a record to the disk.

void SaveManager::SaveMap(const UtilsData::Records& records, bool skipDiskWrite) {
  if (isStopped_) return;
  UtilsData::SavedTexts texts;
  std::exception_ptr error;
  try {
    // Done here and not by the worker, so that records which change right after the call can't
    // alter what is being saved.
    for (const auto& [key, record] : records) texts.emplace_back(key, UtilsData::ForceSerializeToJson(record));
  } catch (...) {
    error = std::current_exception();
  }
  auto pack =
      std::make_shared<std::packaged_task<UtilsData::SavedTexts()>>([texts = std::move(texts), error]() mutable {
        // Thrown again inside the task, the error ends up in the future. Store thus meets it in
        // the same place as one from the compressing.
        if (error) std::rethrow_exception(error);
        for (auto& [key, text] : texts) text = UtilsData::GzipCompress(text);
        return std::move(texts);
      });

  // The device's clock may stand still or be set back, and still a later save is a newer one.
  lastStamp_ = std::max(UtilsDate::CurrentMillisecondUtc(), lastStamp_ + 1);
  // With a last stamp of 1000 and a clock at 990 this save gets 1001.
  jobs_.push_back({Time::Frame(), lastStamp_, skipDiskWrite, pack->get_future()});
  // The worker shares ownership of the pack, which outlives this call, and doesn't touch the
  // queue. The result comes through the job's future, so the callback has nothing to do.
  Run::Current().Workers().Run([pack] { (*pack)(); }, [](std::future<void>) {});
  if (storesAtOnce_) Store(Jobs::All);
}

// Jobs::Ended stops before the first unfinished job, even if later ones are done, so that saves
// keep their order. Jobs::All waits for every one.
void SaveManager::Store(Jobs which) {
  auto end = jobs_.end();
  if (which == Jobs::Ended) {
    const auto open = std::ranges::find_if(
        jobs_, [](const Job& job) { return job.Texts.wait_for(std::chrono::seconds(0)) != std::future_status::ready; });
    // What was saved in one frame belongs together, like a reward and the note that it was claimed.
    if (open != end) end = std::ranges::find(jobs_, open->Frame, &Job::Frame);
  }
  // The jobs leave the queue before any event is raised, because a listener may save again and
  // change the queue during the loop.
  std::deque<Job> ended(std::move_iterator(jobs_.begin()), std::move_iterator(end));
  jobs_.erase(jobs_.begin(), end);
  for (Job& job : ended) {
    CommonEvents::ReturnSave result{.TimeToWrite = job.Stamp, .SkipDiskWrite = job.SkipDiskWrite};
    try {
      // Waits if the worker isn't done, and throws what went wrong in the task.
      result.Tmp = std::make_shared<UtilsData::SavedTexts>(job.Texts.get());
    } catch (const std::exception& error) {
      LogManager::LogWarning("Exception while saving: ", error.what());
      result.Exception = std::current_exception();
    } catch (...) {
      result.Exception = std::current_exception();
    }
    // Raised for failures too, with the exception and without texts.
    EventBus<CommonEvents::ReturnSave>::Raise(result);
  }
}

void SaveManager::OnEvent(CommonEvents::UpdateTickSecond) {
  if (Game::Instance()) Store(Jobs::Ended);
}

void SaveManager::OnEvent(CommonEvents::ReturnSave e) {
  // A failed job has no texts, so an empty list goes along with its exception.
  UtilsData::ProcessSaveReturn(e.Exception, e.Tmp ? *e.Tmp : UtilsData::SavedTexts(), e.TimeToWrite, e.SkipDiskWrite);
}

void SaveManager::FinishSaving() {
  // The jobs come first, so that whatever their results change in the preferences is written too.
  Store(Jobs::All);
  Run::Current().Preferences().WriteNow();
}

void SaveManager::StopSaving() {
  // Drops what is queued without storing it, and from here on SaveMap does nothing.
  isStopped_ = true;
  jobs_.clear();
}

/// Others may save something in answer to the same notice, before or after this. The run writes to the disk behind it.
void SaveManager::OnPause(bool isPaused) {
  // Set before the queue is emptied, so that a save made by a listener meanwhile is stored at once
  // as well.
  storesAtOnce_ = isPaused;
  if (isPaused) Store(Jobs::All);
}

void SaveManager::OnDestroyed() {
  // Comes before the base class's part, while this object can still answer the events that Store
  // raises.
  Store(Jobs::All);
  MorvelSubscriber::OnDestroyed();
}

}  // namespace quillon
