#pragma once
#include "engine/scene/Object.h"

namespace quillon {

/// Makes a copy of a template, or of a live object as it is now, and brings it to life: when the call returns, all of
/// it that is active has been created and enabled. The copy takes the designer fields and the children, with references
/// inside the tree pointing into the copy, and nothing of the private state.
Object& Instantiate(const Object& original, Object* parent = nullptr);
Object& Instantiate(const Object& original, Object* parent, Vec3 worldPosition);

/// The same for a copy that stays a template.
Object& CopyTemplate(const Object& original);

/// Copies the object of a component and gives back the copy's component.
template <class T>
T& Instantiate(const T& original, Object* parent = nullptr) {
  std::span<Component* const> siblings = original.Owner().Components();
  auto place = std::find(siblings.begin(), siblings.end(), static_cast<const Component*>(&original)) - siblings.begin();
  Object& copy = CopyTemplate(original.Owner());
  T& component = dynamic_cast<T&>(*copy.Components()[std::size_t(place)]);
  copy.EnterWorld(parent);  // where it may remove itself at once
  return component;
}

}  // namespace quillon
