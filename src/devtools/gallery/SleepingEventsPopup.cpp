/*
 * Puts the game's own data into a state in which fever, ladder and treasure are running, then lets
 * buttons play the end of a level. SetUpSample has to come first: it sets the start times and
 * switches, and only then feeds the panels that read from them. The win and lose methods first
 * tell the shared RewardMechanicController how the level ended, then change the climb, and last
 * let the panel or icon show it.
 */
#include "devtools/gallery/SleepingEventsPopup.h"

#include "config/UtilsVesk.h"
#include "config/models/events/FeverData.h"
#include "config/models/events/VeskEndlessConfig.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Assets.h"
#include "events/kinds/FeverType.h"
#include "features/fever/FeverClimb.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"

namespace quillon {

void SleepingEventsPopup::SetUpSample() {
  const Game& game = PlayedGame();
  UserEntity& user = *game.UserEntity;
  user.Level = 60;
  // A fever asks the hub of the services whether it is allowed, and the gallery has none.
  if (!SDKController::Instance()) {
    SDKController& services = Owner().Add<SDKController>();
    services.SetEnabled(false);
    services.SetAnalyticsEntity();
  }
  // Whatever day it is, their windows have just opened.
  const std::int64_t opened = std::int64_t(Game::CurrentTime()) / 1000 - 60;
  RewardMechanicController& mechanics = *game.RewardMechanicController;
  // Both fevers share one start: a clock reading of 1,000,000 gives 1000 - 60 = 940, a minute ago
  // in seconds.
  mechanics.FeverData->StartTimeStampUnixSeconds = mechanics.FeverBalloonData->StartTimeStampUnixSeconds = opened;
  for (const Ref<FeverPanelOuter>& fever : Fevers) fever->Feed(FeverClimb::Now(fever->FeverType));

  *UtilsVesk::LadderSwitch = true;
  mechanics.LadderOfFameData->IntervalSeconds = 0;
  Ladder->FindWindow();

  // This is a copy, so the new start reaches the icon while the loaded asset keeps its own.
  VeskEndlessConfig treasure = *Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
  treasure.StartUnix = opened;
  Treasure->Feed(treasure);
}

void SleepingEventsPopup::WinFever(std::int32_t index) {
  PlayedGame().RewardMechanicController->SetLevelWon(true);
  // An index past the end throws here, and so does a negative one, which turns into a huge size_t.
  // The level already counts as won by then.
  FeverPanelOuter& fever = *Fevers.at(std::size_t(index));
  fever.Climb().Collect(36);
  fever.ShowWin();
}

void SleepingEventsPopup::WinLadder() {
  const Game& game = PlayedGame();
  game.RewardMechanicController->SetLevelWon(true);
  LadderOfFameEntity& climb = game.RewardMechanicEntity->LadderOfFame;
  // A win takes both calls in this order; LoseLadder stops after the first.
  climb.SetPreLose();
  climb.SetWin();
  Ladder->ShowWin();
}

void SleepingEventsPopup::LoseLadder() {
  const Game& game = PlayedGame();
  game.RewardMechanicController->SetLevelLost(true);
  game.RewardMechanicEntity->LadderOfFame.SetPreLose();
  Ladder->FindWindow();
}

}  // namespace quillon
