#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Transform.h"

namespace quillon {

/// What happens to an object's place when it moves to another parent.
enum class Keep {
  LocalPlace,  ///< it stands beside the new parent as it stood beside the old one
  WorldPlace,  ///< it stays where it is on the screen
};

/// A thing in the world: a name, a place, children in order, and components that make it what it is.
///
/// Objects live until somebody asks for their destruction, which is carried out at the end of the frame. Until then
/// they hear events and may be on the call stack, but get no further step, no pointer event, and are not drawn. They
/// leave their parent's children at once.
class Object final : public Mortal {
 public:
  /// A new active object without components; without a parent it stands at the top of the world.
  static Object& Make(std::string name, Object* parent = nullptr);
  /// The root of a template: it has identity and values, but it and all below it are never active. Whoever made it
  /// frees it with `FreeTemplate`.
  static Object& MakeTemplate(std::string name);
  static void FreeTemplate(Object& root);
  /// Brings the root of a finished template to life: it becomes a part of the world, for good.
  void EnterWorld(Object* parent);

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag) { tag_ = std::move(tag); }
  /// Its name behind those of its parents: "Popup/Buttons/Close".
  std::string Path() const;
  std::string Describe() const override { return Path(); }

  Transform& Place() { return place_; }
  const Transform& Place() const { return place_; }

  // The tree.
  Object* Parent() const { return parent_; }
  /// Throws when the new parent has been destroyed or stands below this one.
  void SetParent(Object* parent, Keep keep = Keep::LocalPlace);
  std::span<Object* const> Children() const { return children_; }
  /// By a path of names; none when there is no such child.
  Object* FindChild(std::string_view path) const;
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsLastSibling() { SetSiblingIndex(-1); }
  bool IsChildOf(const Object& other) const;  ///< also true for the object itself

  // Activity: an object is active when it and all its parents are switched on.
  bool IsActive() const { return isActive_; }
  bool IsSwitchedOn() const { return isSwitchedOn_; }
  void SetActive(bool active);
  /// The frame in which it last became active.
  std::uint64_t ActiveSince() const { return activeSince_; }

  // Components, in their order.
  std::span<Component* const> Components() const { return components_; }
  /// The first one of a class or interface; none when there is no such component.
  template <class T>
  T* Get() const {
    for (Component* component : components_) {
      if (T* found = dynamic_cast<T*>(component)) return found;
    }
    return nullptr;
  }
  template <class T>
  T* GetInParents() const;  ///< the object itself first
  template <class T>
  T* GetInChildren() const;  ///< the object itself first; inactive children too
  template <class T>
  void GetAllInChildren(std::vector<T*>& found) const;
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(ComponentType::Of<T>()));
  }
  Component& Add(const ComponentType& type);
  /// The first one of a class, which is added if there is none.
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }

  // The end.
  /// Asks for its destruction at the end of the frame, or later in game time. Asking twice is harmless.
  void Destroy();
  void Destroy(double seconds);
  /// True from the request on, for all below it too.
  bool IsDying() const { return isDying_; }

 private:
  friend class Component;
  friend class World;

  explicit Object(std::string name) : name_(std::move(name)), place_(*this) {}
  ~Object() override;

  bool ShouldBeActive() const { return isSwitchedOn_ && (parent_ ? parent_->isActive_ : isInWorld_); }
  void UpdateActivity();
  void Activate();
  void Deactivate();
  void LeaveParent();
  void SetDying(bool dying);
  void End();
  void Free();
  void OnLastReleased() override;

  std::string name_;
  std::string tag_;
  Transform place_;
  Object* parent_ = nullptr;
  std::vector<Object*> children_;
  std::vector<Component*> components_;
  std::uint64_t activeSince_ = 0;
  bool isSwitchedOn_ = true;
  bool isActive_ = false;
  bool isInWorld_ = false;  ///< of a root: not a template
  bool isDoomed_ = false;   ///< its own destruction was asked for
  bool isDying_ = false;    ///< it or something above it is doomed
  bool hasEnded_ = false;   ///< nothing new can stand below it: nobody would end that
  bool isOver_ = false;     ///< its memory is only kept for others
};

inline Transform& Component::Place() const { return owner_->Place(); }

template <class T>
T* Object::GetInParents() const {
  for (const Object* object = this; object; object = object->parent_) {
    if (T* found = object->Get<T>()) return found;
  }
  return nullptr;
}

template <class T>
T* Object::GetInChildren() const {
  if (T* found = Get<T>()) return found;
  for (Object* child : children_) {
    if (T* found = child->GetInChildren<T>()) return found;
  }
  return nullptr;
}

template <class T>
void Object::GetAllInChildren(std::vector<T*>& found) const {
  for (Component* component : components_) {
    if (T* one = dynamic_cast<T*>(component)) found.push_back(one);
  }
  for (Object* child : children_) child->GetAllInChildren(found);
}

}  // namespace quillon
