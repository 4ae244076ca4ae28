/*
 * Keeps a list of elements with their rest positions, switches them by the current screen and
 * moves them in or out as a group. A transition first interrupts what still moves, then starts one
 * motion for each element that takes part. Each motion reports its end to OnElementArrived, which
 * runs the waiting callbacks once no element is under way. Callbacks may start transitions or add
 * elements, so the loops go by index or search afresh.
 */
#include "popups/ScreenTypeObjectHandler.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "data/assets/AnimationData.h"
#include "engine/tween/Tweens.h"
#include "rewards/AnimationHelper.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

bool ScreenTypeObjectModel::Lists(GameScreenType screen) const {
  return std::ranges::find(ScreenTypeList, screen) != ScreenTypeList.end();
}

// IgnoreScreens isn't asked here: when `only` names a screen, an element shown on all of them
// moves only if its own list has that screen.
static bool TakesPart(const ScreenTypeObjectModel& model, GameScreenType only) {
  return model.Object && (only == GameScreenType::None || model.Lists(only));
}

void ScreenTypeObjectHandler::OnCreated() {
  MorvelSubscriber::OnCreated();
  for (const ScreenTypeObjectModel& model : ScreenTypeObjectList) Add(model);
}

void ScreenTypeObjectHandler::OnDestroyed() {
  // Emptied before the motions are killed, so that an element which arrives through the kill finds
  // nobody left to call back.
  waitingCallbacks_.clear();
  for (const Element& element : elements_) element.Motion.Kill();
  MorvelSubscriber::OnDestroyed();
}

// The Object must be in place and at rest by now, since its position becomes the one that slides
// return to. The handler keeps a copy, so later changes to the caller's model don't reach it.
void ScreenTypeObjectHandler::Add(ScreenTypeObjectModel model) {
  const Vec2 rest = model.Object->Place().AnchoredPosition();
  model.DefaultX = rest.x;
  model.DefaultY = rest.y;
  elements_.push_back({std::move(model), {}});
}

void ScreenTypeObjectHandler::AddObjectToScreenTypeObjectList(const std::shared_ptr<ScreenTypeObjectModel>& model) {
  if (!model) return;
  // Comes before the slide below, which moves the object away: noted afterwards, the rest position
  // would be wrong.
  Add(*model);
  if (!initialized_) return;
  const float side = model->AnimationType == ScreenObjectAnimationType::SlideLeft ? -1 : 1;
  AnimationHelper::SetUIElementTransitionOnX(model->Object, {.Hide = true, .Multiplier = side, .Ease = Ease::InQuad});
}

void ScreenTypeObjectHandler::SetScreenTypeObjects() {
  const GameScreenType screen = *CombinedSceneController::CurrentScreen;
  for (std::size_t i = 0; i < elements_.size(); ++i) {  // who wakes up may add another
    const ScreenTypeObjectModel& model = elements_[i].Model;
    if (Object* object = model.Object.Get()) object->SetActive(model.IgnoreScreens || model.Lists(screen));
  }
}

float ScreenTypeObjectHandler::SetUIElementTransition(ElementTransition transition) {
  const float duration = transition.Instant ? 0 : Animations().MetaUIElementTransitionDuration;

  Interrupt(transition.Only);
  bool isAnyMoved = false;
  for (std::size_t i = 0; i < elements_.size(); ++i) {
    if (!TakesPart(elements_[i].Model, transition.Only)) continue;
    elements_[i].Motion = Move(i, transition.Hide, duration);
    elements_[i].IsUnderWay = elements_[i].Motion.IsActive();
    isAnyMoved = true;
  }
  // Joins the list only after Interrupt, so that callbacks of the transition that was cut short
  // run without this one.
  if (isAnyMoved && transition.Callback) waitingCallbacks_.push_back(std::move(transition.Callback));
  return duration;
}

/// Ends what moves. Whoever waited for that is called back, and may set it all moving once more.
void ScreenTypeObjectHandler::Interrupt(GameScreenType only) {
  auto moves = [only](const Element& one) { return TakesPart(one.Model, only) && one.IsUnderWay; };
  // Each round searches from the start, because a kill may run callbacks that add elements, and a
  // grown vector leaves old iterators invalid.
  for (auto next = std::ranges::find_if(elements_, moves); next != elements_.end();
       next = std::ranges::find_if(elements_, moves)) {
    if (!next->Motion.HasEnded()) {
      next->Motion.Kill();  // a slide may go over to settling now, which is stopped in the next round
    } else {
      // Cleared before the object's tweens are killed, so that this element no longer counts if
      // that kill reports an arrival, and the search moves on even if it doesn't.
      next->IsUnderWay = false;
      Tweens::Kill(next->Model.Object);
    }
  }
}

Tween ScreenTypeObjectHandler::Move(std::size_t element, bool hide, float duration) {
  using enum ScreenObjectAnimationType;
  const ScreenTypeObjectModel& model = elements_[element].Model;
  // Holds the index and not a pointer, which would dangle when elements_ grows. The handler itself
  // may be gone when the motion ends, hence the check.
  auto arrived = [self = Ref(this), element] {
    if (self) self->OnElementArrived(element);
  };
  const float delay = hide ? model.HideDelay : model.Delay;
  const Ease ease = hide ? Ease::InBack : Ease::OutBack;
  auto slide = [&](float rest, bool isBackwards) {
    return ElementSlide{.Hide = hide,
                        .Duration = duration,
                        .Delay = delay,
                        .Default = rest,
                        .Multiplier = isBackwards ? -1.f : 1.f,
                        .Callback = arrived,
                        .Ease = ease};
  };
  switch (model.AnimationType) {
    case Scale:
      return Tweens::Scale(model.Object, hide ? 0.f : 1.f, duration).Delay(delay).Ease(ease).OnEnded(arrived);
    case SlideLeft:
    case SlideRight:
      return AnimationHelper::SetUIElementTransitionOnX(model.Object,
                                                        slide(model.DefaultX, model.AnimationType == SlideLeft));
    case SlideUp:
    case SlideDown:
      return AnimationHelper::SetUIElementTransitionOnY(model.Object,
                                                        slide(model.DefaultY, model.AnimationType == SlideDown));
  }
  return {};
}

void ScreenTypeObjectHandler::OnElementArrived(std::size_t element) {
  elements_[element].IsUnderWay = false;
  if (std::ranges::any_of(elements_, &Element::IsUnderWay)) return;
  // The list is taken out before anyone is called: a callback that starts a new transition adds to
  // the emptied member, not to the list being walked.
  for (const auto& callback : std::exchange(waitingCallbacks_, {})) callback();
}

}  // namespace quillon
