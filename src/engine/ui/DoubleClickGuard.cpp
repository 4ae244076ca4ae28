#include "engine/ui/DoubleClickGuard.h"

#include "engine/ui/Pointer.h"

namespace quillon {

bool DoubleClickGuard::Admits(Vec2 screenPoint, Click click) {
  Object* button = Pointer::Nearest<TakesClick>(Pointer::ObjectAt(screenPoint));
  const bool isSame = button ? button == last_.Get() : !wasOnButton_;
  last_ = button;
  wasOnButton_ = button != nullptr;
  return click == Click::First || isSame;
}

}  // namespace quillon
