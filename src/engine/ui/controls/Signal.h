#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Boundary.h"
#include "engine/scene/Action.h"

namespace quillon {

/// What a widget has to say: to the one function that its layout binds, and to all listeners that code adds. Each is
/// called behind a boundary of its own.
///
///     "Button": { "Clicked": ["LevelFailPopup.ClosePopupClick", true] }
///     button.Clicked.Add([this] { Close(); }, this);
template <class... Values>
class Signal {
 public:
  Signal() = default;
  // Copies keep what the layout bound, and none of the listeners.
  Signal(const Signal& other) : bound_(other.bound_) {}
  Signal& operator=(const Signal& other) { return bound_ = other.bound_, *this; }
  bool operator==(const Signal& other) const { return bound_ == other.bound_; }

  /// A listener whose owner is dead is passed over.
  void Add(std::function<void(Values...)> listener, Ref<Mortal> owner = {}) {
    std::erase_if(listeners_, [](const Listener& one) { return one.IsOrphan(); });
    listeners_.push_back({owner, std::move(listener)});
  }
  /// Takes off what code has added.
  void RemoveListeners() { listeners_.clear(); }

  void operator()(Values... values) const {
    Boundary([] { return std::string("a layout's action"); }, [&] { bound_(JsonValue(values)...); });
    for (const Listener& listener : std::vector(listeners_)) {
      if (listener.IsOrphan()) continue;
      Boundary([&] { return listener.Owner ? listener.Owner->Describe() : "a listener"; },
               [&] { listener.Call(values...); });
    }
  }

 private:
  friend struct TypeTrait<Signal>;
  struct Listener {
    Ref<Mortal> Owner;
    std::function<void(Values...)> Call;
    bool IsOrphan() const { return Owner != Ref<Mortal>() && !Owner; }
  };

  Action bound_;
  std::vector<Listener> listeners_;
};

template <class... Values>
struct TypeTrait<Signal<Values...>> {
  static bool Read(JsonReader& reader, JsonNode json, Signal<Values...>& value) {
    return TypeTrait<Action>::Read(reader, json, value.bound_);
  }
  static void Write(JsonWriter& writer, const Signal<Values...>& value) {
    TypeTrait<Action>::Write(writer, value.bound_);
  }
  static void VisitReferences(Signal<Values...>& value, ReferenceVisitor& visitor) {
    TypeTrait<Action>::VisitReferences(value.bound_, visitor);
  }
};

}  // namespace quillon
