#pragma once
#include <string>

#include "engine/scene/Layouts.h"
#include "engine/system/web/ContentPacks.h"

namespace quillon {

/// What the pack of an episode's person brings.
struct CharacterContent {
  std::string Layout;
  using Members = Fields<Field<&CharacterContent::Layout>>;

  Object* Template() const { return Layouts::Find(Layout); }
};

/// A pack that leads to nobody can't be loaded.
template <>
std::shared_ptr<CharacterContent> ReadContent<CharacterContent>(const std::filesystem::path& file);

}  // namespace quillon
