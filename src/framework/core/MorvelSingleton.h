#pragma once
#include "engine/core/ClassState.h"
#include "engine/scene/World.h"

namespace quillon {

/// A component of which there is one, made when it is first asked for. It hears no events. The game has none:
/// its own are `MorvelSingletonSubscriber`s.
template <class T>
class MorvelSingleton : public Component {
 public:
  static T& Instance() {
    if (!*instance_) *instance_ = World::Find<T>();
    if (!*instance_) *instance_ = Object::Make(std::string(TypeName<T>())).template Add<T>();
    return **instance_;
  }

  void OnCreated() override { *instance_ = static_cast<T*>(this); }

 private:
  static inline ClassState<Ref<T>> instance_;
};

}  // namespace quillon
