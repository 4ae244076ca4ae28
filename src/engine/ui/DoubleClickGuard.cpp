/*
 * Decides whether a press counts, and Release then notes where and when a counted one ended. A
 * repeated press must meet the same button as the last, or no button both times.
 */
#include "engine/ui/DoubleClickGuard.h"

#include "engine/ui/Pointer.h"

namespace quillon {

static bool IsBareBoard(Object* hit) {
  return !Pointer::Nearest<TakesPress>(hit) && !Pointer::Nearest<TakesClick>(hit) && !Pointer::Nearest<TakesDrag>(hit);
}

bool DoubleClickGuard::Admits(Vec2 screenPoint, Click click, std::uint32_t time) {
  Object* hit = Pointer::ObjectAt(screenPoint);
  Object* button = Pointer::Nearest<TakesClick>(hit);
  // The flag tells a last press beside all buttons from one on a button that has died since; last_
  // is empty for both.
  const bool isSame = button ? button == last_.Get() : !wasOnButton_;
  last_ = button;
  wasOnButton_ = button != nullptr;
  isCounting_ = (click == Click::First || isSame) && !(IsBareBoard(hit) && IsEcho(screenPoint, time));
  return isCounting_;
}

void DoubleClickGuard::Release(Vec2 screenPoint, std::uint32_t time) {
  if (std::exchange(isCounting_, false)) lastEnd_ = {screenPoint, time};
}

bool DoubleClickGuard::IsEcho(Vec2 screenPoint, std::uint32_t time) const {
  constexpr float fewPixels = 8;  // in a small window too
  return lastEnd_ && time - lastEnd_->Time < Echo &&
         (screenPoint - lastEnd_->Place).Length() <= std::max(fewPixels, Pointer::DragThreshold());
}

}  // namespace quillon
