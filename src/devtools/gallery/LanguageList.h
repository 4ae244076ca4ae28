#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"

namespace quillon {

/// Lets the dropdown of the same object choose the language of the game.
class LanguageList : public Component {
 public:
  std::vector<std::string> Locales;  ///< one for each entry
  using Members = Fields<Field<&LanguageList::Locales>>;

  void OnCreated() override;
};

}  // namespace quillon
