#pragma once
#include <algorithm>
#include <vector>

#include "engine/core/Boundary.h"
#include "engine/scene/Object.h"
#include "engine/ui/PointerEvent.h"

namespace quillon {

/// Leads fingers, mouse and wheel to what lies under them.
class Pointer {
 public:
  /// Phase 4 of a frame: tells components what was done to them since the last one.
  static void Dispatch();

  /// The foremost thing on a canvas that a finger would hit there; none over the bare world.
  static Object* ObjectAt(Vec2 screenPoint);
  static bool IsOverInterface(Vec2 screenPoint) { return ObjectAt(screenPoint) != nullptr; }

  /// How many pixels a finger may move before it drags.
  static float DragThreshold();

  // For those who pass an event on, as a list does with a drag that is meant for its pager:
  //   Pointer::Tell<TakesDrag>(pager, [&](TakesDrag& taker) { taker.OnDrag(event); });

  /// The nearest object, from one upwards, with an active component that takes `T`.
  template <class T>
  static Object* Nearest(Object* from);
  /// Calls all active components of an object that take `T`, in their order. Hidden and dying objects hear nothing.
  template <class T, class Call>
  static void Tell(Object* object, const Call& call);
};

template <class T>
Object* Pointer::Nearest(Object* from) {
  for (Object* object = from; object; object = object->Parent()) {
    for (Component* component : object->Components()) {
      if (component->IsActive() && dynamic_cast<T*>(component)) return object;
    }
  }
  return nullptr;
}

template <class T, class Call>
void Pointer::Tell(Object* object, const Call& call) {
  if (!object) return;
  for (Component* component : std::vector(object->Components().begin(), object->Components().end())) {
    std::span<Component* const> present = object->Components();
    bool isPresent = std::find(present.begin(), present.end(), component) != present.end();
    if (!isPresent || object->IsDying() || !component->IsActive()) continue;
    if (T* taker = dynamic_cast<T*>(component)) {
      Boundary([&] { return component->Describe(); }, [&] { call(*taker); });
    }
  }
}

}  // namespace quillon
