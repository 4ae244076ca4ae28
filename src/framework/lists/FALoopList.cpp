/*
 * Sets the direction of the inner lists and announces them on the event bus when they are created,
 * so that a pager above them can enter itself as their mOuterScrollRect.
 */
#include "framework/lists/FALoopList.h"

#include "events/MetaEvents.h"
#include "framework/core/MorvelBase.h"

namespace quillon {

static void GoDown(ScrollView& list) {
  list.IsVertical = true;
  list.IsHorizontal = false;
}

void FALoopList::OnCreated() {
  InnerScroll::OnCreated();
  EventBus<MetaEvents::SetInnerLoopScroll>::Raise({.LoopList = this});
}

void FALoopList::OnDragBegan(const PointerEvent& event) {
  // During gameplay the start of a drag is dropped before InnerScroll sees it.
  if (!MorvelBase::IsGameplay()) InnerScroll::OnDragBegan(event);
}

void FALoopVerticalList::OnCreated() {
  GoDown(*this);
  FALoopList::OnCreated();
}

void FALoopHorizantalList::OnCreated() {
  IsVertical = false;
  IsHorizontal = true;
  FALoopList::OnCreated();
}

void FALoopVerticalListMulti::OnCreated() {
  GoDown(*this);
  // Skips the announcement, since this isn't a FALoopList.
  InnerScroll::OnCreated();
}

void FAScrollRect::OnCreated() {
  InnerScroll::OnCreated();
  EventBus<MetaEvents::SetInnerScroll>::Raise({.ScrollRect = this});
}

}  // namespace quillon
