/*
 * Dresses the strip for one of three states: an invitation to join, a running round with its
 * countdown, or a won round with a chest to claim. Initialize reads the state from the controller
 * and gives the button its action, while OnStep asks again at each step to keep the countdown
 * current.
 */
#include "competitions/firework/FireworkRainSubOffer.h"

#include "app/Localizer.h"
#include "competitions/firework/FireworkRainController.h"
#include "features/FeatureHandler.h"
#include "framework/core/LogManager.h"
#include "rewards/Countdown.h"

namespace quillon {

void FireworkRainSubOffer::Initialize() {
  const bool isStarted = FireworkRainController::IsStarted(), isIdle = FireworkRainController::IsActive();
  const bool isWon =
      FireworkRainController::IsFeatureFinishedAndNotClaimedReward() && FireworkRainController::IsWinner();
  CompetitionStateParent->SetActive(isStarted);
  NonCompetitionStateParent->SetActive(isIdle || isWon);
  Background->SetActive(isStarted || isIdle || isWon);
  CounterContainer->SetActive(isStarted || isIdle);
  if (isStarted) return;
  // With no round to join, run or claim the strip has nothing to show and withdraws itself.
  if (!isIdle && !isWon) return Disable(/*updateScrollView=*/true);
  NonCompetitionStateImage->Sprite = isIdle ? CurrencySprite : ChestSprite;
  NonCompetitionText->SetKey(isIdle ? "key_firework_strip_join" : "key_firework_strip_won");
  InnerJoin->SetActive(isIdle);
  InnerFinish->SetActive(isWon);
  // The state is captured by value, so a click does what the strip offered when it was set up.
  MorvelButton->SetClickAction([this, isIdle] { isIdle ? Join() : Claim(); }, this);
}

void FireworkRainSubOffer::OnStep() {
  const bool isIdle = FireworkRainController::IsActive();
  if (!isIdle && !FireworkRainController::IsStarted()) return;
  const std::int64_t seconds =
      isIdle ? FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain)->GetSecondsBeforeEnd()
             : FireworkRainController::GetCompetitionTimeLeft();
  // Exactly 0 seconds still goes through CountdownWords; only a negative rest reads as finished.
  CountdownText->SetContent(seconds < 0 ? Localizer::GetLocalizedString("key_finished") : CountdownWords(seconds));
}

void FireworkRainSubOffer::Join() {
  joinClicked_ = true;
  FireworkRainController::JoinCompetition();
}

void FireworkRainSubOffer::OnEvent(MetaEvents::LeaderboardNameChangeSuccessful) {
  // Names also change for other reasons, so the event counts only after a click on Join.
  if (joinClicked_) FireworkRainController::JoinCompetition();
}

void FireworkRainSubOffer::Claim() {
  LogManager::Log("bgm: ClaimFireworkRainReward");
  FireworkRainController::OpenFinishPopup(ClickTrigger::none);
}

}  // namespace quillon
