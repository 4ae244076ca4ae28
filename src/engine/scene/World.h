#pragma once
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
  /// Shows each of them to `visit`, which answers whether it wants more. Nothing may be made or destroyed meanwhile.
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
  /// What is known of a queried class: which kinds are one of it.
  struct Matches {
    enum class Answer : char { Unknown, No, Yes };
    std::vector<Answer> OfKind;
  };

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

template <class T, class Visit>
void World::ForEach(const Visit& visit) {
  static Matches matches;
  std::vector<Kind>& kinds = Kinds();
  matches.OfKind.resize(kinds.size());
  for (std::size_t i = 0; i < kinds.size(); ++i) {
    if (kinds[i].Living.empty() || matches.OfKind[i] == Matches::Answer::No) continue;
    if (matches.OfKind[i] == Matches::Answer::Unknown) {
      bool fits = dynamic_cast<T*>(kinds[i].Living.front()) != nullptr;
      matches.OfKind[i] = fits ? Matches::Answer::Yes : Matches::Answer::No;
      if (!fits) continue;
    }
    for (Component* component : kinds[i].Living) {
      if (component->Owner().IsActive() && !visit(*dynamic_cast<T*>(component))) return;
    }
  }
}

template <class T>
T* World::Find() {
  T* found = nullptr;
  ForEach<T>([&](T& one) {
    found = &one;
    return false;
  });
  return found;
}

template <class T>
std::vector<T*> World::FindAll() {
  std::vector<T*> found;
  ForEach<T>([&](T& one) {
    found.push_back(&one);
    return true;
  });
  return found;
}

}  // namespace quillon
