#pragma once
#include <any>
#include <concepts>
#include <utility>

#include "framework/core/EventBus.h"

namespace quillon {

/// An event of any type, for whoever keeps events or hands them on without knowing what they say.
///
///     std::vector<IEvent> waiting{CoreEvents::LockScroll{.Lock = true}, CoreEvents::OpenFirstScene{}};
///     for (const IEvent& e : waiting) EventBus<>::Raise(e);
class IEvent {
 public:
  template <class T>
    requires(!std::same_as<T, IEvent>)
  IEvent(T record) : record_(std::move(record)), raise_(&EventBus<T>::RaiseAsInterface) {}

 private:
  template <class T>
  friend class EventBus;

  std::any record_;
  void (*raise_)(const IEvent&);
};

template <class T>
void EventBus<T>::RaiseAsInterface(const IEvent& e) {
  // A copy, since a receiver may do away with the list that keeps the event.
  Raise(std::any_cast<T>(e.record_));
}

}  // namespace quillon
