#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace quillon {

/// A list inside an event. All copies of the event mean the same list, which may be none.
template <class T>
using EventList = std::shared_ptr<std::vector<T>>;

/// A function inside an event, for the receiver to call. All copies mean the same one, and calling none does nothing.
///
///     EventBus<MetaEvents::CheckBoosterUnlocks>::Raise({.Action = [self = Ref(*this)] { if (self) self->GoOn(); }});
template <class... Arguments>
class EventCallback {
 public:
  EventCallback() = default;
  EventCallback(std::nullptr_t) {}
  template <class Function>
    requires(!std::same_as<std::remove_cvref_t<Function>, EventCallback> && std::invocable<Function&, Arguments...>)
  EventCallback(Function function)
      : function_(std::make_shared<std::function<void(Arguments...)>>(std::move(function))) {}

  explicit operator bool() const { return function_ && *function_; }
  void operator()(Arguments... arguments) const {
    if (*this) (*function_)(std::move(arguments)...);
  }

 private:
  std::shared_ptr<std::function<void(Arguments...)>> function_;
};

}  // namespace quillon
