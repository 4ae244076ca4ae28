/*
 * Moves and reads an animation's clock in a state that copies of the handle share, among them the
 * one in the view.
 */
#include "engine/draw/animation/SkeletonTrack.h"

namespace quillon {

void SkeletonTrack::SetTime(float seconds) const {
  if (!state_) return;
  constexpr float longest = 1e6f;
  state_->Time = seconds > 0 ? std::min(seconds, longest) : 0;
  // Going back lets ends count again: a 2 s loop with 3 told passes, set to 2.5, keeps 1.
  state_->Passes = std::min(state_->Passes, PassesDone());
}

float SkeletonTrack::AnimationTime() const {
  if (!state_) return 0;
  double end = AnimationEnd();
  return float(state_->Loops ? std::fmod(state_->Time, end) : std::min(state_->Time, end));
}

const SkeletonTrack& SkeletonTrack::OnCompleted(std::function<void()> action, Ref<Mortal> owner) const {
  if (state_) state_->Completed.push_back({std::move(action), owner, owner != nullptr});
  return *this;
}

int SkeletonTrack::PassesDone() const { return state_->Loops ? int(state_->Time / AnimationEnd()) : int(IsComplete()); }

}  // namespace quillon
