#pragma once
#include "engine/core/ClassState.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// A subscriber of which there is one, and which outlives the scenes unless told otherwise. `T` is the class that
/// derives from it, or one derived from that. A second one takes over as the instance; the first lives on beside it.
template <class T>
class MorvelSingletonSubscriber : public MorvelSubscriber {
 public:
  bool DestroyOnLoad = false;
  using Members = Fields<Field<&MorvelSingletonSubscriber::DestroyOnLoad>>;

  /// The one that was created last; if it is gone, any other active one; none when there is none.
  static T* Instance() {
    if (!*instance_) *instance_ = World::Find<T>();
    return instance_->Get();
  }
  static void SetInstance(T* instance) { *instance_ = instance; }

  void OnCreated() override {
    *instance_ = dynamic_cast<T*>(this);
    if (!DestroyOnLoad) Scenes::Stay(Owner());
    MorvelSubscriber::OnCreated();
  }

 private:
  static inline ClassState<Ref<T>> instance_;
};

}  // namespace quillon
