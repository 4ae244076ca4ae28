/*
 * Reads the game's clock with the debug offset added, and gives access to the running game.
 */
#include "data/Game.h"

#include "framework/utils/UtilsDate.h"

namespace quillon {

// Seconds become milliseconds: 60 gives 60000.
static double DebugOffset() { return double(*UtilsDate::LocalDateOffsetSeconds) * 1000; }

double Game::CurrentTime() { return *currentTime_ + DebugOffset(); }
double Game::CurrentTimeLocal() { return *currentTimeLocal_ + DebugOffset(); }

// SeasonPassEntity and GameplayStateEntity aren't looked at, so either may be null when this
// returns false.
bool Game::AnyEntityNull() const {
  return !UserEntity || !MetaEntity || !MainCurrencyEntity || !BoosterEntity || !TimedBoosterEntity || !ShopEntity ||
         !TutorialEntity || !RewardMechanicEntity || !LeaderboardEntity;
}

Game& PlayedGame() { return *Ref(Game::Instance()); }

}  // namespace quillon
