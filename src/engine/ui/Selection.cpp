/*
 * Holds one shared reference to the selected object, and changes it before anybody is told.
 */
#include "engine/ui/Selection.h"

#include "engine/core/ClassState.h"
#include "engine/ui/Pointer.h"

namespace quillon {

static ClassState<Ref<Object>> current;

Object* Selection::Current() {
  Object* object = current->Get();
  return object && object->IsActive() && !object->IsDying() ? object : nullptr;
}

void Selection::Set(Object* object, SelectedBy by) {
  // A hidden or dying old object counts as none here, and isn't told that it lost the selection.
  Object* old = Current();
  *current = object;
  if (object == old) return;
  Pointer::Tell<TakesSelection>(old, [by](TakesSelection& taker) { taker.OnDeselected(by); });
  // While the old one was told, its handlers may have selected another object or hidden this one.
  if (Current() == object) {
    Pointer::Tell<TakesSelection>(object, [](TakesSelection& taker) { taker.OnSelected(); });
  }
}

}  // namespace quillon
