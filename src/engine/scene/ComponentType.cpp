#include "engine/scene/ComponentType.h"

#include <unordered_map>

namespace quillon {

static std::unordered_map<std::string_view, const ComponentType*>& Types() {
  static std::unordered_map<std::string_view, const ComponentType*> types;
  return types;
}

void ComponentType::Enter(const ComponentType& type) { Types()[type.Name] = &type; }

const ComponentType* ComponentType::Find(std::string_view name) {
  auto place = Types().find(name);
  return place == Types().end() ? nullptr : place->second;
}

}  // namespace quillon
