/*
 * Shares drags between a scroll view and the pager around it. OnDragBegan decides once per drag,
 * and draggingSide_ keeps the first event of one that the pager gets. OnDrag and OnDragEnded send
 * the events of that finger to the pager and all others to View.
 */
#include "framework/lists/InnerScroll.h"

#include "engine/ui/Pointer.h"
#include "engine/ui/arranging/RecyclingScrollView.h"
#include "framework/lists/FAScrollSnapBehaviour.h"

namespace quillon {

/// The pager and the scroll view that it moves are parts of one object.
template <class Call>
static void TellPager(const Ref<FAScrollSnapBehaviour>& pager, const Call& call) {
  if (pager) Pointer::Tell<TakesDrag>(&pager->Owner(), call);
}

template <class View>
bool InnerScroll<View>::IsHeld(float way) const {
  if (beyond_ == BeyondPages::Pulls || !mOuterScrollRect) return false;
  // A negative way is a move to the left, towards later pages. No movement is never held.
  return way < 0 ? mOuterScrollRect->IsLastPage() : way > 0 && mOuterScrollRect->IsFirstPage();
}

template <class View>
void InnerScroll<View>::OnDragBegan(const PointerEvent& event) {
  Vec2 way = event.Position - event.Start;
  bool isAcross = std::abs(way.x) > std::abs(way.y) && !View::IsHorizontal;
  if (!mOuterScrollRect || draggingSide_ || !isAcross) return View::OnDragBegan(event);
  if (IsHeld(way.x)) return;
  draggingSide_ = event;
  TellPager(mOuterScrollRect, [&](TakesDrag& pager) { pager.OnDragBegan(event); });
}

template <class View>
void InnerScroll<View>::OnDrag(const PointerEvent& event) {
  if (!IsOuter(event)) return View::OnDrag(event);
  PointerEvent step = event;
  // Beyond the last page the pager sees the finger stay where the drag began: after a start at
  // 200, 150 is passed on as 200, but 260 as it is.
  if (IsHeld(event.Position.x - draggingSide_->Position.x)) step.Position.x = draggingSide_->Position.x;
  TellPager(mOuterScrollRect, [&](TakesDrag& pager) { pager.OnDrag(step); });
}

template <class View>
void InnerScroll<View>::OnDragEnded(const PointerEvent& event) {
  if (!IsOuter(event)) return View::OnDragEnded(event);
  // Cleared before the pager is told, so being disabled during that call sends no second end.
  draggingSide_.reset();
  TellPager(mOuterScrollRect, [&](TakesDrag& pager) { pager.OnDragEnded(event); });
}

// The stored event is copied because OnDragEnded resets draggingSide_ while it still needs its
// argument.
template <class View>
void InnerScroll<View>::OnDisabled() {
  // It won't hear of the end any more, but the pager must.
  if (draggingSide_) OnDragEnded(PointerEvent(*draggingSide_));
  View::OnDisabled();
}

// The bodies are in this file, so another kind of view needs its own line here to link.
template class InnerScroll<ScrollView>;
template class InnerScroll<RecyclingScrollView>;

}  // namespace quillon
