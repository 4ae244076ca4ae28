/*
 * Lends out tween states and takes them back for further use. Each state stands in one list by age
 * and, once bound, in a chain picked by the hash of its object. An ended state keeps its place in
 * both until `ClearEnded`, so loops over them may run callbacks that kill.
 */
#include "engine/tween/TweenPool.h"

#include <algorithm>
#include <memory>

#include "engine/scene/Object.h"

namespace quillon {

std::vector<TweenState*> TweenPool::all_;
std::array<TweenPool::List, 1024> TweenPool::byObject_;
std::uint64_t TweenPool::lastId_ = 0;

static std::vector<std::unique_ptr<TweenState>> memory;
static std::vector<TweenState*> unused;

TweenState& TweenPool::New() {
  if (unused.empty()) unused.push_back(memory.emplace_back(std::make_unique<TweenState>()).get());
  TweenState& tween = *unused.back();
  unused.pop_back();
  // Counts up from 1, so 0 is free to mean "over" and `ForEachOn` can tell newer tweens by their
  // larger ids.
  tween.Id = ++lastId_;
  all_.push_back(&tween);
  return tween;
}

void TweenPool::Bind(TweenState& tween, Ref<Mortal> target) {
  tween.HasTarget = true;
  tween.Target = target;
  tween.Object = ObjectOf(target);
  List& list = ListOf(tween.Object);
  tween.BeforeOfObject = std::exchange(list.Last, &tween);
  (tween.BeforeOfObject ? tween.BeforeOfObject->NextOfObject : list.First) = &tween;
}

void TweenPool::Unbind(TweenState& tween) {
  if (!tween.HasTarget) return;
  List& list = ListOf(tween.Object);
  (tween.BeforeOfObject ? tween.BeforeOfObject->NextOfObject : list.First) = tween.NextOfObject;
  (tween.NextOfObject ? tween.NextOfObject->BeforeOfObject : list.Last) = tween.BeforeOfObject;
}

Ref<Mortal> TweenPool::ObjectOf(Ref<Mortal> target) {
  auto* component = dynamic_cast<Component*>(target.Get());
  return component ? Ref<Mortal>(component->Owner()) : target;
}

bool TweenPool::WillAnyEnd() {
  return std::ranges::any_of(all_, [](const TweenState* tween) { return !tween->IsOver() && tween->Loops >= 0; });
}

void TweenPool::ClearEnded() {
  static std::vector<TweenState*> ended;
  // Gathered first and emptied below, because freeing a callback may call `New`, which must not
  // append to `all_` while it is being erased from.
  std::erase_if(all_, [](TweenState* tween) {
    if (tween->IsOver()) ended.push_back(tween);
    return tween->IsOver();
  });
  // What their callbacks hold is freed here, and may make new tweens.
  for (TweenState* tween : ended) {
    // Needs the links to the neighbours, which the reset wipes. The state is offered for use only
    // after the reset, so a tween made during it cannot be given this one.
    Unbind(*tween);
    *tween = {};
    unused.push_back(tween);
  }
  ended.clear();
}

}  // namespace quillon
