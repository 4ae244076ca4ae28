/*
 * Unfolds a small button that offers either to join the competition or to claim its chest.
 * Initialize fixes the offer, and the click then leads to Join or Claim. A join may have to wait
 * for the player's name, in which case the name event completes it, and each second the tooltip
 * checks whether its offer still stands.
 */
#include "competitions/firework/FireworkRainTooltip.h"

#include "app/Localizer.h"
#include "competitions/firework/FireworkRainAssetHolder.h"
#include "competitions/firework/FireworkRainController.h"
#include "engine/tween/Tweens.h"
#include "events/FirebaseEvents.h"

namespace quillon {

void FireworkRainTooltip::Initialize(const FireworkRainAssetHolder* skin, Offer offer, const std::string& featureName) {
  offer_ = offer;
  // Starts with no width, so that the tween below can unfold it to full width.
  Container->Place().SetLocalScale({0, 1, 1});
  if (!skin) return Owner().SetActive(false);
  const bool isJoin = offer == Offer::Join;
  Background->Sprite = skin->SubPopupBackground;
  Chest->Sprite = skin->SmallChest;
  Currency->Sprite = skin->SubPopupCurrency;
  ButtonText->SetContent(isJoin ? FireworkRainController::GetText("key_join")
                                : Localizer::GetLocalizedString("key_claim"));
  Tweens::ScaleX(Container, 1, 0.2f);
  Button->SetClickAction([this, isJoin] { isJoin ? Join() : Claim(); }, this);
  Currency->Owner().SetActive(isJoin);
  Chest->Owner().SetActive(!isJoin);
  EventBus<FirebaseEvents::ObjectShown>::Raise(
      {.Name = featureName, .Type = "interactive_tooltip", .Trigger = "auto_meta"});
}

void FireworkRainTooltip::Join() {
  if (joinClicked_) return;
  // True means that the join waits for a name, and the welcome then follows from the name event.
  // On false the welcome comes at once.
  joinClicked_ = FireworkRainController::JoinCompetition();
  if (!joinClicked_) FireworkRainController::WelcomeCompetitor(ClickTrigger::interactivetooltip);
}

void FireworkRainTooltip::Claim() {
  // The flag is set before the popup is opened, so a second click can't open it twice.
  if (std::exchange(claimClicked_, true)) return;
  FireworkRainController::OpenFinishPopup(ClickTrigger::interactivetooltip);
  Owner().Destroy();
}

void FireworkRainTooltip::OnEvent(MetaEvents::LeaderboardNameChangeSuccessful) {
  // Clearing the flag first makes one click answer to one name event at most.
  if (!std::exchange(joinClicked_, false)) return;
  FireworkRainController::JoinCompetition();
  FireworkRainController::WelcomeCompetitor(ClickTrigger::interactivetooltip);
  Owner().Destroy();
}

void FireworkRainTooltip::OnEvent(CommonEvents::UpdateTickSecond) {
  using Competition = FireworkRainController;
  const bool stands = offer_ == Offer::Join ? Competition::IsActive() || Competition::IsStarted()
                                            : Competition::IsFeatureFinishedAndNotClaimedReward();
  if (!stands) Owner().Destroy();
}

}  // namespace quillon
