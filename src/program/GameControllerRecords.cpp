// How the game gets its player.
#include "app/content/ContentDownloader.h"
#include "config/VeskClient.h"
#include "config/vesk/features/VeskAttribute.h"
#include "data/backend/Proofs.h"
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
#include "data/records/shop/SeasonPassEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/system/Preferences.h"
#include "framework/core/LogManager.h"
#include "program/GameController.h"
#include "services/SDKController.h"

namespace quillon {

static void WipePreferences() {
  Preferences& preferences = Run::Current().Preferences();
  preferences.DeleteAll();
  preferences.Flush();
}

static bool WasInstalledBeforeThisGame(const UserEntity& user) {
  constexpr std::int32_t firstVersionOfThisGame = 200;
  return VeskAttribute::ConvertVersionToInt(user.InstallVersion) < firstVersionOfThisGame;
}

/// This game has had low numbers too: those from its first up to the one that runs.
static bool MayBeInstalledWithThisGame(const UserEntity& user) {
  constexpr std::int32_t firstRelease = 100;
  const std::int32_t installed = VeskAttribute::ConvertVersionToInt(user.InstallVersion);
  return installed >= firstRelease &&
         installed <= VeskAttribute::ConvertVersionToInt(Run::Current().Platform().AppVersion);
}

/// Of a stored player who doesn't seem to have started this game: the record says so, or is too old to say anything.
/// Else it is damaged, and that is no reason to take all he has.
static bool IsOfAnOldGame(const UserEntity& user) {
  const std::string stored = UtilsData::LoadString(RecordKeys::User);
  if (UtilsData::LoadString(UtilsData::KeyOfDamaged(RecordKeys::User)) == stored) return false;
  const JsonValue record = UtilsData::Load<JsonValue>(RecordKeys::User).value();
  const JsonValue* mark = record.Find("sng");
  if (mark) return mark->Kind() == JsonKind::Bool;
  return WasInstalledBeforeThisGame(user) && !MayBeInstalledWithThisGame(user);
}

/// Home can't show an episode that isn't there. The player goes on with the last one in which he has done a task.
static void MendEpisode(MetaEntity& story) {
  const ContentDownloader* content = ContentDownloader::Instance();
  auto isThere = [content](std::int32_t episode) {
    return episode >= 1 && (!content || episode <= content->CharacterCount());
  };
  if (isThere(story.MetaLevel)) return;
  const std::int32_t saved = std::exchange(story.MetaLevel, 1);
  for (const MetaTaskItemEntity& task : story.CompletedMetaTaskItemEntities) {
    if (isThere(task.Level)) story.MetaLevel = std::max(story.MetaLevel, task.Level);
  }
  UtilsData::SaveString(UtilsData::KeyOfDamaged(RecordKeys::Meta), UtilsData::LoadString(RecordKeys::Meta));
  LogManager::LogWarning("There is no episode ", saved, ": the player goes on with episode ", story.MetaLevel);
}

/// Spending never leads below 0, and a wallet that doesn't know itself for the main one would never be saved.
static void MendMainWallet(CurrencyEntity& wallet) {
  wallet.Index = 0;
  for (std::int32_t* balance : {&wallet.Lives, &wallet.Coins, &wallet.Stars, &wallet.Likes, &wallet.CosmeticCurrency}) {
    *balance = std::max(*balance, 0);
  }
}

Task<> GameController::LoadPlayer() {
  UserEntity = co_await SaveManager::LoadUser();
  if (!UserEntity) {
    // Without a player, what else there is belongs to nobody. A damaged player costs only the player's own record.
    if (!UtilsData::HasKey(RecordKeys::User) && !Run::Current().Preferences().HasGaps()) WipePreferences();
    UserEntity = quillon::UserEntity::FirstRun();
  } else if (!UserEntity->StartedNewGame && IsOfAnOldGame(*UserEntity)) {
    OpenMadeChangesPopup = WasInstalledBeforeThisGame(*UserEntity);
    WipePreferences();
    VeskClient::SetAnalyticsEntity(VeskClient::Start::GoOn);
    UserEntity = quillon::UserEntity::FirstRun();
  }
  UserEntity->StartedNewGame = true;
  UserEntity->CheckForNullEntities();
}

/// One record a frame, so that none is long. What isn't stored begins anew.
template <class Record>
static Task<std::shared_ptr<Record>> LoadNext(Task<std::shared_ptr<Record>> (*load)()) {
  co_await NextFrame();
  const std::shared_ptr<Record> record = co_await load();
  co_return record ? record : Record::FirstRun();
}

Task<> GameController::LoadEntities() {
  SetCurrentTime();
  co_await LoadPlayer();
  MetaEntity = co_await LoadNext(SaveManager::LoadMeta);
  MendEpisode(*MetaEntity);

  co_await NextFrame();
  MainCurrencyEntity = co_await SaveManager::LoadCurrency(0);
  isFirstSession_ = !MainCurrencyEntity;
  if (isFirstSession_) MainCurrencyEntity = CurrencyEntity::FirstRun(0);
  MendMainWallet(*MainCurrencyEntity);

  BoosterEntity = co_await LoadNext(SaveManager::LoadBooster);
  BoosterEntity->CheckForNullEntities();
  TimedBoosterEntity = co_await LoadNext(SaveManager::LoadTimedBooster);
  TimedBoosterEntity->CheckForNullTimedBoosterData();
  ShopEntity = co_await LoadNext(SaveManager::LoadShop);
  TutorialEntity = co_await LoadNext(SaveManager::LoadTutorial);
  RewardMechanicEntity = co_await LoadNext(SaveManager::LoadRewardMechanic);
  RewardMechanicEntity->CheckForNullEntities();
  SeasonPassEntity = co_await LoadNext(SaveManager::LoadSeasonPass);

  co_await NextFrame();
  LeaderboardEntity = co_await SaveManager::LoadLeaderboard();
  if (!LeaderboardEntity) LeaderboardEntity = CreateNewLeaderboardEntity();
  GameplayStateEntity = co_await SaveManager::LoadGameplayState();
  if (!GameplayStateEntity) GameplayStateEntity = std::make_shared<quillon::GameplayStateEntity>();

  co_await NextFrame();
  if (!TimedBoosterEntity->UpdateStartTimeStamps()) co_return;
  SaveManager::SaveTimedBoosterEntity();
  co_await NextFrame();
}

std::shared_ptr<LeaderboardEntity> GameController::CreateNewLeaderboardEntity() {
  const std::string device = SDKController::GetDeviceUniqueIdentifier();
  return std::make_shared<quillon::LeaderboardEntity>(device, Proofs(Run::Current().Settings()).PasswordOf(device));
}

}  // namespace quillon
