/*
 * Keeps a list of values and actions with which a running game can be changed, and carries the
 * actions out. The constructor builds the list from pointers to members, grouped by category. A
 * value is set first, and an action that needs it reads it from the field later. Many actions only
 * raise an event for the game to handle, while others write records, preferences or offsets
 * themselves. Answers go through Say and Warn, which keep the latest one and log it. Clearing
 * data, loading a snapshot and changing the environment end in a restart, so what must last is
 * written before it.
 */
#include "devtools/debug/DebugOptions.h"

#include <ranges>

#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "config/models/StringValue.h"
#include "config/models/SupportData.h"
#include "config/models/VeskModels.h"
#include "data/Game.h"
#include "data/records/DailyChallengeEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "devtools/debug/DebugEntry.h"
#include "devtools/debug/DebugPanel.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/system/Preferences.h"
#include "events/DebugEvents.h"
#include "features/daily/DailyChallengeButton.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "gameplay/board/GameSceneController.h"
#include "outside/Ads.h"
#include "outside/OutsideServices.h"
#include "services/SDKController.h"

namespace quillon {

DebugOptions& DebugOptions::Current() {
  static ClassState<std::shared_ptr<DebugOptions>> current;
  // Made on first use and then kept, so that later calls find the values that were set before.
  if (!*current) *current = std::make_shared<DebugOptions>();
  return **current;
}

template <auto... Options>
void DebugOptions::List(const char* category) {
  // A pointer to a method is stored as it is and needs an object when it is called. A pointer to a
  // field becomes the address of that field in this very object, so the entries of a copied
  // DebugOptions would still point into the first one.
  auto whatIs = [this](auto option) -> decltype(DebugOption::What) {
    if constexpr (std::is_member_function_pointer_v<decltype(option)>) {
      return option;
    } else {
      return &(this->*option);
    }
  };
  (all_.push_back({category, std::string(MemberName<Options>()), whatIs(Options)}), ...);
}

DebugOptions::DebugOptions() {
  using O = DebugOptions;
  // The options stand in all_ in the order written here, because the fold in List appends them
  // from left to right. A new option must be named in one of these calls to be listed at all.
  List<&O::WinLevel, &O::LoseLevel, &O::SetGameplayLevel, &O::UpdateGameplayLevel, &O::SetMetaLevel,
       &O::UpdateMetaLevel, &O::CompletedMetaTaskNo, &O::CompleteMetaTasks>("01-Gameplay");
  List<&O::AddedSeasonPassPoint, &O::AddedFireworkRainCurrency, &O::AddedStreak, &O::UpdateFeatures>("02-Feature");
  List<&O::GameplayLevelToOpen, &O::OpenSpecificLevel, &O::LevelABGroup, &O::UpdateLevelABGroup, &O::PrintLevelABGroup,
       &O::DailyChallengeLevelToSet, &O::SetDailyChallengeLevel, &O::GetDailyChallengeLevelInfo,
       &O::GetDynamicDifficultyChapterInfo, &O::GetDynamicDifficultyUserInfo, &O::GetDynamicDifficultyLevelInfo,
       &O::AddDynamicDifficultyWin, &O::AddDynamicDifficultyLose, &O::ResetDynamicDifficultyScore,
       &O::OpenLevelCreator>("03-LD");
  List<&O::AddedCoin, &O::AddedStar, &O::AddedLikePoint, &O::AddedPiggyBankPoint, &O::AddedCosmeticCurrencyPoint,
       &O::UpdateUserCurrencies, &O::ResetCoins, &O::ResetStars, &O::ResetLikes, &O::ResetCosmeticCurrency,
       &O::ResetPiggyBankPoint, &O::AddedMagnet, &O::AddedFan, &O::AddedLightbulb, &O::AddedPlusOne, &O::UpdateBoosters,
       &O::ResetBoosters>("04-Currency");
  List<&O::ChangeDay, &O::ChangeHour, &O::ChangeMinute, &O::LocalDateSet, &O::RemoteDateSet, &O::ResetOffSets,
       &O::ShowDateOffsets, &O::TimeScale, &O::SetTimeScale>("05-Time");
  List<&O::ResetInterstitialCooldown, &O::ShowApplovinDebugger, &O::SetNoAds, &O::UpdateNoAds>("06-Ads");
  List<&O::ClearPrefs, &O::TargetFPS, &O::SetTargetFPS, &O::SetDevEnv, &O::SetProdEnv, &O::PrintData, &O::LoadLocalData,
       &O::LoadVeskData, &O::EnableInput, &O::DisableInput>("07-Morvel");
  List<&O::OpenUserProfileTest, &O::CloseUserProfileTest>("08-UserProfile");

  constexpr DebugOption::Action leadingAway[] = {
      &O::WinLevel,           &O::LoseLevel, &O::OpenSpecificLevel, &O::OpenLevelCreator, &O::ShowApplovinDebugger,
      &O::OpenUserProfileTest};
  // Runs once the lists are complete. For a value get_if gives null, so ClosesPanel is false
  // without a search; an action is compared with the ones named above.
  for (DebugOption& option : all_) {
    const auto* action = std::get_if<DebugOption::Action>(&option.What);
    option.ClosesPanel = action && std::ranges::count(leadingAway, *action) > 0;
  }
}

// The assignment yields LastAnswer, so the log gets the stored text and the moved-from argument
// isn't read again.
void DebugOptions::Say(std::string answer) { LogManager::Log(LastAnswer = std::move(answer)); }
void DebugOptions::Warn(std::string answer) { LogManager::LogWarning(LastAnswer = std::move(answer)); }

template <class Event>
static void AddUnlessZero(std::int32_t amount) {
  // A field left at 0 raises no event. Negative amounts are passed on as they are.
  if (amount != 0) EventBus<Event>::Raise({.Amount = amount});
}

// Gameplay and features.

void DebugOptions::WinLevel() { EventBus<DebugEvents::WinCurrentLevel>::Raise({}); }
void DebugOptions::LoseLevel() { EventBus<DebugEvents::LoseCurrentLevel>::Raise({}); }

void DebugOptions::UpdateGameplayLevel() {
  if (SetGameplayLevel > 0) EventBus<DebugEvents::SkipToGameplayLevel>::Raise({.Level = SetGameplayLevel});
}

void DebugOptions::UpdateMetaLevel() {
  if (SetMetaLevel > 0) EventBus<DebugEvents::SkipToMetaLevel>::Raise({.Level = SetMetaLevel});
}

void DebugOptions::CompleteMetaTasks() {
  EventBus<DebugEvents::CompleteMetaTaskUntil>::Raise({.TaskNo = CompletedMetaTaskNo});
}

void DebugOptions::UpdateFeatures() {
  AddUnlessZero<DebugEvents::AddSeasonPassPoints>(AddedSeasonPassPoint);
  AddUnlessZero<DebugEvents::AddFireworkRainCurrency>(AddedFireworkRainCurrency);
  AddUnlessZero<DebugEvents::AddStreak>(AddedStreak);
}

// Level design.

void DebugOptions::OpenSpecificLevel() {
  if (GameplayLevelToOpen < 1) return Warn("Invalid level input. Must be a value bigger than 0.");
  EventBus<CommonEvents::OpenLevel>::Raise({.Level = GameplayLevelToOpen});
}

void DebugOptions::UpdateLevelABGroup() {
  UtilsData::SaveString(VeskModels::LevelABGroupDebug, LevelABGroup);
  Run::Current().Preferences().Flush();
}

void DebugOptions::PrintLevelABGroup() {
  Say("Level AB Group is set as: " + UtilsData::LoadString(VeskModels::LevelABGroupDebug));
}

void DebugOptions::SetDailyChallengeLevel() {
  // Anything below 1 means that no custom level is set. The warning doesn't end the method: -3,
  // for example, goes on to the next line and is stored as 0.
  if (DailyChallengeLevelToSet < 1) Warn("Daily challenge level is set to normal");
  *DailyChallengeButton::DebugLevel = std::max(DailyChallengeLevelToSet, 0);
}

void DebugOptions::GetDailyChallengeLevelInfo() {
  // A custom level takes precedence over the one reckoned from the days; 0 stands for none.
  if (const std::int32_t custom = *DailyChallengeButton::DebugLevel; custom >= 1) {
    return Say(JoinText("Current daily challenge level is set as custom, level :", custom));
  }
  const auto& analytics = VeskClient::GetAnalyticsEntity();
  if (!analytics) return Warn("Game is not loaded!");
  // If nothing can be calculated for the day, the values of a default LevelOfDay are reported.
  const auto day = DailyChallengeEntity::CanCalculateDailyChallengeData(analytics->GetLastServerTime() / 1000,
                                                                        DailyChallengeEntity::Day::Previous)
                       .value_or(DailyChallengeEntity::LevelOfDay());
  Say(JoinText("Current daily challenge level is set with days, level :", day.Level, ", bundle:", day.BundleIndex));
}

// Dereferences the user record without a check, so it may be called only after
// HasDynamicDifficulty has returned true.
static UserEntity& TestedUser() { return *PlayedGame().UserEntity; }

bool DebugOptions::HasDynamicDifficulty() {
  const auto config = VeskDynamicDifficultyConfig::GetDynamicDifficultyConfig();
  // The comma gives the warning and the result in one statement. Callers can just return on false,
  // as the reason has been told already.
  if (!config || !config->IsEnabled) return Warn("Dynamic difficulty is not enabled in vesk!"), false;
  if (!PlayedGame().UserEntity) return Warn("Game is not loaded!"), false;
  return true;
}

void DebugOptions::GetDynamicDifficultyChapterInfo() {
  if (!HasDynamicDifficulty()) return;
  const auto config = VeskDynamicDifficultyConfig::GetDynamicDifficultyConfig();
  // Goes from the last chapter to the first and reports the first one met that has begun, which
  // relies on chapters sorted by StartLevel. With starts at 1, 20 and 50, a user at level 30 skips
  // 50 and gets 20.
  for (const auto& chapter : config->Chapters | std::views::reverse) {
    if (chapter.StartLevel > TestedUser().Level) continue;
    return Say(JoinText("Chapter: Start Level :", chapter.StartLevel, ", UpperThreshold: ", chapter.UpperThreshold,
                        ",LowerThreshold: ", chapter.LowerThreshold));
  }
  Warn("No chapter has begun at this level.");
}

void DebugOptions::GetDynamicDifficultyUserInfo() {
  if (!HasDynamicDifficulty()) return;
  const std::int32_t offset = TestedUser().GetDynamicDifficultyResult().Result;
  Say(JoinText("score", TestedUser().DynamicDifficultyScore, " Item Type Difference:", offset));
}

void DebugOptions::GetDynamicDifficultyLevelInfo() {
  if (!HasDynamicDifficulty()) return;
  const std::shared_ptr<LevelCreateData> level = *GameSceneController::CurrentLevelData;
  // The list of counts must not be empty, because front() is called on it below.
  if (!level || !level->LevelData || level->TotalItemCounts.empty()) return Warn("Game is not loaded!");
  const std::int32_t tiles = level->GetTotalTileDataCount(), usual = level->TotalItemCounts.front();
  // The count is capped at a third of the tiles, rounded down. With 36 tiles, a usual count of 10
  // and a result of 4, it is min(12, 14) = 12; with a result of -2 it is 8.
  const std::int32_t faces = std::min(tiles / 3, TestedUser().GetDynamicDifficultyResult().Result + usual);
  Say(JoinText("Type count", faces, " , Default type count:", usual, ", total tile count:", tiles,
               ", , level no: ", level->LevelData->Level));
}

void DebugOptions::AddDynamicDifficultyWin() {
  if (HasDynamicDifficulty()) TestedUser().SaveLevelResult(/*win=*/true);
}

void DebugOptions::AddDynamicDifficultyLose() {
  if (HasDynamicDifficulty()) TestedUser().SaveLevelResult(/*win=*/false);
}

void DebugOptions::ResetDynamicDifficultyScore() {
  if (HasDynamicDifficulty()) TestedUser().ResetLevelResult();
}

void DebugOptions::OpenLevelCreator() {
  if (!*Game::PoolAndLevelInitialized) return Warn("Game is not loaded!");
  MorvelBase::Instance()->LoadScene(SceneName::LevelCreatorScene);
}

// Currencies and boosters.

void DebugOptions::UpdateUserCurrencies() {
  AddUnlessZero<DebugEvents::AddCoin>(AddedCoin);
  AddUnlessZero<DebugEvents::AddStar>(AddedStar);
  AddUnlessZero<DebugEvents::AddLike>(AddedLikePoint);
  AddUnlessZero<DebugEvents::AddCosmeticCurrencyPoints>(AddedCosmeticCurrencyPoint);
  AddUnlessZero<DebugEvents::AddPiggyBankPoints>(AddedPiggyBankPoint);
}

template <class Event>
static void TakeAll(std::int32_t CurrencyEntity::* currency) {
  // Resets a currency by raising its adding event with the negated balance: 250 coins give an
  // amount of -250. The pointer to member picks the balance, so one function serves four
  // currencies. Without a currency record nothing is raised.
  const Game& game = PlayedGame();
  if (game.MainCurrencyEntity) EventBus<Event>::Raise({.Amount = -(*game.MainCurrencyEntity.*currency)});
}

void DebugOptions::ResetCoins() { TakeAll<DebugEvents::AddCoin>(&CurrencyEntity::Coins); }
void DebugOptions::ResetStars() { TakeAll<DebugEvents::AddStar>(&CurrencyEntity::Stars); }
void DebugOptions::ResetLikes() { TakeAll<DebugEvents::AddLike>(&CurrencyEntity::Likes); }
void DebugOptions::ResetCosmeticCurrency() {
  TakeAll<DebugEvents::AddCosmeticCurrencyPoints>(&CurrencyEntity::CosmeticCurrency);
}
// The piggy bank has a reset event of its own, so no balance is read here.
void DebugOptions::ResetPiggyBankPoint() { EventBus<DebugEvents::ResetPiggyBank>::Raise({}); }

void DebugOptions::UpdateBoosters() {
  using enum GameplayBoosterType;
  // Pairs each booster with the field that feeds it, and the names differ: the fan counts for
  // Shuffle, the lightbulb for Hint and the magnet for Undo.
  std::vector<DebugBoosterData> pairs = {
      {Shuffle, AddedFan}, {Hint, AddedLightbulb}, {Undo, AddedMagnet}, {PlusOne, AddedPlusOne}};
  // Only changed boosters are sent. With AddedFan at 3 and the rest at 0, the event carries the
  // single pair of Shuffle and 3.
  std::erase_if(pairs, [](const DebugBoosterData& pair) { return pair.Quantity == 0; });
  if (pairs.empty()) return;
  EventBus<DebugEvents::AddBoosters>::Raise({std::make_shared<std::vector<DebugBoosterData>>(std::move(pairs))});
}

void DebugOptions::ResetBoosters() {
  const Game& game = PlayedGame();
  // Both records must be there before either is touched, so the reset is never done by half.
  if (!game.BoosterEntity || !game.TimedBoosterEntity) return;
  for (auto& booster : game.BoosterEntity->GameplayBoosterEntities) booster.Quantity = 0;
  for (auto& booster : game.BoosterEntity->PreBoosterEntities) booster.Quantity = 0;
  game.TimedBoosterEntity->ResetBoosters();
  // The quantities were changed directly, without an event, so both records are saved here.
  SaveManager::SaveBoosterEntity();
  SaveManager::SaveTimedBoosterEntity();
}

// Time.

void DebugOptions::MoveClock(Clock clock) {
  // Fields may be mixed in sign: 0 days, 2 hours and -30 minutes give 5400 seconds. Hours and
  // minutes are widened before they are multiplied, as more than 596523 hours would overflow 32
  // bits.
  const std::int64_t seconds =
      ChangeDay * UtilsDate::OneDayInSeconds + std::int64_t(ChangeHour) * 3600 + std::int64_t(ChangeMinute) * 60;
  // The event holds 32 bits of seconds, which is about 24855 days either way. A larger shift is
  // refused rather than cut down.
  if (!std::in_range<std::int32_t>(seconds)) return Warn("The clock can't be moved that far.");
  EventBus<DebugEvents::ChangeTime>::Raise({.IsLocal = clock == Clock::Local, .Seconds = std::int32_t(seconds)});
}

void DebugOptions::LocalDateSet() { MoveClock(Clock::Local); }
void DebugOptions::RemoteDateSet() { MoveClock(Clock::Remote); }

void DebugOptions::ResetOffSets() {
  *UtilsDate::LocalDateOffsetSeconds = *UtilsDate::RemoteDateOffsetSeconds = 0;
  // The offsets are kept in memory and in the preferences, so both have to be set to 0.
  UtilsData::SaveInt(UtilsData::KeyLocalDateOffset, 0);
  UtilsData::SaveInt(UtilsData::KeyRemoteDateOffset, 0);
  Run::Current().Preferences().Flush();
}

void DebugOptions::ShowDateOffsets() {
  auto describe = [](std::int64_t offset) {
    // The length is formatted without its sign, which the next line puts into words: a negative
    // offset reads as before, any other as after. A blank text is shown as 0.
    const std::string length = UtilsDate::GetHourMinuteSecondsTokenizedString(std::abs(offset));
    return (offset < 0 ? "before " : "after ") + (IsBlank(length) ? "0" : length);
  };
  Say(JoinText("time local: ", describe(*UtilsDate::LocalDateOffsetSeconds),
               " time remote: ", describe(*UtilsDate::RemoteDateOffsetSeconds)));
}

void DebugOptions::SetTimeScale() {
  constexpr float fastest = 100;  // beyond that, a frame has more fixed steps than it can do
  // Written as a negated range so that NaN is refused too, since every comparison with it is
  // false. The limits 0 and 100 themselves are allowed.
  if (!(TimeScale >= 0 && TimeScale <= fastest)) return Warn("The time scale must lie between 0 and 100.");
  Time::SetScale(TimeScale);
}

// Ads.

void DebugOptions::ResetInterstitialCooldown() {
  if (SDKController* services = SDKController::Instance()) services->ResetAllInterstitialCap();
}

void DebugOptions::ShowApplovinDebugger() { OutsideServices::Current().Ads->ShowDebugger(); }

void DebugOptions::UpdateNoAds() { EventBus<DebugEvents::SetNoAds>::Raise({.Active = SetNoAds}); }

// The application.

void DebugOptions::ClearPrefs() {
  Say("Clearing all saved data.");
  // Saving stops before the wipe; otherwise a save in between could put old records back.
  if (Game* game = Game::Instance()) game->SaveManager->StopSaving();
  Preferences& preferences = Run::Current().Preferences();
  preferences.DeleteAll();
  // The emptied preferences must have reached the disk before the restart below.
  if (!preferences.WriteNow()) return Warn("The saved data could not be cleared.");
  // The run goes on for a moment, and saves when it ends. None of that may reach the disk.
  preferences = Preferences();
  UtilsGeneral::RestartAndroid();
}

void DebugOptions::SetTargetFPS() {
  if (TargetFPS < 1) return Warn("The frame rate must be 1 or more.");
  *SDKController::TargetFrameRate = TargetFPS;
}

static void ChangeEnvironment(std::string clientKey) {
  // The service is chosen before the restart, as nothing runs in this function after it.
  VeskClient::ChooseService(std::move(clientKey));
  UtilsGeneral::RestartAndroid();
}

void DebugOptions::SetDevEnv() { ChangeEnvironment(VeskClient::ClientKeyDev()); }
void DebugOptions::SetProdEnv() { ChangeEnvironment(VeskClient::ClientKeyProd()); }

void DebugOptions::PrintData() {
  // Packs the records as JSON and then with gzip, the reverse of the steps in LoadSnapshot. The
  // label in front isn't part of the packed text.
  if (Game::Instance()) Say("Support Data: " + UtilsData::GzipCompress(ToJson(SupportData::OfPlayer())));
}

void DebugOptions::LoadLocalData() {
  std::optional<std::string> text = UtilsData::ReadFile("remote_support_data");
  if (!text) return Warn("There is no remote_support_data.json among the assets.");
  // Drops line breaks and other white space from the packed text. The letter is taken as unsigned
  // because isspace is undefined for negative values other than EOF.
  std::erase_if(*text, [](unsigned char letter) { return std::isspace(letter); });
  LoadSnapshot(*text);
}

void DebugOptions::LoadVeskData() {
  const auto remote = Remote<StringValue>();
  if (!remote || remote->Value.empty()) return Warn("Empty Vesk Remote Support Data");
  LoadSnapshot(remote->Value);
}

void DebugOptions::LoadSnapshot(const std::string& packed) {
  // Needed even if the snapshot brings its own user, as LoadNewEntities calls the user record
  // whether or not it was replaced.
  if (!PlayedGame().UserEntity) return Warn("Game is not loaded!");
  std::optional<SupportData> snapshot;
  // Unpacking can fail by an exception or by an empty result. Both ways return before the player's
  // records are changed.
  try {
    snapshot = UtilsData::DeserializeJson<SupportData>(UtilsData::GzipDecompress(packed));
  } catch (const std::runtime_error& error) {
    return Warn(JoinText("The support data can't be unpacked: ", error.what()));
  }
  if (!snapshot) return Warn("The support data can't be read.");
  LoadNewEntities(*snapshot);
  // LoadNewEntities has saved the records by now, so the restart can take them up.
  UtilsGeneral::RestartAndroid();
}

void DebugOptions::EnableInput() {
  // Differs from DisableInput only in Block, so each of the two undoes the other at the same
  // priority.
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = false, .Prioritized = true, .Tutorial = true});
}

void DebugOptions::DisableInput() {
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true, .Prioritized = true, .Tutorial = true});
}

// The opponents of competitions.

void DebugOptions::OpenUserProfileTest() {
  const MorvelBase* shell = MorvelBase::Instance();
  if (!shell) return;
  if (!shell->UserProfileTestPopupTemplate) return Warn("The application has no screen for testing opponents.");
  // An earlier screen is removed first, so that pressing the option again doesn't stack a second
  // one on it.
  CloseUserProfileTest();
  userProfileTest_ = Instantiate(*shell->UserProfileTestPopupTemplate, &DebugPanel::Room());
  userProfileTest_->SetSiblingIndex(0);  // the frame-rate view stays within reach
}

void DebugOptions::CloseUserProfileTest() {
  // Does nothing if no screen was opened, which lets OpenUserProfileTest call it without a check.
  if (userProfileTest_) userProfileTest_->Destroy();
}

}  // namespace quillon
