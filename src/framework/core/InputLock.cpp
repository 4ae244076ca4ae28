/*
 * Decides whether a change of the input state gets past the locks.
 */
#include "framework/core/InputLock.h"

namespace quillon {

bool InputLock::Change(const CoreEvents::InputStateChange& change) {
  if (PreventsChanges) return false;
  if (isTutorial_ && !change.Tutorial) return false;
  // After a prioritized block a plain release fails, while a tutorial one passes and clears both
  // locks.
  if (isPrioritized_ && !change.Tutorial && !change.Prioritized) return false;
  isPrioritized_ = change.Block && change.Prioritized;
  isTutorial_ = change.Block && change.Tutorial;
  State = change.Block ? InputState::Blocked : InputState::Active;
  return true;
}

}  // namespace quillon
