/*
 * Takes one row of the task list through paying for its task and through being ticked off. A click
 * checks that the stars suffice, sends one star per unit of cost to the button, and raises the
 * event that starts the task once all have landed. A row set up as completed hides its button
 * instead, shows the tick, fades, and reports its place in the list. Both tasks hold an input
 * block and check that the row still exists before they raise their event.
 */
#include "home/tasks/MetaTaskPopupItem.h"

#include "app/CombinedSceneController.h"
#include "data/assets/Motions.h"
#include "engine/scene/Instantiate.h"
#include "events/MetaEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/tweens/AnimationItems.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/MetaData.h"
#include "home/frame/MetaTopView.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/AnimationHelper.h"
#include "rewards/flights/Landing.h"

namespace quillon {

/// None without a home.
static Ref<Object> StarCounter() {
  const CombinedSceneController* scenes = CombinedSceneController::Instance();
  auto* topBar = scenes ? scenes->MetaScene->Owner().GetInChildren<MetaTopView>() : nullptr;
  return topBar ? topBar->StarUI->FindChild("Star") : nullptr;
}

void MetaTaskPopupItem::Initialize(std::shared_ptr<MetaTaskItem> taskItem, Ref<AnimatedTaskStar> star,
                                   std::int32_t index, bool completed) {
  taskItem_ = std::move(taskItem);
  SetIndex(star, index);
  Image->Sprite = PresentationOf(*taskItem_).TaskImage;
  Image->SetEnabled(bool(Image->Sprite));
  TaskName->SetKey(TaskNameKey(*taskItem_));
  Amount->SetContent(std::to_string(taskItem_->Cost));
  if (completed) CompletedTaskAnimation();
}

void MetaTaskPopupItem::SetIndex(Ref<AnimatedTaskStar> star, std::int32_t index) {
  animatedStar_ = star;
  index_ = index;
}

// Paying.

void MetaTaskPopupItem::ClickAction() {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  if (!CanPayFor(*taskItem_)) return popups->ShowStarPopup(/*insufficient=*/true);
  if (Ref<Object> counter = StarCounter()) AnimateStars(counter);
}

Task<> MetaTaskPopupItem::AnimateStars(Ref<Object> counter) {
  InputBlock block(InputBlock::Prioritized);
  // Counts the stars still under way. The callback shares it and holds the button rather than the
  // row, so a star needs nothing from the row when it lands. At a cost of 3 the first two landings
  // pulse the button, and the third only brings the count to 0.
  auto flying = std::make_shared<std::int32_t>(taskItem_->Cost);
  auto landed = [button = Button, flying] {
    if (--*flying > 0) AnimationHelper::AnimateTarget(button);
  };
  for (std::int32_t count = 0; count < taskItem_->Cost; count++) {
    AnimatedTaskStar& star = Instantiate(*animatedStar_, animatedStar_->Owner().Parent());
    star.Owner().SetActive(true);
    star.Initialize({.Counter = counter, .Button = Button, .Landed = landed});
    // The gaps share 0.75 seconds: at a cost of 3, each star but the last is followed by 0.25
    // seconds.
    if (count + 1 < taskItem_->Cost) co_await Seconds(0.75 / taskItem_->Cost).Under(LifeToken());
  }
  co_await Until([flying] { return *flying == 0; }).Under(LifeToken());
  Tweens::Kill(Button);
  co_await MotionOf(AnimationItemLabel::MetaTaskButtonScaleDown).StartSingle(Button);
  if (IsObjectDestroyed()) co_return;
  StartTask();
  block.HandOver();
}

void MetaTaskPopupItem::StartTask() const {
  if (IsRevealTask(*taskItem_)) {
    EventBus<MetaEvents::RevealTaskClicked>::Raise({});
  } else {
    EventBus<MetaEvents::MetaTaskClicked>::Raise({.TaskItem = taskItem_});
  }
}

// Being done.

Task<> MetaTaskPopupItem::CompletedTaskAnimation() {
  InputBlock block;
  Button->SetActive(false);
  co_await Seconds(0.15).Under(LifeToken());
  Tick->Owner().SetActive(true);
  TickArrivalParticle->SetActive(true);
  const Sequence arrival = MotionOf(AnimationLoopLabel::MetaTaskTickArrivalLoop).StartAnim(Tick->Owner());
  // The sound comes halfway through the tick's arrival, but the fade waits for its end.
  co_await Until([arrival] { return arrival.HasEnded() || arrival.ElapsedShare() >= 0.5f; }).Under(LifeToken());
  PlaySound(Sounds::MetaTaskTick);
  co_await Until([arrival] { return arrival.HasEnded(); }).Under(LifeToken());

  auto& fade = dynamic_cast<DoFade&>(MotionOf(AnimationItemLabel::TaskDisappear));
  fade.StartSingle(Background);
  fade.StartSingle(Image);
  fade.StartSingle(TaskName);
  co_await fade.StartSingle(Tick);
  if (IsObjectDestroyed()) co_return;
  block.HandOver();
  // The index is read only now, so a SetIndex call during the animation still counts.
  EventBus<MetaEvents::MetaCompletedTaskDisappeared>::Raise({.Index = index_});
}

}  // namespace quillon
