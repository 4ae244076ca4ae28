/*
 * Passes a button's taps to the listeners and keeps one tooltip action, which SetTooltip must
 * create before QueueTooltip can queue it.
 */
#include "home/icons/TutorialTrigger.h"

#include "data/Game.h"
#include "framework/scenes/MorvelAction.h"
#include "popups/AutoActionManager.h"

namespace quillon {

void TutorialTrigger::Fire(TutorialTriggerAction action) const {
  // Runs over a copy, since a listener that adds another would otherwise invalidate the loop's
  // iterators.
  for (const Listener& listener : std::vector(listeners_)) listener(action);
}

void TutorialTrigger::SetTooltip(std::string name, std::int32_t priority, std::function<bool()> isDue,
                                 std::function<void()> show) {
  isDue_ = std::move(isDue);
  tooltip_ = std::make_shared<MorvelAction>(std::move(show), std::move(name), /*ignoreAutoActionCapacity=*/false,
                                            priority, MorvelAction::ActionType::Tooltip);
}

void TutorialTrigger::QueueTooltip() const {
  PlayedGame().AutoActionManager->InsertActionToQueue(tooltip_, /*checkPrevious=*/true);
}

}  // namespace quillon
