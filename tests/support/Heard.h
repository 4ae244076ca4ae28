#pragma once
#include <vector>

#include "framework/core/EventBus.h"

namespace quillon {

/// Collects the events of one type, from its making to its end.
template <class T>
class Heard final : public IEventReceiver<T> {
 public:
  Heard() { EventBus<T>::Register(*this); }

  std::vector<T> Events;

 private:
  void OnEvent(T e) override { Events.push_back(std::move(e)); }
};

}  // namespace quillon
