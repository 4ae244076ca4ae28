/*
 * Starts the social network, or just activates it when it already runs, and sets game time to zero
 * while the game is hidden.
 */
#include "services/attribution/FacebookController.h"

#include "engine/core/Time.h"
#include "framework/core/LogManager.h"
#include "outside/OutsideServices.h"
#include "outside/SocialNetwork.h"

namespace quillon {

void FacebookController::Initialize() {
  SocialNetwork& network = *OutsideServices::Current().Social;
  if (network.IsStarted()) return network.Activate();
  // The result passed in is ignored; IsStarted decides.
  auto started = [&network](bool) {
    if (network.IsStarted()) return network.Activate();
    LogManager::Log("Failed to Initialize the Facebook SDK");
  };
  network.Start(started, [](bool isGameShown) { Time::SetScale(isGameShown ? 1 : 0); });
}

}  // namespace quillon
