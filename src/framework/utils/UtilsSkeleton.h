#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"

namespace quillon {

/// Dresses skeletons, and waits for moments of their animations. The game needs only `ChangeSkins`,
/// `CallFunctionOnTargetFrame` and `Complete`.
class UtilsSkeleton {
 public:
  /// Makes it another skeleton.
  static void InitSkeletonComponent(SkeletonView& graphic, Asset<SkeletonData> data, std::string initialSkin,
                                    bool freeze = false);
  /// The same in two skins at once, the second over the first.
  static void InitMultipleMaterialSkeletonComponent(SkeletonView& graphic, Asset<SkeletonData> data,
                                                    const std::string& skin1, const std::string& skin2);
  /// Puts skins on over each other. Without any it only has what every skin has.
  static void ChangeSkins(SkeletonView& skeleton, const std::vector<std::string>& skinNames);

  /// Calls as soon as the animation has come that far, or at once if none plays.
  static void CallFunctionOnTargetFrame(Ref<SkeletonView> graphic, std::function<void()> function, int targetFrame);
  static int GetCurrentFrame(SkeletonView& graphic) { return graphic.CurrentFrame(); }
  /// The animation jumps to its end.
  static void Complete(SkeletonView& graphic);

  /// Whenever one of its animations ends.
  static void AddStopAction(SkeletonView& skeleton, std::function<void()> action);
  static void MakeStopActionDestroy(SkeletonView& skeleton);

 private:
  static Task<> CallOnFrame(Ref<SkeletonView> graphic, std::function<void()> function, int targetFrame);
};

}  // namespace quillon
