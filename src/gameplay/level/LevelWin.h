#pragma once
#include "gameplay/level/LevelInPlay.h"

namespace quillon {

class GameplayCollectionArea;

// What a won level gives. All is booked at once; home shows it later.

/// Stars, coins and likes, the next level, and a step for whatever counts wins.
void ProcessNormalLevelWin(const LevelInPlay& level, GameplayCollectionArea& tray);

struct DailyChallengeWin {
  bool IsFirst = false;  ///< of that day
  bool ReturnsHome = false;
};
/// A day of the calendar, and the chest that it may have completed.
DailyChallengeWin ProcessDailyChallengeLevelWin(const LevelInPlay& level);
bool IsCalendarOn();
/// Shows the day among the others of its month. False if nobody knows what day it is.
bool ShowCalendar(bool isFirstWin);

}  // namespace quillon
