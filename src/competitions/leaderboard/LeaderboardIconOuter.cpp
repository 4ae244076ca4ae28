/*
 * Runs the icon from tap to popup and queues its tooltip. A tap locks the button, and two frames
 * later the keeper is asked to open the leaderboards, unless something else has taken the screen
 * by then. When the home page is enabled, the icon waits until its tutorial has given it a tooltip
 * and then queues it if it is due.
 */
#include "competitions/leaderboard/LeaderboardIconOuter.h"

#include "app/CombinedSceneController.h"
#include "competitions/leaderboard/LeaderboardKeeper.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "framework/popups/PopupManager.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

void LeaderboardIconOuter::OnCreated() {
  MorvelSubscriber::OnCreated();
  const auto holder = MainAssetHolder::GetMetaAssetHolder();
  Background->Sprite = holder->LeaderboardButton;
  Ribbon->Sprite = holder->LeaderboardIconRibbon;
}

void LeaderboardIconOuter::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  // Undoes the lock from IconClicked, which stays on after the popup has been asked for.
  SetClickable(true);
}

void LeaderboardIconOuter::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  tooltipWait_.Cancel();
}

void LeaderboardIconOuter::Show(bool isEligible) {
  InnerParent->SetActive(isEligible);
  if (isEligible) ReportIconShown(GetName());
}

void LeaderboardIconOuter::SetClickable(bool isClickable) const {
  Ref(InnerParent->Get<MorvelButton>())->SetClickableStatus(isClickable);
}

void LeaderboardIconOuter::IconClicked() {
  tutorial_.Fire(TutorialTriggerAction::Clicked);
  SetClickable(false);
  OpenPopup();
}

Task<> LeaderboardIconOuter::OpenPopup() {
  co_await Frames(2).Under(LifeToken());
  // Checked after the wait, since a second finger may have started a level or opened another popup
  // in those frames. Then the icon must be unlocked here, as no popup follows.
  const bool hasOtherFingerLed = CombinedSceneController::IsLevelOnScreen() || PopupManager::IsAnyPopupActive();
  if (hasOtherFingerLed) co_return SetClickable(true);
  FeatureTutorialHandler* tutorial = Owner().Get<FeatureTutorialHandler>();
  // The flag is cleared as it is read, so only this one opening teaches.
  Keeper->OpenPopup(tutorial && std::exchange(tutorial->WaitingClickTutorial, false));
}

// Its tooltip.

void LeaderboardIconOuter::AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                                                   std::function<bool()> tooltipCheck) {
  constexpr std::int32_t priority = 2;
  tutorial_.AddListener(std::move(action));
  // The callback may outlive the icon, so it checks the reference before firing.
  tutorial_.SetTooltip(GetName(), priority, std::move(tooltipCheck), [self = Ref(this)] {
    if (self) self->tutorial_.Fire(TutorialTriggerAction::Seen);
  });
}

void LeaderboardIconOuter::OnEvent(MetaEvents::MetaPageEnabled) {
  // Renewing the token drops an earlier wait, so enabling the page repeatedly doesn't queue the
  // tooltip several times.
  if (InnerParent->IsActive()) QueueTooltip().Under(tooltipWait_.Renew());
}

Task<> LeaderboardIconOuter::QueueTooltip() {
  co_await Until([this] { return tutorial_.HasTooltip(); });
  if (tutorial_.IsTooltipDue()) tutorial_.QueueTooltip();
}

}  // namespace quillon
