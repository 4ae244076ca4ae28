/*
 * Passes on a feature button's triggers, being seen or tapped, to the TutorialController, and
 * shows the tooltip that comes of it. Connect has to finish first: it waits for the configuration,
 * picks the side of the tooltip and registers with the button. A trigger then goes through
 * TriggerAction and StartAfterItsTurn to the controller, whose InitializeTutorial event comes back
 * here to have the tooltip placed and the button highlighted.
 */
#include "popups/tutorial/FeatureTutorialHandler.h"

#include "app/CombinedSceneController.h"
#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/records/TutorialEntity.h"
#include "framework/popups/PopupManager.h"
#include "home/HomeAtRest.h"
#include "popups/AutoActionManager.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/tutorial/TutorialHelper.h"

namespace quillon {

Task<> FeatureTutorialHandler::Connect() {
  // The configuration is looked up just once. Read too early, it could leave tutorialConfig_
  // empty, and TriggerAction does nothing without it.
  co_await Until([] { return *VeskClient::GetFeaturesResponded; }).Under(LifeToken());
  if (const auto config = Remote<VeskFeatureTutorialConfig>()) {
    const auto model = std::ranges::find(config->FeatureTutorialModels, HandlerId, &FeatureTutorialModel::ID);
    if (model != config->FeatureTutorialModels.end()) tutorialConfig_ = *model;
  }

  button_ = Owner().Get<FeatureButton>();
  constexpr float beside = 2.35f;
  const Direction edge = button_->GetDirection();
  // The tooltip goes on the side away from the edge. A button at the left edge gets direction
  // Right and an offset of 2.35, one at the right edge Left and -2.35; at the top or bottom the
  // offset stays as it was.
  if (edge == Direction::Left || edge == Direction::Right) {
    direction_ = edge == Direction::Left ? Direction::Right : Direction::Left;
    SetTooltipOffset(edge == Direction::Left ? beside : -beside, 0);
  } else {
    direction_ = edge == Direction::Up ? Direction::Down : Direction::Up;
  }
  // The button keeps both callbacks, so they hold a Ref and check it, in case this handler is gone
  // when they are called.
  button_->AddTutorialTriggerEvent(
      [self = Ref(this)](TutorialTriggerAction trigger) {
        if (self) self->TriggerAction(trigger);
      },
      [self = Ref(this)] { return self && self->CheckIfValidTooltip(); });
}

bool FeatureTutorialHandler::IsScreenAllowed() const {
  // An empty list allows no screen at all.
  return std::ranges::count(AllowedScreens, *CombinedSceneController::CurrentScreen);
}

bool FeatureTutorialHandler::IsScreenFree() const {
  return TutorialController::Instance() && !PopupManager::IsAnyPopupActive() && IsScreenAllowed();
}

// Open popups don't count here, unlike in IsScreenFree: this only tells the button whether to ask
// for a turn, and TriggerAction looks for popups later.
bool FeatureTutorialHandler::CheckIfValidTooltip() const {
  return TutorialController::Instance() && IsScreenAllowed() && !(button_ && button_->IsTooltipBlocked()) &&
         !TutorialController::IsFeatureTutorialSeen(std::int32_t(HandlerId), TutorialTriggerAction::Seen);
}

void FeatureTutorialHandler::TriggerAction(TutorialTriggerAction trigger) {
  if (!tutorialConfig_ || !IsScreenFree()) return;
  if (trigger == TutorialTriggerAction::Clicked) {
    // A tooltip of this feature that is still up ends first, since StartFeatureTriggerStep starts
    // nothing while a step is active.
    TutorialController::Instance()->EndFeatureTutorialIfActive(std::int32_t(HandlerId));
    // Whoever has found the feature by himself needs no introduction on a later visit.
    PlayedGame().TutorialEntity->AddFeatureTutorial(std::int32_t(HandlerId), TutorialStep::FeatureSeen);
  }
  if (std::ranges::count(tutorialConfig_->TriggerActions, trigger) && !button_->IsTooltipBlocked())
    StartAfterItsTurn(trigger);
}

Task<> FeatureTutorialHandler::StartAfterItsTurn(TutorialTriggerAction trigger) {
  // At rest home has no turns to give, also to an icon that was hidden since its last one.
  if (!button_->HasHadItsTurn() && !IsHomeAtRest()) {
    co_await Until([button = button_] { return !button || button->HasHadItsTurn(); }).Under(LifeToken());
    co_await NextFrame().Under(LifeToken());
    // The wait can be long, so what TriggerAction checked is checked again: a popup may have
    // opened, or the button been disabled.
    if (!IsScreenFree() || button_->IsDisabled()) co_return;
  }
  TutorialController::Instance()->StartFeatureTriggerStep(std::int32_t(HandlerId), trigger, direction_);
}

/// An event can end while its tooltip stands, and take its icon away.
static Task<> DropTooltipWithItsButton(Ref<FeatureButton> button, std::shared_ptr<TutorialStep> step) {
  const Ref<TutorialController> tutorial = TutorialController::Instance();
  // Compares the step itself and not its index, so that a later tooltip, even of the same kind,
  // isn't dropped by this wait.
  const auto isShown = [&] { return tutorial && tutorial->ActiveStep == step; };
  co_await Until([&] { return !isShown() || button->IsDisabled(); });
  if (isShown()) tutorial->DropTooltip();
}

void FeatureTutorialHandler::OnEvent(CommonEvents::InitializeTutorial e) {
  // Other steps have the id 0 too, which is that of a feature.
  if (e.HandlerId != std::int32_t(HandlerId) || !TutorialController::IsIndexTutorialTriggerAction(e.StepData->Index))
    return;
  TutorialController& tutorial = *TutorialController::Instance();
  // StartStep has blocked input for this tooltip. If it can't be shown now, DropTooltip gives
  // input back.
  if (!IsScreenFree() || !Owner().IsActive()) return tutorial.DropTooltip();
  if (e.StepData->Index == TutorialStep::FeatureClicked) {
    WaitingClickTutorial = true;
    return;
  }
  const Vec2 point = Place().Position().Flat() + offset_;
  tutorial.SetTooltipText(true, direction_, point.x, point.y);
  TutorialHelper::Highlight(Owner());
  tutorial.StartWaitingStep();
  SetActionAsInvoked();
  DropTooltipWithItsButton(button_, tutorial.ActiveStep).Under(LifeToken());
}

void FeatureTutorialHandler::OnEvent(CommonEvents::TutorialCompleted e) {
  if (e.HandlerId == std::int32_t(HandlerId)) TutorialHelper::EndHighlight(Owner());
}

void FeatureTutorialHandler::SetActionAsInvoked() const {
  PlayedGame().AutoActionManager->ActionInvoked(button_->GetName());
}

}  // namespace quillon
