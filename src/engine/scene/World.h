#pragma once
#include <cstddef>
#include <functional>
#include <span>
#include <vector>

#include "engine/scene/Object.h"

namespace quillon {

/// All live objects of the run, and the steps of a frame that concern them.
class World {
 public:
  /// The objects without a parent, in the order in which they came.
  static std::span<Object* const> Roots();
  /// A number that changes whenever an object or an awake component comes, goes or takes another place in the tree.
  static std::uint64_t Edition() { return edition_; }

  /// A component of a class or interface on an active object; none when there is none.
  template <class T>
  static T* Find();
  template <class T>
  static std::vector<T*> FindAll();
  /// Shows each of them to `visit`, as a component and as a T, and is answered whether it wants more. Nothing may be
  /// made or destroyed meanwhile.
  template <class T, class Visit>
  static void ForEach(const Visit& visit);

  // For the frame loop.
  static void StartDue();
  static void FixedStep();
  static void Step();
  /// Carries out all destruction that was asked for, also that which is asked for meanwhile.
  static void EndFrame();
  /// Destroys all objects at once, except those that `stays` names.
  static void Clear(const std::function<bool(const Object&)>& stays = nullptr);

 private:
  friend class Object;
  friend class Component;

  /// The living components of one class, in the order in which they were created.
  struct Kind {
    const ComponentType* Type;
    std::vector<Component*> Living;
  };
  /// Whether the components of a kind are of a queried class too, and how far behind the component that begins in them.
  /// It is the same for all, and a cast would look for it anew each time.
  struct Match {
    enum class Answer : char { Unknown, No, Yes } IsOne = Answer::Unknown;
    std::ptrdiff_t Distance = 0;
  };
  template <class T>
  static Match MatchOf(Component& component);

  static std::vector<Kind>& Kinds();
  static void Enlist(Component& component);
  static void Strike(Component& component);
  static void OnAwake(Component& component);
  static void OnAsleep(Component& component);
  static void AddRoot(Object& object);
  static void RemoveRoot(Object& object);
  static void Doom(Object& object);
  static void Doom(Component& component);
  static void DoomLater(Object& object, double seconds);
  static void CarryOutDooms();

  static inline std::uint64_t edition_ = 1;
};

template <class T>
World::Match World::MatchOf(Component& component) {
  T* one = dynamic_cast<T*>(&component);
  if (!one) return {Match::Answer::No};
  return {Match::Answer::Yes, reinterpret_cast<std::byte*>(one) - reinterpret_cast<std::byte*>(&component)};
}

template <class T, class Visit>
void World::ForEach(const Visit& visit) {
  static std::vector<Match> matches;  // of each kind
  std::vector<Kind>& kinds = Kinds();
  matches.resize(kinds.size());
  for (std::size_t i = 0; i < kinds.size(); ++i) {
    const std::vector<Component*>& living = kinds[i].Living;
    if (living.empty()) continue;
    if (matches[i].IsOne == Match::Answer::Unknown) matches[i] = MatchOf<T>(*living.front());
    if (matches[i].IsOne == Match::Answer::No) continue;
    for (Component* component : living) {
      T* one = reinterpret_cast<T*>(reinterpret_cast<std::byte*>(component) + matches[i].Distance);
      if (component->Owner().IsActive() && !visit(*component, *one)) return;
    }
  }
}

template <class T>
T* World::Find() {
  T* found = nullptr;
  ForEach<T>([&](Component&, T& one) {
    found = &one;
    return false;
  });
  return found;
}

template <class T>
std::vector<T*> World::FindAll() {
  std::vector<T*> found;
  ForEach<T>([&](Component&, T& one) {
    found.push_back(&one);
    return true;
  });
  return found;
}

}  // namespace quillon
