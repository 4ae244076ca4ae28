#pragma once
#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/Ref.h"

namespace quillon {

class DebugOptions;
class Game;
class Object;

/// A line of the debug panel: a value to edit, or an action.
struct DebugOption {
  using Action = void (DebugOptions::*)();

  std::string Category;
  std::string Name;
  std::variant<std::int32_t*, float*, bool*, std::string*, Action> What;
  bool ClosesPanel = false;  ///< it leads somewhere else
};

/// What testers can do to a running game. The values only wait for the action below them, and last for the run. Most
/// actions raise one of the `DebugEvents`, which the `DebugOptionsController` carries out.
class DebugOptions {
 public:
  static DebugOptions& Current();
  DebugOptions();
  DebugOptions(const DebugOptions&) = delete;

  /// Within each category in the order in which they are shown.
  const std::vector<DebugOption>& All() const { return all_; }
  /// What an action has said. It stands in the log too.
  std::string LastAnswer;

  // Gameplay.
  std::int32_t SetGameplayLevel = 0, SetMetaLevel = 0, CompletedMetaTaskNo = 0;
  void WinLevel();
  void LoseLevel();
  void UpdateGameplayLevel();
  void UpdateMetaLevel();
  void CompleteMetaTasks();

  // Features.
  std::int32_t AddedSeasonPassPoint = 0, AddedFireworkRainCurrency = 0, AddedStreak = 0;
  void UpdateFeatures();

  // Level design.
  std::int32_t GameplayLevelToOpen = 0, DailyChallengeLevelToSet = 0;
  std::string LevelABGroup;
  void OpenSpecificLevel();
  void UpdateLevelABGroup();
  void PrintLevelABGroup();
  void SetDailyChallengeLevel();
  void GetDailyChallengeLevelInfo();
  void GetDynamicDifficultyChapterInfo();
  void GetDynamicDifficultyUserInfo();
  void GetDynamicDifficultyLevelInfo();
  void AddDynamicDifficultyWin();
  void AddDynamicDifficultyLose();
  void ResetDynamicDifficultyScore();
  void OpenLevelCreator();

  // Currencies and boosters.
  std::int32_t AddedCoin = 0, AddedStar = 0, AddedLikePoint = 0, AddedPiggyBankPoint = 0;
  std::int32_t AddedCosmeticCurrencyPoint = 0;
  std::int32_t AddedMagnet = 0, AddedFan = 0, AddedLightbulb = 0, AddedPlusOne = 0;
  void UpdateUserCurrencies();
  void ResetCoins();
  void ResetStars();
  void ResetLikes();
  void ResetCosmeticCurrency();
  void ResetPiggyBankPoint();
  void UpdateBoosters();
  void ResetBoosters();

  // Time.
  std::int32_t ChangeDay = 0, ChangeHour = 0, ChangeMinute = 0;
  float TimeScale = 1;
  void LocalDateSet();
  void RemoteDateSet();
  void ResetOffSets();
  void ShowDateOffsets();
  void SetTimeScale();

  // Ads.
  bool SetNoAds = false;
  void ResetInterstitialCooldown();
  void ShowApplovinDebugger();
  void UpdateNoAds();

  // The application.
  std::int32_t TargetFPS = 60;
  void ClearPrefs();
  void SetTargetFPS();
  void SetDevEnv();
  void SetProdEnv();
  void PrintData();
  void LoadLocalData();
  void LoadVeskData();
  void EnableInput();
  void DisableInput();

  // The opponents of competitions.
  void OpenUserProfileTest();
  void CloseUserProfileTest();

 private:
  template <auto... Options>
  void List(const char* category);
  void Say(std::string answer);
  void Warn(std::string answer);

  /// False, with a warning, if the dynamic difficulty is off or there is no player yet.
  bool HasDynamicDifficulty();
  enum class Clock { Local, Remote };
  void MoveClock(Clock clock);
  void LoadSnapshot(const std::string& packed);

  std::vector<DebugOption> all_;
  Ref<Object> userProfileTest_;
};

}  // namespace quillon
