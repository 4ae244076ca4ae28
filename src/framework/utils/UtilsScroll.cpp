/*
 * Works out which normalized position brings a point or an item to the middle of a scroll view,
 * then jumps or glides there. An item is first turned into a point of the content, so both ways
 * share one calculation. The routines compute their target once, before the glide, and don't
 * follow later changes of the content.
 */
#include "framework/utils/UtilsScroll.h"

#include <algorithm>

#include "engine/core/Time.h"

namespace quillon {

/// Where a view has to stand along one direction so that a point is in its middle.
static float Focused(float point, float content, float view, float present) {
  // With content 1000, view 200 and point 500 this is 400 / 800 = 0.5; points near an end are
  // clamped to it. Content that fits the view keeps its present position, which also avoids
  // dividing by zero.
  return view < content ? std::clamp((point - view / 2) / (content - view), 0.f, 1.f) : present;
}

Vec2 UtilsScroll::CalculateFocusedScrollPosition(const ScrollView& scrollView, Vec2 focusPoint) {
  const Transform& content = scrollView.Content->Place();
  Vec2 scale = content.LocalScale().Flat();
  // Point and size are scaled into the units of the content's parent, whose size serves as the
  // view.
  Vec2 point = focusPoint * scale, size = content.Size() * scale, view = scrollView.Content->Parent()->Place().Size();
  Vec2 position = scrollView.NormalizedPosition();
  if (scrollView.IsHorizontal) position.x = Focused(point.x, size.x, view.x, position.x);
  if (scrollView.IsVertical) position.y = Focused(point.y, size.y, view.y, position.y);
  return position;
}

Vec2 UtilsScroll::CalculateFocusedScrollPosition(const ScrollView& scrollView, const Object& item) {
  const Transform& content = scrollView.Content->Place();
  Vec2 center = content.World().Inverse() * item.Place().WorldCenter();
  // Local coordinates count from the pivot, focus points from the content's lower left corner,
  // hence the subtraction.
  return CalculateFocusedScrollPosition(scrollView, center - content.LocalRect().Low());
}

void UtilsScroll::FocusAtPoint(ScrollView& scrollView, Vec2 focusPoint) {
  scrollView.SetNormalizedPosition(CalculateFocusedScrollPosition(scrollView, focusPoint));
}

void UtilsScroll::FocusOnItem(ScrollView& scrollView, const Object& item) {
  scrollView.SetNormalizedPosition(CalculateFocusedScrollPosition(scrollView, item));
}

Task<> UtilsScroll::LerpToScrollPositionRoutine(Ref<ScrollView> scrollView, Vec2 target, float speed,
                                                Callback callback) {
  const Vec2 initial = scrollView->NormalizedPosition();
  scrollView->SetNormalizedPosition(initial);
  float done = 0;
  while (done < 1) {
    co_await NextFrame();
    // The view may have been destroyed during the frame; the callback is then not called.
    if (!scrollView) co_return;
    // Progress is speed times real seconds, so speed 2 takes half a second; it must be above 0 for
    // the loop to end.
    done = std::min(done + speed * Time::RealDelta(), 1.f);
    // Starts fast and slows down: half of the time covers 1 - 0.25 = 0.75 of the way.
    scrollView->SetNormalizedPosition(Lerp(initial, target, 1 - (1 - done) * (1 - done)));
  }
  if (callback) callback(true);
}

Task<> UtilsScroll::FocusAtPointRoutine(Ref<ScrollView> scrollView, Vec2 focusPoint, float speed) {
  // The glide isn't awaited, so this routine ends a frame later, whether or not the target is
  // reached.
  LerpToScrollPositionRoutine(scrollView, CalculateFocusedScrollPosition(*scrollView, focusPoint), speed);
  co_await NextFrame();
}

Task<> UtilsScroll::FocusOnItemRoutine(Ref<ScrollView> scrollView, Ref<Object> item, float speed, Callback callback,
                                       float delaySeconds) {
  if (delaySeconds > 0) co_await Seconds(delaySeconds);
  co_await NextFrame();
  // Both may have gone during the waits above. The target is computed only after them, from the
  // layout of that moment.
  if (!scrollView || !item) co_return;
  LerpToScrollPositionRoutine(scrollView, CalculateFocusedScrollPosition(*scrollView, *item), speed,
                              std::move(callback));
  co_await NextFrame();
}

}  // namespace quillon
