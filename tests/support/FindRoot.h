#pragma once
#include <string_view>

#include "engine/scene/Object.h"
#include "engine/scene/World.h"

namespace quillon {

/// An object at the top of the world, as effects are that nobody keeps. None if there is none of that name.
inline Object* FindRoot(std::string_view name) {
  for (Object* root : World::Roots()) {
    if (root->Name() == name) return root;
  }
  return nullptr;
}

}  // namespace quillon
