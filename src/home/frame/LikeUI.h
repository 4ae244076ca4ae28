#pragma once

#include <vector>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// What is added to the counter, step by step, to show so many new likes: ten steps at most, about equally long.
std::vector<std::int32_t> LikeSteps(std::int32_t likes);

/// The counter of likes in the top bar. New likes count up while its heart beats, at times after a heart has jumped in
/// from where they were earned.
class LikeUI : public MorvelSubscriber,
               public IEventReceiver<CommonEvents::LikesUpdated>,
               public IEventReceiver<CommonEvents::SetDelayedLikes>,
               public IEventReceiver<CommonEvents::AnimateLikeCount>,
               public IEventReceiver<MetaEvents::RevealClosed> {
 public:
  static inline ClassState<bool> IsAnimating;

  Ref<Text> LikeText;
  Ref<Image> Background;
  Ref<SkeletonView> Skeleton;

  using Members = Fields<Field<&LikeUI::LikeText>, Field<&LikeUI::Background>, Field<&LikeUI::Skeleton>>;

  void OnCreated() override;

 private:
  enum class Occasion { Feature, Reveal };

  void OnEvent(CommonEvents::LikesUpdated e) override;
  void OnEvent(CommonEvents::SetDelayedLikes e) override;
  void OnEvent(CommonEvents::AnimateLikeCount e) override;
  void OnEvent(MetaEvents::RevealClosed) override;

  /// False if there is nothing to count.
  bool Prepare(const CommonEvents::AnimateLikeCount& request);
  bool HasLikesToCount() const { return target_ && *target_ > currentValue_; }
  void StartPlain();
  void StartWithIcon(Ref<Object> icon, Occasion occasion);
  Task<> CountPlain();
  Task<> CountAfter(Task<> jump);
  Vec3 HeartAtRest() const;
  Task<> JumpIn(Ref<Object> icon, Occasion occasion);
  Task<> Burst(float delay);
  Task<> RunMetaTaskCallback(float delay);
  static void PutAway(Ref<Object> icon, Occasion occasion);
  void Finish();
  void Show(std::int32_t value);

  std::int32_t currentValue_ = 0;
  std::optional<std::int32_t> target_;  ///< of the count that is prepared or runs
  std::vector<EventCallback<>> callbacks_;
  EventCallback<> callbackMetaTask_;
  TokenSource count_;
  bool endsWithHeart_ = false;  ///< `IsAnimating` does
};

}  // namespace quillon
