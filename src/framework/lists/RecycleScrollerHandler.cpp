/*
 * Turns requests to move a list into calls on the scroll view of its controller, which List()
 * fetches anew each time. The handler keeps no scroll state: ScrollMemory::Save takes a snapshot,
 * and ContinueToScroll refills the list from it.
 */
#include "framework/lists/RecycleScrollerHandler.h"

#include "engine/tween/Tweens.h"
#include "framework/lists/BaseRecyclingController.h"

namespace quillon {

void ScrollMemory::Save(const BaseRecyclingController& controller) {
  Index = controller.GetFirstScrollIndex();
  Offset = controller.LoopListBase->Content->Place().AnchoredPosition();
  Normalized = controller.GetNormalizedPosition();
}

RecyclingScrollView& RecycleScrollerHandler::List() const { return *controller_.LoopListBase; }

void RecycleScrollerHandler::ScrollCellFromTop(int index, float time, RowAt at) { List().ScrollToRow(index, time, at); }

void RecycleScrollerHandler::ScrollCellFromBottom(int index, float /*time*/) { List().RefillFromEnd(index); }

void RecycleScrollerHandler::LerpScrollToBottom(float time, RowAt at) {
  ScrollCellFromTop(List().TotalCount - 1, time, at);
}

void RecycleScrollerHandler::LerpScrollCellFromTop(int index, float speed, std::function<void()> callback, RowAt at) {
  // Speed is turned into seconds, so 2 takes half a second and 0.5 takes two; it must not be 0.
  // The target is worked out once, at the start.
  Tween tween = Tweens::Value(&List(), List().NormalizedPositionOf(index, at), 1 / speed);
  tween.Ease(Ease::OutQuad).RealTime();
  if (callback) tween.OnCompleted(std::move(callback), controller_);
}

void RecycleScrollerHandler::SetScrollVelocity(float velocity) {
  List().Velocity = List().IsVertical ? Vec2{0, velocity} : Vec2{velocity, 0};
}

void RecycleScrollerHandler::SetNormalizedPosition(float value) { List().SetValue(value); }

void RecycleScrollerHandler::ContinueToScroll(const ScrollMemory& memory) {
  // Sideways the sign is turned, so an x of -120 is passed as 120, like a y of 120 in a vertical
  // list. Normalized plays no part here.
  List().Refill(memory.Index, List().IsVertical ? memory.Offset.y : -memory.Offset.x);
}

}  // namespace quillon
