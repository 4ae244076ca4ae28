#pragma once
#include <array>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/tween/TweenState.h"

namespace quillon {

/// The memory of all tweens, their order, and the way from an object to its tweens.
class TweenPool {
 public:
  /// A new one at the end of the order.
  static TweenState& New();
  /// The tween lives no longer than its target, and is found by it.
  static void Bind(TweenState& tween, Ref<Mortal> target);

  /// In the order in which they were made. Those that have ended stay until they are cleared.
  static const std::vector<TweenState*>& All() { return all_; }
  /// Whether one is left that will end by itself. Decorations never do.
  static bool WillAnyEnd();
  static void ClearEnded();

  /// The living ones on an object and its components, or on one component alone. Those made meanwhile are left out.
  template <class Call>
  static void ForEachOn(Ref<Mortal> target, const Call& call) {
    std::uint64_t last = lastId_;
    for (TweenState* tween = ListOf(ObjectOf(target)).First; tween; tween = tween->NextOfObject) {
      bool isOnTarget = tween->Object == target || tween->Target == target;
      if (isOnTarget && !tween->IsOver() && tween->Id <= last) call(*tween);
    }
  }

 private:
  /// In the order in which they were made.
  struct List {
    TweenState *First = nullptr, *Last = nullptr;
  };

  static Ref<Mortal> ObjectOf(Ref<Mortal> target);
  static void Unbind(TweenState& tween);
  /// Each object's tweens stand in a list that it shares with a few others.
  static List& ListOf(Ref<Mortal> object) { return byObject_[object.Hash() % byObject_.size()]; }

  static std::vector<TweenState*> all_;
  static std::array<List, 1024> byObject_;
  static std::uint64_t lastId_;
};

}  // namespace quillon
