/*
 * Keeps a sorted queue of actions and runs at most one per request. Running and removing are
 * separate: IsNextActionInvoked counts a run, while ActionInvoked removes the action and remembers
 * its name.
 */
#include "popups/AutoActionManager.h"

#include <algorithm>

#include "app/Feedback.h"
#include "data/Game.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsList.h"

namespace quillon {

void AutoActionManager::InsertActionToQueue(const std::shared_ptr<MorvelAction>& action, bool checkPrevious) {
  // The same object is never queued twice; a different one with the same name can be.
  if (std::ranges::count(actions_, action)) return;
  if (checkPrevious && invokedActions_.contains(action->ActionName)) return;
  UtilsList::InsertSorted(actions_, action);
}

bool AutoActionManager::IsNextActionInvoked() {
  if (!PopupManager::Instance() || PopupManager::IsAnyPopupActive()) return false;
  const auto next = std::ranges::find_if(actions_, [this](const std::shared_ptr<MorvelAction>& action) {
    // Once the limit is reached, the search passes over ordinary actions to the first that ignores
    // it.
    return consecutiveAutoActionCounter_ < CONSECUTIVE_LIMIT || action->IgnoreAutoActionCapacity;
  });
  if (next == actions_.end()) return false;

  const std::shared_ptr<MorvelAction> candidate = *next;  // it may leave the queue while it runs
  if (candidate->Action) candidate->Action();
  PlayHaptic(Haptic::AutomaticPopup);
  ++consecutiveAutoActionCounter_;
  return true;
}

void AutoActionManager::ActionInvoked(const std::string& actionName) {
  const auto action = std::ranges::find(actions_, actionName, &MorvelAction::ActionName);
  if (action == actions_.end()) return;
  invokedActions_.insert(actionName);
  actions_.erase(action);
}

void AutoActionManager::ResetConsecutiveActionCounter() {
  // The remembered names stay, so `checkPrevious` still works on the next visit.
  actions_.clear();
  consecutiveAutoActionCounter_ = 0;
}

}  // namespace quillon
