#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/draw/animation/SkeletonData.h"

namespace quillon {

/// A handle to what a skeleton plays. It may be kept for as long as one likes; one of no animation answers zeros, and
/// never completes.
///
///     chest->Play("OPEN").OnCompleted([this] { ShowRewards(); }, this);
class SkeletonTrack {
 public:
  SkeletonTrack() = default;
  explicit operator bool() const { return state_ != nullptr; }

  /// For tests.
  std::string_view Animation() const { return state_ ? std::string_view(state_->Name) : std::string_view(); }

  // Times are seconds of the animation, whatever speed it is played at.
  /// Since it began, all passes together. A written one shows with the next update.
  float Time() const { return state_ ? float(state_->Time) : 0; }
  void SetTime(float seconds) const;
  /// Within the animation.
  float AnimationTime() const;
  float AnimationEnd() const { return state_ ? state_->Motion->Duration : 0; }

  /// It reached its end; one that loops, for the first time.
  bool IsComplete() const { return state_ && state_->Time >= state_->Motion->Duration; }
  /// Called at the end, and again at each further pass of a loop, behind the update of all skeletons. Actions of a dead
  /// owner are dropped.
  const SkeletonTrack& OnCompleted(std::function<void()> action, Ref<Mortal> owner = {}) const;

 private:
  friend class SkeletonView;
  struct Action {
    std::function<void()> Call;
    Ref<Mortal> Owner;
    bool HasOwner;
  };
  struct State {
    std::string Name;
    std::shared_ptr<SkeletonData> Data;  ///< which keeps the motion alive
    const SkeletonAnimation* Motion;
    bool Loops = false;
    bool IsCleared = false;
    double Time = 0;  ///< exact for days
    int Passes = 0;   ///< that were told
    std::vector<Action> Completed;
  };

  int PassesDone() const;

  std::shared_ptr<State> state_;
};

}  // namespace quillon
