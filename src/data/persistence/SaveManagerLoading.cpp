// How the player's records are read.
#include "config/models/VeskLevelConfig.h"
#include "data/persistence/RecordKeys.h"
#include "data/persistence/SaveManager.h"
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
#include "features/FeatureEntity.h"
#include "framework/core/LogManager.h"

namespace quillon {

/// A record that can't be read costs only itself: the game goes on with a new one, and the old text is kept aside.
template <class T>
static std::shared_ptr<T> ReadRecord(const std::string& key, const std::string& name) {
  // Stays empty both when `Load` finds nothing and when it throws, so the two cases meet below and
  // are told apart by the key.
  std::optional<T> record;
  try {
    record = UtilsData::Load<T>(key);
  } catch (const std::exception& error) {
    LogManager::LogWarning(error.what());
  }
  if (record) return std::make_shared<T>(std::move(*record));
  // A key without a readable record means damage and is worth a warning. A missing key is normal,
  // as on a first start, and passes silently.
  if (UtilsData::HasKey(key)) LogManager::LogWarning(name, " is null after Deserialization.");
  return nullptr;
}

/// `name` is what the log calls it, if that isn't its key.
template <class T>
static Task<std::shared_ptr<T>> LoadRecord(std::string key, std::string name = {}) {
  // The read comes before the wait, so loads that are awaited one after another do their reading
  // in different frames. The key is taken by value because the coroutine needs its own copy while
  // it is suspended.
  std::shared_ptr<T> record = ReadRecord<T>(key, name.empty() ? key : name);
  co_await NextFrame();
  co_return record;
}

// Like most loaders here this isn't a coroutine itself: it hands on the task of `LoadRecord`,
// which owns the key and does the waiting.
Task<std::shared_ptr<UserEntity>> SaveManager::LoadUser() {
  return LoadRecord<UserEntity>(std::string(RecordKeys::User));
}
Task<std::shared_ptr<MetaEntity>> SaveManager::LoadMeta() {
  return LoadRecord<MetaEntity>(std::string(RecordKeys::Meta));
}
Task<std::shared_ptr<CurrencyEntity>> SaveManager::LoadCurrency(std::int32_t index) {
  // The key depends on the index but the logged name doesn't, so the name in the warning won't
  // tell which currency was damaged.
  return LoadRecord<CurrencyEntity>(RecordKeys::Currency(index), "CurrencyEntity");
}
Task<std::shared_ptr<BoosterEntity>> SaveManager::LoadBooster() {
  return LoadRecord<BoosterEntity>(std::string(RecordKeys::Booster));
}
Task<std::shared_ptr<TimedBoosterEntity>> SaveManager::LoadTimedBooster() {
  return LoadRecord<TimedBoosterEntity>(std::string(RecordKeys::TimedBooster));
}
Task<std::shared_ptr<ShopEntity>> SaveManager::LoadShop() {
  return LoadRecord<ShopEntity>(std::string(RecordKeys::Shop));
}
Task<std::shared_ptr<TutorialEntity>> SaveManager::LoadTutorial() {
  return LoadRecord<TutorialEntity>(std::string(RecordKeys::Tutorial));
}
Task<std::shared_ptr<RewardMechanicEntity>> SaveManager::LoadRewardMechanic() {
  return LoadRecord<RewardMechanicEntity>(std::string(RecordKeys::RewardMechanic));
}
Task<std::shared_ptr<SeasonPassEntity>> SaveManager::LoadSeasonPass() {
  return LoadRecord<SeasonPassEntity>(std::string(RecordKeys::SeasonPass));
}
Task<std::shared_ptr<LeaderboardEntity>> SaveManager::LoadLeaderboard() {
  return LoadRecord<LeaderboardEntity>(std::string(RecordKeys::Leaderboard));
}
Task<std::shared_ptr<FeatureEntity>> SaveManager::LoadFeature(std::int32_t featureID) {
  // Here the logged name carries the ID, so a warning points to the one feature whose record is
  // damaged.
  return LoadRecord<FeatureEntity>(RecordKeys::Feature(featureID), JoinText("FeatureEntity with ID ", featureID));
}

Task<std::shared_ptr<GameplayStateEntity>> SaveManager::LoadGameplayState() {
  // With the switch off, the answer is null at once, without waiting a frame, and the stored board
  // is neither read nor removed. Callers can't tell this from a board that was never saved.
  if (!VeskLevelConfig::GetLevelConfig()->KillSaveEnable) co_return nullptr;
  co_return co_await LoadRecord<GameplayStateEntity>(std::string(RecordKeys::GameplayState));
}

Task<std::shared_ptr<AnalyticsEntity>> SaveManager::LoadAnalytics() {
  std::shared_ptr<AnalyticsEntity> analytics = co_await LoadRecord<AnalyticsEntity>(std::string(RecordKeys::Analytics));
  if (analytics) {
    // A stored record proves that there was an earlier session. The change is made in memory only;
    // nothing is saved here.
    analytics->IsFirstSession = false;
    LogManager::LogAll("Tester: ", analytics->IdentifierEntity.ADID);
  } else if (!UtilsData::HasKey(std::string(RecordKeys::Analytics))) {
    // Reached only when the key is missing. For a record that is there but unreadable,
    // `ReadRecord` has already given its warning.
    LogManager::Log("AnalyticsEntity is null after Deserialization.");  // testers know a first start by it
  }
  co_return analytics;
}

}  // namespace quillon
