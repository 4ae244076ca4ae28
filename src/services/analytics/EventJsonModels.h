#pragma once
#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "events/kinds/BoosterTypes.h"

// Some parameters of events are small JSON objects of their own, in a text. Their values are texts too, even numbers,
// and the order of their keys counts.

namespace quillon {

struct LevelInfoBundle;
struct UserEntity;

/// {"attempt":"3","LDS_attempt":"1"}
std::string JsonOfNumbers(std::initializer_list<std::pair<std::string_view, std::int64_t>> numbers);

struct EventSettingsJsonModel {
  const UserEntity* User = nullptr;
  std::string ToString() const;
};

/// How many of each booster the player has; -1 of those that are still locked.
struct EventBoosterJsonModel {
  const UserEntity* User = nullptr;
  bool IgnorePlusOne = false;
  std::string ToString() const;
};

/// Coins, and boosters in the order of their types.
struct EventRewardJsonModel {
  std::int32_t coin = 0, b1 = 0, b2 = 0, b3 = 0, b4 = 0, b5 = 0;
  std::string ToString() const;
};

struct EventChapterJsonModel {
  std::int32_t Chapter = 0, UpperThreshold = 0, LowerThreshold = 0, MinItem = 0, MaxItem = 0;
  std::string ToString() const;
};

struct EventDifficultyJsonModel {
  std::int32_t Score = 0, ItemAdd = 0, Version = 0;
  std::string ToString() const;
};

struct EventPiggyJsonModel {
  std::int32_t Earned = 0, Balance = 0, Min = 0, Max = 0;
  std::string ToString() const;
};

/// The shape of a level.
struct FirebaseLevelParams {
  const LevelInfoBundle& Level;
  std::string ToString() const;
};

struct FirebaseSeasonParams {
  std::string Id, Step, Progress, ProgressLeft;
  std::string ToString() const;
};

/// How often each booster was used in a level.
std::string BoosterUsedText(const std::map<GameplayBoosterType, std::int32_t>* useCounts);
/// Empty while no season runs.
std::string GetSeasonProgressParamString();
/// "streak_4_lastCheckpoint_3"; empty while wins in a row don't count. During a level they are held aside.
enum class Streak { AsItStands, HeldAside };
std::string GetStreakInfo(Streak streak);

}  // namespace quillon
