/*
 * Swaps a skeleton view's data and skins, jumps its animation to the end, and ties actions to a
 * frame or to its completion. Both ways of setting up a view go through `InitSkeletonComponent`,
 * and several skins are merged into one by `ChangeSkins`. No state is kept here; it all lives in
 * the view.
 */
#include "framework/utils/UtilsSkeleton.h"

#include "engine/scene/Object.h"
#include "engine/tween/Tweens.h"

namespace quillon {

void UtilsSkeleton::InitSkeletonComponent(SkeletonView& graphic, Asset<SkeletonData> data, std::string initialSkin,
                                          bool freeze) {
  graphic.Become(std::move(data), std::move(initialSkin));
  graphic.Frozen = freeze;
}

void UtilsSkeleton::InitMultipleMaterialSkeletonComponent(SkeletonView& graphic, Asset<SkeletonData> data,
                                                          const std::string& skin1, const std::string& skin2) {
  // The data has to be in before `ChangeSkins` looks up names in it. `freeze` keeps its default,
  // so the view isn't frozen afterwards.
  InitSkeletonComponent(graphic, std::move(data), {});
  ChangeSkins(graphic, {skin1, skin2});
}

void UtilsSkeleton::ChangeSkins(SkeletonView& skeleton, const std::vector<std::string>& skinNames) {
  SkeletonSkin base;
  for (const std::string& name : skinNames) {
    const SkeletonSkin* skin = skeleton.Data ? skeleton.Data->FindSkin(name) : nullptr;
    // A name that the data doesn't know is skipped, and the others still count.
    if (skin) base.Add(*skin);
  }
  skeleton.SetSkin(std::move(base));
  // The slots are reset under the new skin, and the animation is applied last so that its pose
  // lands on the reset slots.
  skeleton.ResetSlots();
  skeleton.ApplyAnimation();
}

void UtilsSkeleton::CallFunctionOnTargetFrame(Ref<SkeletonView> graphic, std::function<void()> function,
                                              int targetFrame) {
  CallOnFrame(graphic, std::move(function), targetFrame);
}

Task<> UtilsSkeleton::CallOnFrame(Ref<SkeletonView> graphic, std::function<void()> function, int targetFrame) {
  while (graphic && graphic->Track() && graphic->CurrentFrame() < targetFrame) co_await NextFrame();
  // Reached as well when the view or its track is gone, so the function must not count on either.
  function();
}

void UtilsSkeleton::Complete(SkeletonView& graphic) {
  const SkeletonTrack& track = graphic.Track();
  track.SetTime(track.AnimationEnd());
}

void UtilsSkeleton::AddStopAction(SkeletonView& skeleton, std::function<void()> action) {
  skeleton.OnCompleted(std::move(action));
}

void UtilsSkeleton::MakeStopActionDestroy(SkeletonView& skeleton) {
  skeleton.OnCompleted([skeleton = Ref(skeleton)] {
    Tweens::Kill(skeleton);
    skeleton->Owner().Destroy();
  });
}

}  // namespace quillon
