#pragma once
#include <cstdint>
#include <string>

#include "events/FirebaseEvents.h"
#include "events/kinds/FeatureID.h"
#include "gameplay/LevelResult.h"
#include "gameplay/level/LevelInPlay.h"

namespace quillon {

// What is told of the level in play: to analytics, and to the popup that ends it. The score is that of the fireworks;
// empty while there are none.

/// What a win has given, and how many attempts it has taken.
struct LevelPay {
  std::int32_t Stars = 0;
  std::int32_t Likes = 0;
  std::int32_t PiggyCoins = 0;
  std::int32_t Attempts = 0;
  std::int32_t VersionAttempts = 0;  ///< with the level as it is now
};

void SendEnterEvent(const LevelInPlay& level);
void SendWinEvent(const LevelInPlay& level, const LevelPay& pay, const std::string& score);
void SendFailEvent(const LevelInPlay& level, const std::string& score);
void SendQuitEvent(const LevelInPlay& level, const std::string& score);
LevelResult DescribeResult(ResultType type, const LevelInPlay& level, const std::string& score);

/// The name of the screen, or of the feature, that led into a level.
std::string GetLevelEnterFrom(FeatureID feature, bool isRestart);
FirebaseEvents::BoosterCounts CopyBoosterUseCounts(const LevelInPlay& level);

// The seconds of play that the next report of a level will tell.
void CountPlayTime();
void ResetPlayTime(bool isDailyChallenge);

}  // namespace quillon
