/*
 * Holds the register of component classes by name, which Register fills and layouts search. It can
 * also check the entered classes for base fields that their Members leave out, by making a sample
 * of each.
 */
#include "engine/scene/ComponentType.h"

#include <map>
#include <unordered_map>

#include "engine/core/Text.h"
#include "engine/scene/Object.h"

namespace quillon {

// Inside a function, the map is built at the first call, whichever code comes first.
static std::unordered_map<std::string_view, const ComponentType*>& Types() {
  static std::unordered_map<std::string_view, const ComponentType*> types;
  return types;
}

void ComponentType::Enter(const ComponentType& type) { Types()[type.Name] = &type; }

const ComponentType* ComponentType::Find(std::string_view name) {
  auto place = Types().find(name);
  return place == Types().end() ? nullptr : place->second;
}

std::vector<std::string> ComponentType::ForgottenBases() {
  std::vector<FieldOwner> listed;
  for (const auto& [name, type] : Types()) type->AddFieldOwners(listed);
  std::map<std::string_view, FieldOwner> owners;
  // A base turns up once for each field and again through derived classes; emplace keeps the first
  // entry of a name.
  for (const FieldOwner& owner : listed) owners.emplace(owner.Name, owner);

  std::vector<std::string> lines;
  for (const auto& [name, type] : Types()) {
    listed.clear();
    type->AddFieldOwners(listed);
    Object& sample = Object::MakeTemplate("Sample");
    const Component& component = sample.Add(*type);
    for (const auto& [base, owner] : owners) {
      // Reports a base only if the sample really derives from it and its own list lacks it. The
      // test is a dynamic_cast, which is why it takes a real component.
      if (!owner.IsClassOf(component) || std::ranges::find(listed, base, &FieldOwner::Name) != listed.end()) continue;
      lines.push_back(JoinText("The Members of ", name, " must start with those of ", base));
    }
    Object::FreeTemplate(sample);
  }
  return lines;
}

}  // namespace quillon
